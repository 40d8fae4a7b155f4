/*
 * Sends the requests to join or cancel a match and moves the search through its states as the
 * server replies. TryMatchMode stays in kSelectMode until the reply, while JoinAtOnce shows
 * kSearchRoom at once; both send through Join, which keeps the request for a repeat. A granted
 * request ends in HandleJoinMatch and a failed one in OnSCMatchJoinFailure or, for a party,
 * OnSCPairingJoinMatch. When a match is found, the confirming half takes over and comes back
 * through ResetMatching. Update has to be called repeatedly, because it cancels a search whose
 * mode has closed.
 */
using Kiv.Client.Platform;
using Kiv.Client.Widgets;
using Kiv.Tables.Economy;
using Kiv.Tables.Match;
using static Kiv.Client.Models.EMatchingStateType;
using static Kiv.Protocol.ErrorCode;

namespace Kiv.Client.Lobby;

/// <summary>
/// The search for a match: its state, its requests and the server's replies. Views read the state again after <see cref="Changed"/>.
/// </summary>
public sealed partial class MatchSearch
{
    /// <summary>
    /// A mode that closes at 12:00:00 has its search cancelled only after 12:00:10.
    /// </summary>
    private static readonly TimeSpan ExpiryGrace = TimeSpan.FromSeconds(10);

    private readonly LobbyParty _party;
    private readonly Func<bool> _isInFront;
    /// <summary>
    /// The last request that Join sent. ResetMatching must leave it alone, because SearchAgain
    /// resets first and then sends it again; a join failure clears it.
    /// </summary>
    private Action? _storedJoin;
    /// <summary>
    /// Needed beside State, which stays kSelectMode while a request from TryMatchMode waits for its
    /// reply.
    /// </summary>
    private bool _awaitsJoinReply;
    private DateTime? _modeAvailabilityExpireDateTime;

    /// <param name="isInFront">Whether the lobby is the current stage.</param>
    public MatchSearch(LobbyParty party, Func<bool> isInFront)
    {
        (_party, _isInFront) = (party, isInFront);
        Server.OnJoinMatch += reply =>
            HandleJoinMatch(reply.ShouldSerializegame_mode() ? reply.game_mode : GameMode.GM_STANDARD, reply.estimated, reply.seconds_apart);
        Server.OnPairingJoinMatch += OnSCPairingJoinMatch;
        Server.OnMatchJoinFailure += OnSCMatchJoinFailure;
        Server.OnPairingCancelMatch += OnSCCancelPairMatch;
        Server.OnPairingAnswer += OnSCPairingAnswer;
        Server.OnMatchConfirm += OnMatchConfirmReceived;
        DataManager.Match.ServerData.MatchRoomLeft.OnChanged += _ => OnRoomLost();
    }

    /// <summary>
    /// One server message can raise this more than once, since SetMatchState raises it too.
    /// Handlers must only read the state again.
    /// </summary>
    public event Action? Changed;

    public EMatchingStateType State { get; private set; }
    /// <summary>
    /// GM_INVALID whenever the state was set without a mode, as after ResetMatching. Code that
    /// needs the old mode must copy it before the reset.
    /// </summary>
    public GameMode GameMode { get; private set; }

    /// <summary>When the search began, in seconds of uptime.</summary>
    public double JoinStartedTime { get; private set; }

    public uint EstimatedTime { get; private set; }
    public bool IsCancelInProgress { get; private set; }

    public bool IsUnderWay => State is kSearchRoom or kJoinConfirm;

    /// <summary>
    /// In a party only the leader may cancel, whatever the mode. A lone player may cancel any
    /// search except the one for a custom room.
    /// </summary>
    public bool CanCancel => State == kSearchRoom && !IsCancelInProgress && !IsPendingRandomEffect
        && (_party.HasFriend ? _party.Decides : GameMode != GameMode.GM_STANDARD_CUSTOM);

    private static KivGameServerManager Server => KivGameServerManager.Instance;

    /// <summary>
    /// State and mode change together before anyone is notified, so listeners don't see a new state
    /// with the old mode.
    /// </summary>
    public void SetMatchState(EMatchingStateType state, GameMode mode = GameMode.GM_INVALID)
    {
        (State, GameMode) = (state, mode);
        DataManager.Match.CustomData.MatchingStateInLobby.Value = state;
        Changed?.Invoke();
    }

    /// <summary>
    /// The fields are cleared before SetMatchState notifies the views, so they don't read leftovers
    /// of the last search. The start time becomes the present, which is how HandleJoinMatch starts
    /// the clock of a new search.
    /// </summary>
    public void ResetMatching()
    {
        IsCancelInProgress = false;
        _modeAvailabilityExpireDateTime = null;
        JoinStartedTime = Uptime.ElapsedSeconds;
        EstimatedTime = 0;
        _awaitsJoinReply = false;
        ResetConfirmation();
        SetMatchState(kSelectMode);
    }

    /// <summary>Requests a match in a mode or a group of modes. The search begins when the server agrees.</summary>
    public void TryMatchMode(GameMode mode)
    {
        // A second request would be refused, and the refusal would also cancel the first request.
        if (State != kSelectMode || _awaitsJoinReply)
            return;
        if (_party.IsWaitingFriend)
        {
            Tell.Box("EC_GAME_FAIL_WAITING_FRIEND");
            return;
        }

        // The friend must have unlocked the mode too, so it is tested against their level.
        // GM_STANDARD is exempt.
        if (_party.HasFriend && mode != GameMode.GM_STANDARD && !mode.IsUnlock(_party.FriendLevel))
        {
            ShowLockedPopupOfPartyMember(mode);
            return;
        }

        var isBreak = ModeAccess.IsBreakTime;
        DataManager.Match.CustomData.LastMatchOpenState.Value = isBreak ? MatchData.ELadderOpenState.kBreakTime : MatchData.ELadderOpenState.kOpen;
        // The callback serves only a party. Refusals for a lone player arrive in
        // OnSCMatchJoinFailure.
        Join(new CSJoinMatch { game_mode = mode, is_team = false, is_breaktime = isBreak }, reply => OnPartyRefused(reply.result, mode));
        TrackOfferwallEventsForMatchMode(mode);
    }

    /// <summary>
    /// Requests a custom room or a match against the computer. These need no search, so the card shows the waiting state at once.
    /// </summary>
    public void JoinAtOnce(GameMode mode)
    {
        // The reset has to come first, as it would undo both the state set below and the mark that
        // a reply is awaited.
        ResetMatching();
        SetMatchState(kSearchRoom, mode);
        Join(new CSJoinMatch { game_mode = mode, is_team = mode.IsAgainstComputer() && !mode.IsIndividualMatch() }, reply =>
        {
            if (reply.result == EC_GAME_GAME_MODE_NOT_AVAILABLE)
                Tell.Lock(mode.IsAgainstComputer() ? GameMode.GM_AI_EASY : mode);
            else if (reply.result != EC_OK)
                Tell.Box(reply.result);
        });
        TrackOfferwallEventsForMatchMode(mode);
    }

    public void OnCancelMatch()
    {
        // The state stays as it is until the server answers; meanwhile this flag makes CanCancel
        // false.
        IsCancelInProgress = true;
        Changed?.Invoke();
        RequestCancelMatch(_party.HasFriend);
    }

    public void RequestCancelMatch(bool onPairing)
    {
        if (onPairing)
            Server.SendCSParingCancelMatch(new CSPairingCancelMatch());
        else
            Server.SendCSSCCancelJoinMatch(new CSCancelJoinMatch());
    }

    /// <summary>Cancels the search if the mode has closed meanwhile.</summary>
    public void Update()
    {
        // Without a closing time the subtraction gives null, the comparison is false and the
        // method returns. That is why the condition is negated instead of using the opposite
        // operator.
        if (State != kSearchRoom || !(ServerTime.UtcNow - _modeAvailabilityExpireDateTime > ExpiryGrace))
            return;
        // Cleared first, or the next call would tell the player and cancel again before the server
        // has answered.
        _modeAvailabilityExpireDateTime = null;
        Tell.Line(nameof(EC_GAME_GAME_MODE_NOT_OPEN), 2);
        OnCancelMatch();
    }

    private static void ShowLockedPopupOfPartyMember(GameMode mode)
    {
        var content = ContentsUnlockTable.GetDefault().GetContentsUnlock(ContentsUnlockTable.EContentType.kGameMode, (int)mode);
        if (content == null)
            Tell.Box("EC_GAME_MATCH_RANDOM_CONDITION");
        else
            SharedOkMessageBox.Instance.Add(I18N.Format("EC_GAME_PARTY_MEMBER_UNDERLEVEL", I18N.Get(content.Name), content.Value));
    }

    private static void TrackOfferwallEventsForMatchMode(GameMode mode)
    {
        var name = mode switch
        {
            GameMode.GM_STANDARD => "Normal",
            GameMode.GM_STANDARD_1V1 => "Standard_1V1",
            GameMode.GM_STANDARD_LADDER => "Ladder",
            GameMode.GM_STANDARD_CUSTOM => "Custom",
            GameMode.GM_CLOVER => "Clover",
            GameMode.GM_FLAG => "Flag",
            GameMode.GM_SURVIVAL_INDIV => "Survival",
            GameMode.GM_SURVIVAL_TEAM => "Survival_Team",
            GameMode.GM_ZOREVURO_COOP => "ZoreVuro",
            _ => null,
        };
        // Modes without a name in the list above aren't tracked.
        if (name != null)
            OfferwallWrapper.TrackEvent($"Click_StartMatch_{name}");
    }

    private static void TellOfNewSchedule() => Tell.Line("GAMEMODE:MSG_RETRY_MATCH_INFO_UPDATED", 1.5f);

    private static void OnPartyRefused(ErrorCode code, GameMode mode)
    {
        // After these refusals the schedule is fetched again, so that the lobby learns which modes
        // are open now.
        if (code is EC_GAME_GAME_MODE_NOT_OPEN or EC_GAME_GAME_MODE_NOT_AVAILABLE or EC_GAME_MATCH_SHUTDOWN)
            Server.SendRequestMatchSchedule();
        if (code == EC_GAME_GAME_MODE_NOT_AVAILABLE)
            ShowLockedPopupOfPartyMember(mode.CurrentMode());
        else if (code == EC_GAME_MATCH_SHUTDOWN)
            TellOfNewSchedule();
        else if (code == EC_REPORT_ABUSE_BLOCKED_GAMEMODE)
            Tell.Box("LOBBY:MSG_PARTY_LACKS_CREDIT");
        else if (code != EC_OK)
            Tell.Box(code);
    }

    /// <summary>Sends the request, or the one for parties, and keeps it so that it can be repeated.</summary>
    private void Join(CSJoinMatch request, Action<SCPairingJoinMatch> onPartyReply)
    {
        // The request for a party has no is_team, so that choice reaches the server only for a
        // lone player.
        var forParty = new CSPairingJoinMatch { game_mode = request.game_mode, is_breaktime = request.is_breaktime };
        // Whether the party's request is used is settled here, once. A repeat goes out in the same
        // form.
        _storedJoin = _party.HasFriend ? () => Server.SendCSSCJoinPairingMatch(forParty, onPartyReply) : () => Server.SendCSSCJoinMatch(request);
        _awaitsJoinReply = true;
        _storedJoin();
    }

    private void HandleJoinMatch(GameMode mode, uint estimatedTime, uint secondsApart)
    {
        // The pattern assigns group only if it is valid, so a mode without a group keeps the
        // previous value. OnDone reads it later to recognise a random match.
        if (DataManager.User.GetGameModeGroupByGameMode(mode) is not GameMode.GM_INVALID and var group)
            DataManager.Match.CustomData.LastRequestGameModeGroup.Value = group;
        // Must precede the lines below, because it clears the estimate and the closing time that
        // they set.
        ResetMatching();
        EstimatedTime = mode.IsAgainstComputer() || mode == GameMode.GM_STANDARD_CUSTOM ? 1 : estimatedTime;
        SetMatchState(kSearchRoom, mode);
        Server.SendRequestMatchSchedule();
        var (open, close) = DataManager.User.GetGameModeOpenTimes(mode);
        // Equal times count as no closing time, so Update leaves such a search alone.
        _modeAvailabilityExpireDateTime = open != close ? close : null;
        if (secondsApart > 0)
            Tell.Words(I18N.Format("LOBBY:MSG_KEPT_APART", DateTimeUtility.TimeSpanToFullString(TimeSpan.FromSeconds(secondsApart))), 5, isModal: false);
    }

    private void OnSCPairingJoinMatch(SCPairingJoinMatch reply)
    {
        // A refusal only resets the search here; the callback given to Join tells the player why.
        if (reply.result == EC_OK)
            HandleJoinMatch(reply.ShouldSerializegame_mode() ? reply.game_mode : GameMode.GM_STANDARD, reply.estimated, reply.seconds_apart);
        else
            ResetMatching();
    }

    private void OnSCCancelPairMatch(SCPairingCancelMatch answer)
    {
        if (answer.result == EC_OK)
            ResetMatching();
        else
            EndCancel(answer.result);
    }

    /// <summary>Every reply ends the attempt to cancel. If the server has no search for the player, the client's search ends too.</summary>
    private void EndCancel(ErrorCode refusal)
    {
        // Without an attempt to cancel, this code leaves the search untouched. Any other refusal
        // keeps the search running, and the player can try to cancel again.
        if (IsCancelInProgress && refusal == EC_GAME_MATCH_NOT_REQUESTED)
            ResetMatching();
        IsCancelInProgress = false;
        Changed?.Invoke();
    }

    private void OnSCPairingAnswer(SCPairingAnswer answer)
    {
        // An answer to an invitation must not end a search that is already under way.
        if (_isInFront() && answer.result == EC_OK && !IsUnderWay)
            ResetMatching();
    }

    private void OnSCMatchJoinFailure(SCMatchJoinFailure failure)
    {
        (_storedJoin, _awaitsJoinReply) = (null, false);
        // On another stage the request still counts as answered, but nothing is reset or told.
        if (!_isInFront())
            return;
        // Copied now, because ResetMatching clears GameMode and Explain still needs it.
        var (code, mode) = (failure.error_code, GameMode);
        // These codes don't end the search by themselves; they only settle an attempt to cancel.
        if (code is EC_OK or EC_GAME_MATCH_ALREADY_REQUESTED or EC_GAME_MATCH_NOT_REQUESTED)
        {
            EndCancel(code);
            return;
        }

        ResetMatching();
        if (code is EC_GAME_GAME_MODE_NOT_OPEN or EC_GAME_GAME_MODE_NOT_AVAILABLE or EC_GAME_MATCH_SHUTDOWN)
            Server.SendRequestMatchSchedule();
        Explain(code, mode);
    }

    private void Explain(ErrorCode code, GameMode mode)
    {
        // The first match counts, so guarded cases stand before general ones.
        // EC_GAME_MATCH_CANCELLED opens a box in a party, but matches no case for a lone player,
        // who is told nothing.
        switch (code)
        {
            case EC_GAME_MATCH_CANCELLED or EC_GAME_MATCH_ALREADY_STARTED when _party.HasFriend:
            case EC_GAME_GAME_MODE_NOT_OPEN or EC_SERVER_ERROR or EC_DBERROR or EC_FULL_INVITE_PARTY:
                Tell.Box(code);
                break;
            case EC_GAME_GAME_MODE_NOT_AVAILABLE when mode.IsAgainstComputer():
                Tell.Lock(GameMode.GM_AI_EASY);
                break;
            case EC_GAME_GAME_MODE_NOT_AVAILABLE:
                Tell.Box("EC_GAME_MATCH_RANDOM_CONDITION");
                break;
            case EC_GAME_MATCH_SHUTDOWN:
                TellOfNewSchedule();
                break;
            case EC_REPORT_ABUSE_BLOCKED_GAMEMODE:
                Tell.Box("REPORT:WORD_CREDIT_LACKING");
                // Fetches the current credit, on which the lobby's own checks before a match
                // depend.
                Server.SendCSSCGetCreditPoint();
                break;
            case not (EC_GAME_MATCH_CANCELLED or EC_GAME_MATCH_ALREADY_STARTED):
                Tell.Line(code);
                break;
        }
    }
}
