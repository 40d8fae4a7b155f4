/*
 * Shows the state of a match search either as a popup that asks for an answer or as a small bar
 * with a clock. Refresh chooses between the two, or neither, from the state in MatchSearch. Update
 * then keeps the clock running and rewrites the labels only when the whole second changes. Refresh
 * resets the remembered second, so the next Update during a search writes the labels anew.
 */
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables.Match;
using static Kiv.Client.Models.EMatchingStateType;

namespace Kiv.Client.Lobby;

/// <summary>
/// Shows the popup in which the player accepts a found match. During the search, or after the player has postponed the answer, shows a
/// small bar instead.
/// </summary>
internal sealed class ConfirmationView : ILobbyPart
{
    private readonly MatchSearch _search;
    private readonly PopupImpl _popup = new(UISlotType.kMatchingConfirm);
    private readonly ProxyData_MatchingConfirm _confirm;
    private readonly ProxyData_MatchReadyTimeUI _pill = KivUIs.Instance.GetProxyBySlotType<ProxyData_MatchReadyTimeUI>(UISlotType.kGlobal_TopMatchTimeInfo)!;
    /// <summary>
    /// The list last given to the popup, compared by reference to avoid setting it again.
    /// </summary>
    private IReadOnlyList<MatchConfirmProfileScrollItemData>? _members;
    /// <summary>
    /// Created just before the popup is shown and resumed when it hides. That pairing is why
    /// Refresh can use it without a null check.
    /// </summary>
    private InterruptedTyping? _typing;
    private int _shownSeconds = -1;

    public ConfirmationView(MatchSearch search)
    {
        _search = search;
        _confirm = KivUIs.Instance.GetProxyBySlotType<ProxyData_MatchingConfirm>(UISlotType.kMatchingConfirm)!;
        _confirm.ConfirmButton.Value = search.AcceptMatching;
        _confirm.LazyConfirmButton.Value = search.AcceptLazyMatching;
        _confirm.LazyConfirmButtonLabel.Value = I18N.Format("COMMON:WORD_READY_{0}_SEC", MatchSearch.PostponeTimeInSec);
    }

    /// <summary>
    /// Minutes and two-digit seconds, without hours: 75 gives "1:15", and so does 3675.
    /// </summary>
    public static string Clock(int seconds) => $"{seconds / 60 % 60}:{seconds % 60:00}";

    public void Refresh()
    {
        // No clock shows -1, so the next Update can't skip its labels. The postpone button needs
        // this too, because its state may change within the same second.
        _shownSeconds = -1;
        // Hide the popup while the card behind it shows the mode that a random match has drawn.
        var isRevealing = _search.RandomSelectedMode != null;
        var isAsking = _search.State == kJoinConfirm && !_search.IsLazyConfirming && !isRevealing;
        if (isAsking)
            ShowPopup();
        else if (_popup.IsShowing)
        {
            _popup.Hide();
            _typing!.Resume();
        }
        // While a drawn mode is being revealed, neither the popup nor the bar is shown.
        if (_search.IsUnderWay && !isAsking && !isRevealing)
            ShowPill();
        else
            _pill.Inactivate();
    }

    public void Update()
    {
        if (!_search.IsUnderWay)
            return;
        // Stands before the early return so that the progress moves on each call, not once a
        // second.
        if (_popup.IsShowing)
            _confirm.ProgressView.Value = _search.MatchingConfirmTimeLeftInRatio;
        // Picks one of three clocks: the time left to answer, the time left after postponing, or
        // the time since the search began, which counts up. The cast drops fractions, so 9.8 shows
        // as 9.
        var seconds = (int)(_popup.IsShowing ? _search.MatchingConfirmTimeLeftInSec
            : _search.State == kJoinConfirm ? _search.MatchingLazyConfirmTimeLeftInSec : Uptime.ElapsedSeconds - _search.JoinStartedTime);
        if (seconds == _shownSeconds)
            return;
        _shownSeconds = seconds;
        _confirm.TimeLeftLabel.Value = I18N.Format("COMMON:WORD_SECOND", seconds);
        // Postponing is possible only before an answer is sent and while at least the postponed
        // time is left.
        _confirm.LazyConfirmButton.Enable = !_search.SentJoinConfirmed && seconds >= MatchSearch.PostponeTimeInSec;
        _pill.TimeLabel.Value = Clock(seconds);
        _pill.TimeLeftBubbleLabel.Value = $"{seconds}";
    }

    public void Dispose()
    {
        _popup.Unload();
        _pill.Unload();
    }

    private void ShowPopup()
    {
        if (!_popup.IsShowing)
        {
            // Only on the change from hidden to shown. A second object on a later refresh would
            // replace the one that still has to be resumed.
            _typing = new InterruptedTyping();
            _popup.Show();
        }
        var members = _search.MembersToJoin;
        if (members != _members)
            _confirm.SetMembers(_members = members);
        // Needed even when the list is the same object, because its members may have confirmed
        // since.
        _confirm.SingleLineMembers.RefreshVisibleItemViews();
        _confirm.DoubleLineMembers.RefreshVisibleItemViews();
        _confirm.PlayersJoiningStatusLabel.Value = I18N.Format("MATCHING:WORD_PLAYERS_READY", members.Count(member => member.IsConfirmed), members.Count);
        // The buttons stay visible until the answer has been received. Between sending and
        // receiving, the confirm button is visible but disabled.
        _confirm.ConfirmButtonActivation.Value = _confirm.LazyConfirmButtonActivation.Value = !_search.ReceivedJoinConfirmed;
        _confirm.ConfirmButton.Enable = !_search.SentJoinConfirmed;
        _confirm.AwaitingView.Value = _search.ReceivedJoinConfirmed;
    }

    private void ShowPill()
    {
        UISlotType.kGlobal_TopMatchTimeInfo.Activate();
        var (isSearching, mode) = (_search.State == kSearchRoom, _search.GameMode);
        _pill.RotatingDotsActivation.Value = isSearching;
        _pill.TimeLeftBubbleActivation.Value = !isSearching;
        _pill.MatchIcon.Value = JOVResources.Load<Sprite>(mode.Row()?.MatchIconSpritePath);
        // The first match wins, so the countdown text comes before any mode, and the custom type
        // before the scoring modes.
        _pill.StateLabel.Value = I18N.Get(mode switch
        {
            _ when !isSearching => "COMMON:WORD_READY_COUNTDOWN",
            _ when mode.IsCustomType() => "CUSTOMMATCH:PREPARE_ROOM_LOADING",
            GameMode.GM_SCORING_INDIV => "COMMON:MSG_SOLO_SEARCHING_SOMEONE",
            GameMode.GM_SCORING_TEAM => "COMMON:MSG_TEAM_SEARCHING_SOMEONE",
            _ => "ARENA:MSG_SEARCHING_SOMEONE",
        });
    }
}
