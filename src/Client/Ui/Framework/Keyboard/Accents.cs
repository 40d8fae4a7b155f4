namespace Kiv.Client.Ui;

/// <summary>The tone marks of Vietnamese. Each mark has a key that changes the vowel before it.</summary>
internal static class Accents
{
    /// <summary>The marks grave, acute, hook, tilde and dot below.</summary>
    public const string Tones = "\u0300\u0301\u0309\u0303\u0323";

    /// <summary>
    /// Each text holds a vowel without a tone, followed by the same vowel with each tone. .NET can combine them too, but needs libraries
    /// that some machines don't have.
    /// </summary>
    private static readonly string[] Vowels =
    [
        "aàáảãạ", "ăằắẳẵặ", "âầấẩẫậ", "eèéẻẽẹ", "êềếểễệ", "iìíỉĩị", "oòóỏõọ", "ôồốổỗộ", "ơờớởỡợ", "uùúủũụ", "ưừứửữự", "yỳýỷỹỵ",
        "AÀÁẢÃẠ", "ĂẰẮẲẴẶ", "ÂẦẤẨẪẬ", "EÈÉẺẼẸ", "ÊỀẾỂỄỆ", "IÌÍỈĨỊ", "OÒÓỎÕỌ", "ÔỒỐỔỖỘ", "ƠỜỚỞỠỢ", "UÙÚỦŨỤ", "ƯỪỨỬỮỰ", "YỲÝỶỸỴ",
    ];

    /// <summary>
    /// Adds the tone to the last letter. The same tone a second time removes it. Returns null for a letter that can't have a tone.
    /// </summary>
    public static string? Join(char last, char key)
    {
        var tone = Tones.IndexOf(key) + 1;
        if (tone == 0 || Array.Find(Vowels, row => row.Contains(last)) is not { } vowel)
            return null;
        return $"{vowel[vowel[tone] == last ? 0 : tone]}";
    }
}
