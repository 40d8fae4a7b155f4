using System.Globalization;
using System.Text.RegularExpressions;
using Kiv.Client.Widgets;
using Kiv.Simulation.Referee;
using Kiv.Tables.Economy;
using Kiv.Tables.Match;
using Kiv.Tables.Menus;
using static Kiv.Client.Models.EMatchingStateType;
using static Kiv.Protocol.GameMode;

namespace Kiv.Client.Lobby;

/// <summary>
/// The card with the Play button, which starts the mode or the group of modes that the player chose last. It also has the buttons for other
/// matches.
/// </summary>
internal sealed partial class PlayCard : ILobbyPart, IClosePopup
{
    private const GameMode DEFAULT_LAST_MATCH = GM_21_BOUNTY_4V4;

    private readonly GameStageLobby _lobby;
    private readonly ProxyData_Lobby _view;
    private (GameMode Mode, I18N.Localization Language, bool IsKnown)? _shown;
    private bool _hasEasierRivals;

    public PlayCard(GameStageLobby lobby, ProxyData_Lobby view)
    {
        (_lobby, _view) = (lobby, view);
        var entry = lobby.MatchEntry;
        view.LastMatchButtonField.Value = view.LastMatchButtonField.Refused = () => entry.OnClickArcadeMode(Chosen);
        view.OnClickRandomMatchButton.Value = entry.OnTryRandomMatch;
        view.TeamMatchButtton.Value = entry.OnTryAIMatch;
        view.TeamMatchButtton.Refused = static () => Tell.Box("EC_GAME_FAIL_WAITING_FRIEND");
        view.ArcadeModeButton.Value = () => lobby.ExecuteLobbyCommand(ELobbyCommandType.kOpenArcadeCenter);
        view.OnClickPracticeButton.Value = () => lobby.Screens.OpenAlone(ELobbyScreen.kPractice);
        view.OnClickPracticeButton.Refused = static () => Tell.Line("COMMON:MSG_CANNOT_USE_IN_PARTY", isModal: false);
        view.CustomMatchButton.Value = entry.OnClickCustomMatchButton;
        view.OnClickEasyAIMatching.Value = () => PlayComputer(GM_AI_EASY);
        view.OnClickNormalAIMatching.Value = () => PlayComputer(GM_AI_NORMAL);
        view.OnClickHardAIMatching.Value = () => PlayComputer(GM_AI_HARD);
        view.OnClickCancelSelectingAILevel.Value = () => ClosePopup();
        KivGameServerManager.Instance.SendCSSCQAInformation(ShowProtection);
    }

    /// <summary>
    /// The mode or group that the player chose last. If this mode has closed, returns its group. If the stored value is invalid, returns the
    /// group of the default mode.
    /// </summary>
    public static GameMode Chosen
    {
        get
        {
            var (user, chosen) = (DataManager.User, (GameMode)DevicePreferences.Instance.LastMatchMode);
            if (!user.IsGameModeGroup(chosen) && !chosen.IsOpen())
                chosen = user.GetGameModeGroupByGameMode(chosen);
            return chosen != GM_21_RANDOM_MODE && user.IsGameModeGroup(user.GetGameModeGroupByGameMode(chosen))
                ? chosen : user.GetGameModeGroupByGameMode(DEFAULT_LAST_MATCH);
        }
    }

    public void Refresh()
    {
        var (state, party) = (_lobby.Matching.State, _lobby.Party);
        _view.ActiveModeButtonGroup.Value = state == kSelectMode && party.Decides;
        _view.ActiveWaitLeaderChoiceRoot.Value = state == kSelectMode && !party.Decides;
        _view.LeaderStateLabel.Value = party.IsWaitingFriend
            ? I18N.Format("PARTY:MSG_WAITING", party.FriendNickname) : I18N.Get("LOBBY:MSG_LEADER_CHOOSES");
        _view.ActiveAISelectableUIGroup.Value = state == kSelectAILevel;
        _view.OnClickPracticeButton.Enable = _view.ActiveAI1vs1.Value = !party.HasFriend;
        _view.AI1vs1.Value &= !party.HasFriend;
        // The back key closes the choice of the level.
        if (state == kSelectAILevel)
            UISceneManager.OnPopupOpened(this);
        else
            UISceneManager.OnPopupClosed(this);
        _view.ActiveRandomMatchLockedByCredit.Value = ModeAccess.LacksCreditForRandom;
        _view.ArcadeModeButtonLockActive.Value = !EUnlockIdForContents.kArcadeTab.IsUnlock();
        _view.ModeSelectLockLevelLabel.Value = ModeAccess.LimitText(EUnlockIdForContents.kArcadeTab.RequiredLevel());
        _view.AIMatchContentsLockActive.Value = !GM_AI_EASY.IsUnlock();
        _view.AIMatchLimitLevel.Value = ModeAccess.LimitText(GM_AI_EASY.RequiredLevel());
        _view.CustomMatchLockActive.Value = !GM_STANDARD_CUSTOM.IsUnlock();
        _view.CustomMatchLimitLevel.Value = ModeAccess.LimitText(GM_STANDARD_CUSTOM.RequiredLevel());
        EachSecond();
    }

    public void Update()
    {
        // Close the choice of the level when a screen opens. Otherwise it would receive the back key that is meant for the screen.
        if (_lobby.Matching.State == kSelectAILevel && UISceneManager.GetLastScene() != _lobby)
            ClosePopup();
    }

    public void EachSecond()
    {
        ModeAccess.UpdateCurrentTimeGameMode();
        var hasSchedule = DataManager.User.CustomData.MatchScheduleDataReceived.Value;
        _view.LadderInRestActive.Value = hasSchedule && ModeAccess.IsBreakTime;
        var mode = Chosen.CurrentMode() is var current && current.Row() != null ? current : DEFAULT_LAST_MATCH;
        // Before the schedule arrives, the mode is only a guess, so don't say how many players it has.
        if (_shown != (mode, I18N.Locale, hasSchedule) && mode.Row() is { } row)
            ShowMode(mode, row, hasSchedule);
        _view.LastMatchDurationLabel.Value = ConfirmationView.Clock(mode.Row()?.Duration / 1000 ?? 0);
        // In tag, computer players are never weak. Friends who hold out have no rivals.
        _view.IsActiveProtectiveMechanism.Value =
            _hasEasierRivals && ModeRules.Get(mode, mode.PlayerCount()) is { IsTag: false, IsCooperative: false };
        var objection = mode.Objection();
        DataManager.User.GetGameModeOpenState(mode, out var period);
        _view.LastMatchLockedByLevelOrCreditActive.Value = objection is EObjection.kLevel or EObjection.kCredit or EObjection.kParty;
        _view.LastMatchLockedByCreditActive.Value = objection == EObjection.kCredit;
        _view.LastMatchLockedByScheduleActive.Value = hasSchedule && objection == EObjection.kHours;
        _view.LastMatchLockedMessage.Value = mode.LockText();
        _view.LastMatchPeriodLabelActive.Value = objection == EObjection.kNone && period != "";
        _view.LastMatchPeriodLabel.Value = period;
        _view.LastMatchButtonField.Enable = objection is not (EObjection.kParty or EObjection.kHours);
        // If Play doesn't work, the focus begins where the player can choose another mode.
        _view.ArcadeModeButton.IsDefault.Value = !_view.LastMatchButtonField.Enable;
    }

    public void Dispose() => UISceneManager.OnPopupClosed(this);

    public bool CanClosePopup() => true;

    public bool ClosePopup()
    {
        _lobby.Matching.SetMatchState(kSelectMode);
        return true;
    }

    [GeneratedRegex("""
        "SupportPoint"\s*:\s*(-?\d+)
        """)]
    private static partial Regex SupportPoint { get; }

    [GeneratedRegex("""
        "PlayCount"\s*:\s*(-?\d+)
        """)]
    private static partial Regex PlayCount { get; }

    private static int? Number(string information, Regex pattern) =>
        int.TryParse(pattern.Match(information).Groups[1].Value, CultureInfo.InvariantCulture, out var number) ? number : null;

    /// <summary>
    /// Shows that the computer players are easier now, because the player has lost several matches. A server can also say for how many matches.
    /// </summary>
    private void ShowProtection(SCQAInformation reply)
    {
        var information = reply.qa_information ?? "";
        _hasEasierRivals = Number(information, SupportPoint) is not (null or -1);
        _view.AIProtectivePlayCount.Value = Number(information, PlayCount) is { } matches
            ? I18N.Format("LOBBY:MSG_EASIER_RIVALS", matches)
            : I18N.Get("LOBBY:WORD_EASIER_RIVALS");
    }

    private void ShowMode(GameMode mode, GameModesTable.GameModesData row, bool isKnown)
    {
        _shown = (mode, I18N.Locale, isKnown);
        _view.LastMatchGroupLabel.Value = DataManager.User.GetModeGroupNamebyGameMode(row.ID);
        _view.LastMatchModeLabel.Value = I18N.Get(row.DisplayMatchName);
        _view.LastMatchImage.Value = mode.Picture();
        _view.LastMatchLineupLabel.Value = isKnown ? mode.Lineup() : "";
    }

    private void PlayComputer(GameMode level) => _lobby.MatchEntry.SendJoinAIMatch(level, _view.AI1vs1);
}
