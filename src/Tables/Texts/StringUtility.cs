using System.Text.RegularExpressions;

namespace Kiv.Tables.Texts;

public static class StringUtility
{
    // Latin with accents, Cyrillic, Vietnamese, Hangul, Chinese and Thai letters.
    private const string NicknameCharacters =
        @"0-9A-Za-z\u00C0-\u00D6\u00D8-\u00F6\u00F8-\u01BF\u01C4-\u024F\u0400-\u052F\u1EA0-\u1EFF\u3131-\u314E\u4E00-\u9FA5\uAC00-\uD7A3\u0E00-\u0E7F";

    // Characters that can be in the text field while a player is still typing a Hangul syllable.
    private const string ComposedCharacters =
        @"\u3163\u318D\u3161\u1100-\u11FF\uA960-\uA97F\uD7B0-\uD7FF\u3130-\u318F\uFF00-\uFFEF\uAC00-\uD7AF";

    /// <summary>Returns the width of a text, by which nicknames are limited. Each character counts as 2.</summary>
    public static int GetLength(string text) => text.Length * 2;

    /// <summary>Returns the beginning of a text, as long as possible but narrower than this width.</summary>
    public static string CutToLengthString(string text, int width)
    {
        var length = Math.Clamp((width - 1) / 2, 0, text.Length);
        if (length > 0 && length < text.Length && char.IsHighSurrogate(text[length - 1]))
            length--;
        return text[..length];
    }

    /// <summary>Returns a friend's name on another platform. It is shortened if there isn't enough room beside the nickname.</summary>
    public static string FinalPlatformNickname(string nickname, string platformNickname)
    {
        var width = GetLength(nickname);
        return GetLength(platformNickname) < 30 - width
            ? platformNickname
            : CutToLengthString(platformNickname, 26 - width) + I18N.Get("COMMON:ELLIPSIS_SHORT");
    }

    public static string GetCompleteNickname(string nickname, string platformNickname, bool isMyPlatformFriend) =>
        isMyPlatformFriend && nickname.Length > 0 && platformNickname.Length > 0
            ? $"{nickname}({FinalPlatformNickname(nickname, platformNickname)})"
            : nickname;

    /// <summary>
    /// Returns the pattern for a valid nickname. While the player is still typing, unfinished syllables and any length are allowed.
    /// </summary>
    public static Regex GetRegexForNicknameValidation(int maxLength, bool isComposing = false) =>
        new(isComposing ? $@"\A[{NicknameCharacters}{ComposedCharacters}]*\z" : $@"\A[{NicknameCharacters}]{{0,{maxLength}}}\z");

    public static string ConvertToTimeString(int minutes) => minutes switch
    {
        < 1 => "",
        < 60 => I18N.Format("COMMON:WORD_MINUTE", minutes),
        < 24 * 60 => I18N.Format("COMMON:WORD_HOUR", minutes / 60f),
        _ => I18N.Format("COMMON:WORD_DAY", minutes / (24 * 60f)),
    };

    public static string ToModeName(int gameMode) => GameModesTable.GetTableRow(gameMode) is { } mode ? I18N.Get(mode.ModeName) : "";

    public static string ToDisplayName(int gameMode) => GameModesTable.GetTableRow(gameMode) is { } mode ? I18N.Get(mode.DisplayMatchName) : "";

    /// <summary>Returns the name of the region in a player's profile.</summary>
    public static string GetTranslatedLocaleName(string? region) => I18N.Get(region switch
    {
        null or "" => "REGION:REGION_NAME_NONPUBLIC",
        "Unknown" => "REGION:REGION_NAME_0",
        _ => region,
    });

    public static string FormatFileSize(long bytes) => bytes switch
    {
        >= 1 << 30 => Format(bytes, 1 << 30, "GB"),
        >= 1 << 20 => Format(bytes, 1 << 20, "MB"),
        >= 1 << 10 => Format(bytes, 1 << 10, "KB"),
        _ => $"{bytes} Bytes",
    };

    private static string Format(long bytes, double unit, string name) =>
        string.Create(I18N.Culture, $"{bytes / unit:n2} {name}");
}
