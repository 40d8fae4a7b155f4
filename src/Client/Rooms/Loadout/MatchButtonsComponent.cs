/*
 * Wires the ready, start and team buttons of a room's quick menu to server requests and redraws
 * them from the room's data. Init installs the handlers, and OnRefresh then recomputes every
 * button state from the slots, the mode and the player's role. Whether a match can start is
 * decided by StartCondition from the list that Members builds, and TellWhyNot uses the same list
 * to explain a refusal. Ready and start requests share _isAsking, so only one of them waits for a
 * reply at a time.
 */
using Kiv.Client.Widgets;
using Kiv.Tables.Match;
using R3;

namespace Kiv.Client.Rooms;

/// <summary>
/// The buttons for being ready, for starting and for the team. They show only the state that the server reports. A reply only enables them
/// again.
/// </summary>
public sealed class MatchButtonsComponent(ProxyData_MatchingRoom_Custom_QuickMenu menu, bool isScoring = false) : BaseMatchingComponent
{
    private readonly Flyout _teams = new(menu.ActiveTeamIndexItemDataList);
    private bool _isAsking;

    /// <summary>Runs before the request to start is sent.</summary>
    public Action? BeforeStart { get; init; }

    /// <summary>Whether the players of a custom room make no match, even if all of them are ready.</summary>
    public static bool LacksPlayers(MatchDataContainer data) =>
        !StartCondition.IsMet(data.Mode, [.. Members(data, isScoring: false).Select(static member => member with { IsReady = true })]);

    public override void Init()
    {
        // Both buttons share one handler because the request is a toggle. It carries no wanted
        // state.
        menu.OnReady.Value = menu.OnCancelReady.Value = OnReadyToggle;
        menu.OnGameStart.Value = GameStart;
        menu.OnGameStart.Refused = TellWhyNot;
        // Team 0 becomes 1. Any other team, or a missing slot, becomes 0, so this button serves
        // only modes with two teams.
        menu.OnChangeTeam.Value = () => ChangeTeamIndex(Room.MySlot?.Team == 0 ? 1 : 0);
        menu.AcitveTeamIndexButton.Value = ShowTeamIndexPopup;
        menu.TeamIndexItemDataListMiniPopup.Value = _teams.Hide;
    }

    public override void OnRefresh(MatchDataContainer data)
    {
        var isCustom = data.Mode.IsCustomType();
        var isWatching = DataManager.User.CustomData.IsWatching.Value;
        var canStart = CanStart(data);
        var starts = isCustom && data.IsMyPlayerLeader;
        if (IsLocked != IsReady)
            MatchingUILock.Instance.SetLock(IsReady);
        menu.EnableQuickSlotDim.Value = IsReady;
        menu.ActiveDimObserver.Value = data.IsMeObserver;
        // Exactly one of the four buttons is shown: start for the leader of a custom room,
        // otherwise watch for a watcher, otherwise ready or cancel depending on IsReady.
        menu.EnableGameStartButton.Value = starts;
        menu.OnGameStart.Enable = canStart && !IsReady;
        menu.EnableReadyButton.Value = !starts && !isWatching && !IsReady;
        menu.EnableCancelReadyButton.Value = !starts && !isWatching && IsReady;
        menu.EnableWatchButton.Value = !starts && isWatching;
        // Outside custom rooms, a player can't cancel any more once the start condition is met.
        menu.OnCancelReady.Enable = isCustom || !canStart;
        ShowTeamButtons(data);
    }

    public override void OnCountDown(MatchData.StMatchCountDown countdown)
    {
        if (IsCommitted(countdown))
            _teams.Hide();
    }

    public override void UILockEvent() => _teams.Hide();
    public override void OnDestory() => _teams.Hide();

    private static List<StartCondition.Member> Members(MatchDataContainer data, bool isScoring)
    {
        // The leader of a custom room sees the start button instead of the ready button, so
        // leading counts as being ready. Elsewhere, unless scoring, the leader needs the Ready
        // flag too.
        var leaderIsReady = isScoring || data.Mode.IsCustomType();
        return data.Slots.Where(slot => !slot.IsEmptySlot()).Select(slot => new StartCondition.Member(
            slot.Team, slot.State.Ready || leaderIsReady && slot.State.Leader, isScoring ? !slot.IsExplicitAI : !slot.State.IsAI)).ToList();
    }

    /// <summary>
    /// The order matters. If enough players are present, only readiness can be missing. Otherwise
    /// the checks go from the most specific cause, a room without humans, to the general message.
    /// </summary>
    private static void TellWhyNot() => Tell.Line(!LacksPlayers(Room) ? "EC_GAME_MATCH_NOT_READY"
        : !Members(Room, isScoring: false).Exists(static member => member.IsHuman) ? "ROOM:MSG_SOMEBODY_MUST_PLAY"
        : Room.Mode.IsIndividualMatch() ? "ROOM:MSG_TWO_MUST_PLAY"
        : Room.Mode.HasFreeTeams() ? "ROOM:MSG_TWO_TEAMS_MUST_PLAY" : "EC_GAME_MATCH_NOT_ENOUGH_PARTICIPANTS", 1.5f, isModal: false);

    private bool CanStart(MatchDataContainer data) => isScoring
        ? StartCondition.IsMetForScoring(Members(data, isScoring)) : StartCondition.IsMet(data.Mode, Members(data, isScoring));

    private void ShowTeamButtons(MatchDataContainer data)
    {
        // In a custom room with three teams, a player gets the list and with two the switch
        // button. Observers and modes without teams also get the switch, but disabled, and only
        // the latter explain why.
        var hasTeams = data.Mode.IsCustomType() && !data.Mode.IsIndividualMatch();
        var picksTeam = hasTeams && data.Mode.TeamCount() > 2 && !data.IsMeObserver;
        menu.ActiveChangeTeamGroup.Value = data.Mode.IsCustomType() && !picksTeam;
        menu.ActiveSelectTeamIndexGroup.Value = picksTeam;
        menu.OnChangeTeam.Enable = menu.AcitveTeamIndexButton.Enable = hasTeams && !IsReady && !data.IsMeObserver;
        menu.OnChangeTeam.Refused = hasTeams ? null : static () => Tell.Line("LOBBY:MSG_MODE_WITHOUT_TEAMS", 1.5f, isModal: false);
        if (picksTeam)
            menu.TeamIndexSprite.ColorValue = DataTableWrapper.GetTeamColor(data.MySlot?.Team ?? 0);
        else
            _teams.Hide();
    }

    private void ShowTeamIndexPopup()
    {
        var own = Room.MySlot?.Team ?? 0;
        _teams.Show();
        menu.TeamIndexItemDataList.ShowAt(Enumerable.Range(0, Room.Mode.TeamCount())
            .Select(team => new TeamColorScrollItemData().SetTeam(team, team == own, row => ChangeTeamIndex(row.ContentsItemId))), own);
    }

    private void ChangeTeamIndex(int team)
    {
        // Hides the list before the lock is checked, so it closes even if the player was locked
        // while it was open.
        _teams.Hide();
        if (!IsLocked)
            Server.SendCSSCMatchChangeTeam(new() { team = team });
    }

    private void OnReadyToggle()
    {
        if (_isAsking)
            return;
        // IsReady is still the state before the toggle here, so the sound belongs to cancelling.
        if (IsReady)
            SoundClipController.Instance.PlayFXClip("btn_negative");
        _isAsking = true;
        Server.SendCSSCToggleMatchReady(new(), reply =>
        {
            _isAsking = false;
            TellRefusal(reply.result, 1);
        });
    }

    private void GameStart()
    {
        if (_isAsking)
            return;
        _isAsking = true;
        // Runs after the guard, so a click that is dropped while a reply is pending doesn't
        // trigger it.
        BeforeStart?.Invoke();
        Server.SendCSSCMatchStart(new(), reply =>
        {
            _isAsking = false;
            if (reply.result != ErrorCode.EC_GAME_MATCH_READY_TO_START)
                TellRefusal(reply.result, 0.5f);
        });
    }
}
