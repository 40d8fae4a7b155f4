using System.Globalization;
using System.Text.RegularExpressions;
using Kiv.Tables.Match;
using Kiv.Tables.Texts;

namespace Kiv.Server;

/// <summary>Makes sure that no two accounts have the same name. Upper and lower case count as the same.</summary>
public static partial class Nicknames
{
    /// <summary>The word filter of this server.</summary>
    public static BannedWordManager Words(this Call call)
    {
        var words = call.Server.Service<BannedWordManager>();
        words.Initialize();
        return words;
    }

    /// <summary>Refuses a name that a player may not choose.</summary>
    public static void Check(Call call, string nickname)
    {
        var longest = ConfigGlobalTable.GetInt("User:NicknameLengthMax");
        Refusal.If(nickname.Length < ConfigGlobalTable.GetInt("User:NicknameLengthMin") || nickname.Length > longest, EC_USER_NICKNAME_INVALID_LENGTH);
        Refusal.If(nickname.Any(char.IsWhiteSpace), EC_USER_NICKNAME_WHITESPACE);
        Refusal.Unless(StringUtility.GetRegexForNicknameValidation(longest).IsMatch(nickname), EC_USER_NICKNAME_INVALID_CHARACTER);
        // Some letters look alike in both alphabets, so another player's name could be imitated.
        Refusal.If(Latin().IsMatch(nickname) && Cyrillic().IsMatch(nickname), EC_USER_NICKNAME_INVALID_CHARACTER);
        Refusal.If(nickname.Any(static letter => char.GetUnicodeCategory(letter) == UnicodeCategory.OtherNotAssigned), EC_USER_NICKNAME_INVALID_CHARACTER);
        Refusal.If(call.Words().FindReservedWordIncluded(nickname).Any(), EC_USER_NICKNAME_RESERVED);
        Refusal.If(call.Words().FindBannedWordIncluded(nickname).Any(), EC_INVALID_TEXT_FILTER);
        Refusal.If(IsOfComputerPlayer(nickname), EC_USER_NICKNAME_DUPLICATION);
    }

    /// <summary>Renames the account and frees its old name. Refuses a name that another account has.</summary>
    public static void Rename(this Account account, string nickname)
    {
        Refusal.If(OwnerOf(account.Call, nickname) is { } owner && owner != account.OpenId, EC_USER_NICKNAME_DUPLICATION);
        Release(account);
        account.Call.Data.Put(nickname.ToUpperInvariant(), new Holder { OpenId = account.OpenId });
        account.Profile.Nickname = nickname;
    }

    public static void Release(Account account) => account.Call.Data.Remove<Holder>(account.Profile.Nickname.ToUpperInvariant());

    internal static string? OwnerOf(Call call, string nickname) => call.Data.Find<Holder>(nickname.ToUpperInvariant())?.OpenId;

    /// <summary>Computer players have names in the language of the person who reads them.</summary>
    private static bool IsOfComputerPlayer(string nickname) => AIFakeUserAsiaTable.Get()!.Rows
        .SelectMany(static row => Enumerable.Range(0, (int)I18N.Localization.kMaxLocal).Select(language => I18N.Get(row.Nickname, (I18N.Localization)language)))
        .Contains(nickname, StringComparer.OrdinalIgnoreCase);

    [GeneratedRegex(@"[A-Za-z\u00C0-\u024F\u1E00-\u1EFF]")]
    private static partial Regex Latin();

    [GeneratedRegex(@"\p{IsCyrillic}|\p{IsCyrillicSupplement}")]
    private static partial Regex Cyrillic();

    [Stored("nickname")]
    private sealed class Holder
    {
        public string OpenId { get; set; } = "";
    }
}
