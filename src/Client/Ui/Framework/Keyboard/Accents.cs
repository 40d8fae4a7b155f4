namespace Kiv.Client.Ui;

/// <summary>The tones of Vietnamese: keys that change the vowel before them.</summary>
internal static class Accents
{
    /// <summary>Grave, acute, hook, tilde and the dot below.</summary>
    public const string Tones = "\u0300\u0301\u0309\u0303\u0323";

    /// <summary>A vowel without a tone, then with each of them. The system's own joining needs libraries that not every machine has.</summary>
    private static readonly string[] Vowels =
    [
        "aàáảãạ", "ăằắẳẵặ", "âầấẩẫậ", "eèéẻẽẹ", "êềếểễệ", "iìíỉĩị", "oòóỏõọ", "ôồốổỗộ", "ơờớởỡợ", "uùúủũụ", "ưừứửữự", "yỳýỷỹỵ",
        "AÀÁẢÃẠ", "ĂẰẮẲẴẶ", "ÂẦẤẨẪẬ", "EÈÉẺẼẸ", "ÊỀẾỂỄỆ", "IÌÍỈĨỊ", "OÒÓỎÕỌ", "ÔỒỐỔỖỘ", "ƠỜỚỞỠỢ", "UÙÚỦŨỤ", "ƯỪỨỬỮỰ", "YỲÝỶỸỴ",
    ];

    /// <summary>The same tone twice takes it away again. Null for a letter that takes none.</summary>
    public static string? Join(char last, char key)
    {
        var tone = Tones.IndexOf(key) + 1;
        if (tone == 0 || Array.Find(Vowels, row => row.Contains(last)) is not { } vowel)
            return null;
        return $"{vowel[vowel[tone] == last ? 0 : tone]}";
    }
}
