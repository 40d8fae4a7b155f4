namespace Kiv.Client.Ui;

/// <summary>Combines Korean letters into syllables of a first consonant, a vowel, and often a last consonant.</summary>
internal static class Hangul
{
    private const string Firsts = "ㄱㄲㄴㄷㄸㄹㅁㅂㅃㅅㅆㅇㅈㅉㅊㅋㅌㅍㅎ";
    private const string Vowels = "ㅏㅐㅑㅒㅓㅔㅕㅖㅗㅘㅙㅚㅛㅜㅝㅞㅟㅠㅡㅢㅣ";

    /// <summary>Index 0 stands for a syllable without a last consonant.</summary>
    private const string Lasts = "\0ㄱㄲㄳㄴㄵㄶㄷㄹㄺㄻㄼㄽㄾㄿㅀㅁㅂㅄㅅㅆㅇㅈㅊㅋㅌㅍㅎ";

    /// <summary>Each text holds two letters, followed by the letter that they form together.</summary>
    private static readonly string[] Pairs =
    [
        "ㅗㅏㅘ", "ㅗㅐㅙ", "ㅗㅣㅚ", "ㅜㅓㅝ", "ㅜㅔㅞ", "ㅜㅣㅟ", "ㅡㅣㅢ",
        "ㄱㅅㄳ", "ㄴㅈㄵ", "ㄴㅎㄶ", "ㄹㄱㄺ", "ㄹㅁㄻ", "ㄹㅂㄼ", "ㄹㅅㄽ", "ㄹㅌㄾ", "ㄹㅍㄿ", "ㄹㅎㅀ", "ㅂㅅㅄ",
    ];

    /// <summary>Returns the text that replaces the last letter after a key press, or null if the key starts a new syllable.</summary>
    public static string? Join(char last, char key)
    {
        if (Firsts.Contains(last) && Vowels.Contains(key))
            return Build(last, key);
        if (Split(last) is not var (first, vowel, end))
            return null;
        if (Lasts.Contains(key))
            return end == '\0' ? Build(first, vowel, key) : Pair(end, key) is { } together ? Build(first, vowel, together) : null;
        if (!Vowels.Contains(key))
            return null;
        if (end == '\0')
            return Pair(vowel, key) is { } joined ? Build(first, joined) : null;
        // The last consonant moves into a new syllable, together with the vowel.
        var (stays, goes) = Part(end);
        return Build(first, vowel, stays) + Build(goes, key);
    }

    /// <summary>Returns the letter without the part that was added last, or an empty text if nothing is left.</summary>
    public static string TakeBack(char letter)
    {
        if (Split(letter) is not var (first, vowel, end))
            return "";
        return end != '\0' ? Build(first, vowel, Part(end).Stays) : Part(vowel).Stays is var before and not '\0' ? Build(first, before) : $"{first}";
    }

    private static string Build(char first, char vowel, char last = '\0') =>
        $"{(char)('가' + (Firsts.IndexOf(first) * Vowels.Length + Vowels.IndexOf(vowel)) * Lasts.Length + Lasts.IndexOf(last))}";

    private static (char First, char Vowel, char Last)? Split(char syllable)
    {
        if (syllable is < '가' or > '힣')
            return null;
        var number = syllable - '가';
        return (Firsts[number / Lasts.Length / Vowels.Length], Vowels[number / Lasts.Length % Vowels.Length], Lasts[number % Lasts.Length]);
    }

    private static char? Pair(char a, char b) => Array.Find(Pairs, pair => pair[0] == a && pair[1] == b)?[2];

    private static (char Stays, char Goes) Part(char letter) =>
        Array.Find(Pairs, pair => pair[2] == letter) is { } pair ? (pair[0], pair[1]) : ('\0', letter);
}
