/*
 * Gives the club screens their common wording: names, counts, signs for policies and ranks, checks
 * of typed text, and messages for server errors. It keeps no state and reads limits and waiting
 * times from the config table at each use. The checks choose the key of a complaint or null, and
 * Passes shows the complaint and turns it into a bool. Server errors are shown either as a short
 * line or as a popup with an OK button, and the two can word the same code differently.
 */
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables.Config;
using static Kiv.Protocol.ErrorCode;

namespace Kiv.Client.Social;

/// <summary>Texts and checks that the screens of clubs share.</summary>
public static class ClubDataWrapper
{
    public const int MAX_PODIUM_RANKERS = 3;

    private const float LineSeconds = 1.5f;

    /// <summary>
    /// Counts whole days and drops the rest: 129600 seconds are 36 hours and give 1.
    /// </summary>
    public static int RejoinDays => TimeSpan.FromSeconds(ConfigGlobalTable.GetInt("Club:AfterWithdrawRejoinCooltime")).Days;

    /// <summary>Says how long a player must be in a club before they can leave it.</summary>
    public static string LeaveTooSoon => I18N.Format("CLUB:MSG_WARNING_LEAVE_TIME_MINIMUM", LeastHours);

    /// <summary>
    /// Rounded up, so that the text never names too short a time: 5400 seconds are 1.5 hours and
    /// show as 2.
    /// </summary>
    private static double LeastHours => Math.Ceiling(TimeSpan.FromSeconds(ConfigGlobalTable.GetInt("Club:WithdrawCooltime")).TotalHours);

    public static string GetClubNameString(string? name) => $"[{name}]";

    public static string GetMemberCountString(int count, int max) => $"{count}/{max}";

    /// <summary>
    /// Ranks start at 1. Callers pass 0 for a club without a rank, which must not count as a podium
    /// place.
    /// </summary>
    public static bool IsPodiumRanker(long rank) => rank is > 0 and <= MAX_PODIUM_RANKERS;

    /// <summary>The picture for the first three ranks; null for all others.</summary>
    public static Sprite? PodiumSprite(long rank) => IsPodiumRanker(rank) ? UIResourceWrapper.LoadCommonSprite($"rank_tag_{rank}") : null;

    /// <summary>
    /// Every type other than free and approve is shown as hidden, with the lock.
    /// </summary>
    public static (string Text, Sprite? Sign) TagOf(ClubOpenType type) => type switch
    {
        ClubOpenType.COT_FREE => (I18N.Get("CLUB:WORD_FREE"), JOVResources.Load<Sprite>("UI/Mark/done")),
        ClubOpenType.COT_APPROVE => (I18N.Get("CLUB:WORD_APPROVE"), JOVResources.Load<Sprite>("UI/Icon/mail")),
        _ => (I18N.Get("CLUB:WORD_HIDDEN"), JOVResources.Load<Sprite>("UI/Icon/lock")),
    };

    /// <summary>Checks what the player has typed. If it isn't allowed, shows the reason and returns false.</summary>
    public static bool CheckName(string name, string? currentName = null)
    {
        // Both limits are allowed lengths: with 2 and 10, names of 2 and of 10 characters pass.
        var (shortest, longest) = (ConfigGlobalTable.GetInt("Club:NameMinLength"), ConfigGlobalTable.GetInt("Club:NameMaxLength"));
        // Only the first complaint that applies is shown, and white space shares the one about
        // length. For a new club currentName is null, so the test for a repeated name can't match.
        return Passes(
            name.Length < shortest || name.Length > longest || name.Any(char.IsWhiteSpace) ? "CLUB:MSG_WARNING_NAME_LENGTH"
            : HasBannedWord(name) ? "CLUB:MSG_WARNING_UNFIT_NAME"
            : name == currentName ? "CLUB:MSG_WARNING_REPEAT_NAME"
            : null, shortest, longest);
    }

    /// <inheritdoc cref="CheckName"/>
    public static bool CheckIntroduction(string text) => Passes(
        text.Length > ConfigGlobalTable.GetInt("Club:DetailMaxLength") ? "CLUB:MSG_INTRO_WORDCOUNT"
        : HasBannedWord(text) ? "CLUB:MSG_WARNING_INTRO_INVALID_WORD"
        : null);

    public static bool HasBannedWord(string text) => BannedWordManager.Instance.FindBannedWordIncluded(text).Any();

    /// <summary>The key of the text that explains why the server has refused a name or an introduction; null for other errors.</summary>
    public static string? ComplaintOf(ErrorCode code) => code switch
    {
        EC_CLUB_NAME_INVALID => "CLUB:MSG_WARNING_UNFIT_NAME",
        EC_CLUB_NAME_DUPLICATED => "CLUB:MSG_WARNING_REPEAT_NAME",
        EC_CLUB_DETAIL_INVALID => "CLUB:MSG_WARNING_INTRO_INVALID_WORD",
        _ => null,
    };

    /// <summary>
    /// ComplaintOf is asked before the general text, so a name or introduction that the server
    /// refuses is explained in the same words as in the local checks.
    /// </summary>
    public static void ShowErrorCode1Line(ErrorCode code) => Tell.Words(code switch
    {
        EC_CLUB_WAITING_LIST_FULL => I18N.Get("CLUB:MSG_FULL_APPLY_LIMIT"),
        EC_CLUB_JOIN_IS_HIDDEN => I18N.Get("CLUB:MSG_CANNOT_JOIN_PRIVATE"),
        EC_CLUB_JOIN_MEMBER_FULL => I18N.Get("CLUB:MSG_FULL_CANNOT_JOIN"),
        EC_CLUB_PENDING_LIST_FULL => I18N.Get("CLUB:MSG_OVER_LIMIT_CANNOT_APPLY"),
        EC_CLUB_REJOIN_NOT_YET_AVAILABLE => I18N.Format("CLUB:MSG_RECENTLY_WITHDRAW_WARN_REJOIN", RejoinDays),
        _ => ComplaintOf(code) is { } key ? I18N.Get(key) : code.ConvertToI18N(),
    }, LineSeconds);

    /// <summary>
    /// Words the codes for someone who manages members: a full club means here that nobody can be
    /// accepted, while ShowErrorCode1Line says that the player can't join. Callers use onOk to
    /// reload their lists after the message.
    /// </summary>
    public static void ShowErrorCodeOkPopup(ErrorCode code, Action? onOk = null) => SharedOkMessageBox.Instance.Add(code switch
    {
        EC_CLUB_JOIN_MEMBER_FULL => I18N.Get("CLUB:MSG_FULL_CANNOT_ACCEPT_MEMBER"),
        EC_CLUB_JOIN_HAS_CLUB => I18N.Get("CLUB:MSG_MEMBER_OTHER_CLUB"),
        EC_CLUB_USER_NOT_ON_WAITING_LIST or EC_CLUB_NOT_ON_PENDING_LIST => I18N.Get("CLUB:MSG_MEMBER_ALREADY_CANCEL"),
        EC_CLUB_WITHDRAW_TOO_SOON => LeaveTooSoon,
        EC_CLUB_DISASSEMBLE_HAS_MEMBER => I18N.Get("CLUB:MSG_CANNOT_DISBAND_CHECK"),
        EC_CLUB_DISASSEMBLE_TOO_SOON => I18N.Format("CLUB:MSG_WARNING_DISBAND_TIME_MINIMUM", LeastHours),
        _ => code.ConvertToI18N(),
    }, onOk);

    /// <summary>Shows a message that contains the names of players. Their names mustn't be read as markup.</summary>
    public static void Announce(string key, string name, string otherName = "", Action? onOk = null) =>
        SharedOkMessageBox.Instance.Add(I18N.Format(key, TypedText.Plain(name), TypedText.Plain(otherName)), onOk);

    /// <summary>
    /// Takes the key of a complaint, with the numbers for its text. Null means that the input is
    /// fine: nothing is shown and the result is true.
    /// </summary>
    private static bool Passes(string? complaint, params object[] numbers)
    {
        if (complaint != null)
            Tell.Words(I18N.Format(complaint, numbers), LineSeconds);
        return complaint == null;
    }
}
