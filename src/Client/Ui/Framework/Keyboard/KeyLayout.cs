using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>The keys of the on-screen keyboard, row by row. A space means that there is no key at that place.</summary>
/// <param name="Join">Combines a key with the letter before the cursor. Returns null if the two can't be combined.</param>
/// <param name="Words">The file with the words that small letters spell, or null if the letters are written as they are.</param>
internal sealed record KeyLayout(string[] Rows, string[]? ShiftedRows = null, Func<char, char, string?>? Join = null, string? Words = null)
{
    public const int MostRows = 4, MostKeys = 12;

    public static readonly KeyLayout Digits = new(["123", "456", "789", "0"]);

    public static readonly KeyLayout Signs = new(["1234567890", "!?@#$%&*()", "-_+=/\\|~^<>", ".,:;'\"[]{}"]);

    private static readonly KeyLayout Letters = new(["1234567890", "qwertyuiop", "asdfghjkl", "zxcvbnm"]);

    private static readonly KeyLayout Latin = new(
        ["1234567890", "qwertyuiop", "asdfghjkl'", "zxcvbnm,.?"],
        ["1234567890", "QWERTYUIOP", "ASDFGHJKL\"", "ZXCVBNM;:!"]);

    private static readonly KeyLayout Spanish = Latin with
    {
        Rows = ["áéíóúüñ¿¡", .. Latin.Rows[1..]], ShiftedRows = ["ÁÉÍÓÚÜÑ¿¡", .. Latin.ShiftedRows![1..]],
    };

    private static readonly KeyLayout Portuguese = Latin with
    {
        Rows = ["áàâãéêíóôõúç", .. Latin.Rows[1..]], ShiftedRows = ["ÁÀÂÃÉÊÍÓÔÕÚÇ", .. Latin.ShiftedRows![1..]],
    };

    private static readonly KeyLayout Vietnamese = new(
        [$"ăâđêôơư{Accents.Tones}", "qwertyuiop", "asdfghjkl'", "zxcvbnm,.?"],
        [$"ĂÂĐÊÔƠƯ{Accents.Tones}", "QWERTYUIOP", "ASDFGHJKL\"", "ZXCVBNM;:!"],
        Accents.Join);

    private static readonly KeyLayout Korean = new(
        ["1234567890", "ㅂㅈㄷㄱㅅㅛㅕㅑㅐㅔ", "ㅁㄴㅇㄹㅎㅗㅓㅏㅣ'", "ㅋㅌㅊㅍㅠㅜㅡ,.?"],
        ["1234567890", "ㅃㅉㄸㄲㅆㅛㅕㅑㅒㅖ", "ㅁㄴㅇㄹㅎㅗㅓㅏㅣ\"", "ㅋㅌㅊㅍㅠㅜㅡ;:!"],
        Hangul.Join);

    private static readonly KeyLayout SimplifiedChinese = new(
        ["1234567890", "qwertyuiop", "asdfghjkl、", "zxcvbnm，。？"],
        ["1234567890", "QWERTYUIOP", "ASDFGHJKL～", "ZXCVBNM；：！"],
        Words: "Keyboard/simplified");

    private static readonly KeyLayout TraditionalChinese = SimplifiedChinese with { Words = "Keyboard/traditional" };

    private static readonly KeyLayout Thai = new(
        ["ๅ/-ภถุึคตจขช", "ๆไำพะัีรนยบล", "ฟหกดเ้่าสวงฃ", "ผปแอิืทมใฝ"],
        ["+๑๒๓๔ู฿๕๖๗๘๙", "๐\"ฎฑธํ๊ณฯญฐ,", "ฤฆฏโฌ็๋ษศซ.ฅ", "()ฉฮฺ์?ฒฬฦ"]);

    /// <summary>Returns the layouts between which the player can switch in a field of this kind.</summary>
    public static KeyLayout[] For(ContentType content) => (content, I18N.Locale) switch
    {
        (ContentType.Number, _) => [Digits],
        (ContentType.Password, _) => [Letters],
        (_, I18N.Localization.kKorean) => [Korean, Latin],
        (_, I18N.Localization.kSimplifiedChinese) => [SimplifiedChinese, Latin],
        (_, I18N.Localization.kTraditionalChinese) => [TraditionalChinese, Latin],
        (_, I18N.Localization.kThai) => [Thai, Latin],
        // These have digits only among the signs, which a name doesn't take.
        (ContentType.Name, I18N.Localization.kVietnamese) => [Vietnamese, Letters],
        (ContentType.Name, I18N.Localization.kSpanish) => [Spanish, Letters],
        (ContentType.Name, I18N.Localization.kPortuguese) => [Portuguese, Letters],
        (_, I18N.Localization.kVietnamese) => [Vietnamese],
        (_, I18N.Localization.kSpanish) => [Spanish],
        (_, I18N.Localization.kPortuguese) => [Portuguese],
        _ => [Latin],
    };

    public char? GetLetter(int row, int key, bool isShifted)
    {
        if (row >= Rows.Length || key >= Rows[row].Length)
            return null;
        return !isShifted ? Rows[row][key] : ShiftedRows?[row][key] ?? char.ToUpperInvariant(Rows[row][key]);
    }
}
