using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables.Config;
using Kiv.Tables.Economy;
using Kiv.Tables.Match;
using static Kiv.Protocol.GameMode;

namespace Kiv.Client.Lobby;

/// <summary>What can keep the player out of a mode.</summary>
public enum EObjection { kNone, kLevel, kCredit, kParty, kHours }

/// <summary>Says whether the player can start a mode, and what the modes are.</summary>
public static class ModeAccess
{
    public static IReadOnlyList<GameMode> RankedGroups { get; } = [GM_21_REVIVAL_MODE, GM_21_SURVIVAL_MODE, GM_21_CASUAL_MODE];

    public static bool IsBreakTime => !GM_SCORING_INDIV.IsOpen();

    public static bool LacksCreditForRandom => Credit < ConfigGlobalTable.GetInt("CreditPoint:MatchRandomAvailable");

    private static int Credit => DataManager.User.ServerData.CreditPoint;

    /// <summary>The first reason why the player can't start the mode now. Buttons show it, and a click on them explains it.</summary>
    public static EObjection Objection(this GameMode mode) => !mode.IsUnlock() ? EObjection.kLevel
        : RankedGroups.Contains(DataManager.User.GetGameModeGroupByGameMode(mode)) && Credit < ConfigGlobalTable.GetInt("CreditPoint:MatchSelectAvailable")
            ? EObjection.kCredit
        : GameStageLobby.Instance.Party.IsBarredFrom(mode) ? EObjection.kParty
        : mode.IsCustomType() || mode.IsOpen() ? EObjection.kNone : EObjection.kHours;

    /// <summary>The words beside the lock on the mode's card. Credit and hours have signs of their own.</summary>
    public static string LockText(this GameMode mode) => mode.Objection() switch
    {
        EObjection.kLevel => LimitText(mode.RequiredLevel()),
        EObjection.kParty => I18N.Get("LOBBY:WORD_NOT_IN_PARTY"),
        _ => "",
    };

    public static bool IsOpen(this GameMode mode) => DataManager.User.GetGameModeOpenState(mode, out _) == EGameModeOpenState.kOpen;

    /// <summary>Whether the mode is always open, as on a server for one player, and not only for a turn or during some hours.</summary>
    public static bool IsAlwaysOpen(this GameMode mode) =>
        DataManager.User.GetGameModeOpenState(mode, out var end) == EGameModeOpenState.kOpen && end == "";

    /// <param name="level">The level to check; null for the player's own.</param>
    public static bool IsUnlock(this GameMode mode, int? level = null) =>
        ContentsUnlockTable.GetDefault().IsUnlock(ContentsUnlockTable.EContentType.kGameMode, (int)mode, level);

    public static int RequiredLevel(this GameMode mode) =>
        ContentsUnlockTable.GetDefault().GetContentUnlockConditionValue(ContentsUnlockTable.EContentType.kGameMode, (int)mode);

    public static int RequiredLevel(this EUnlockIdForContents feature) =>
        ContentsUnlockTable.GetDefault().GetContentUnlockConditionValue(ContentsUnlockTable.EContentType.kContents, (int)feature);

    public static string LimitText(int level) => I18N.Format("SHOP:WORD_LIMIT_LEVEL_{0}", level);

    /// <summary>The mode that a group offers now. Any other mode is returned unchanged.</summary>
    public static GameMode CurrentMode(this GameMode group) => DataManager.User.CustomData.CurrentGameModeGroups.Value.GetValueOrDefault(group, group);

    public static GameModesTable.GameModesData? Row(this GameMode mode) => GameModesTable.GetTableRow((int)mode);

    public static Sprite? Picture(this GameMode mode) => JOVResources.Load<Sprite>(mode.Row()?.ImagePath);

    /// <summary>The icon that shows how players score in the mode.</summary>
    public static Sprite? Sign(this GameMode mode) => JOVResources.Load<Sprite>(mode.Row()?.WinningRuleIconPath);

    /// <summary>A short text about who plays against whom.</summary>
    public static string Lineup(this GameMode mode) => mode.Row() switch
    {
        null => "",
        { TeamCount: 1 } row => I18N.Format("LOBBY:WORD_TOGETHER", row.PlayerCount),
        { TeamCount: 2 } row => I18N.Format("LOBBY:WORD_VERSUS", row.PlayerCount / 2),
        { TeamCount: > 2 } row => I18N.Format("LOBBY:WORD_TEAMS", row.TeamCount, row.PlayerCount / row.TeamCount),
        var row => I18N.Format("LOBBY:WORD_PLAYERS", row.PlayerCount),
    };

    /// <summary>Takes over the next modes of all groups when it is time. Returns whether they have changed.</summary>
    public static bool UpdateCurrentTimeGameMode()
    {
        if (ServerTime.UtcNow <= DataManager.User.CustomData.GameModeExpireTime.Value)
            return false;
        DataManager.User.BuildGameModeOpenData();
        return true;
    }
}
