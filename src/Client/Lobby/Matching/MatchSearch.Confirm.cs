using Kiv.Client.Widgets;
using Kiv.Tables.Config;
using static Kiv.Protocol.MatchConfirmType;

namespace Kiv.Client.Lobby;

// The second half of the search: a match was found, and all its players must accept it. Only the server ends the time for this.
public sealed partial class MatchSearch
{
    private const int RandomMatchEffectMs = 2000;

    private double _matchingConfirmExpiresInUptime;
    private double? _matchingLazyConfirmReservationInUptime;
    private double _randomEffectEndsInUptime;

    /// <summary>Raised when a match was found.</summary>
    public event Action? Found;

    public static float PostponeTimeInSec => ConfigGlobalTable.GetInt("Lobby:MatchingConfirmPostponeTime") / 1000f;

    /// <summary>The players of the found match, with this player first.</summary>
    public IReadOnlyList<MatchConfirmProfileScrollItemData> MembersToJoin { get; private set; } = [];

    public bool SentJoinConfirmed { get; private set; }
    public bool ReceivedJoinConfirmed { get; private set; }

    /// <summary>The mode that a random match has drawn. Set when all players have accepted.</summary>
    public GameMode? RandomSelectedMode { get; private set; }

    public bool IsLazyConfirming => _matchingLazyConfirmReservationInUptime != null && !ReceivedJoinConfirmed;
    public bool IsPendingRandomEffect => Uptime.ElapsedSeconds < _randomEffectEndsInUptime;
    public double MatchingConfirmTimeLeftInSec => Math.Max(0, _matchingConfirmExpiresInUptime - Uptime.ElapsedSeconds);
    public double MatchingLazyConfirmTimeLeftInSec => Math.Max(0, (_matchingLazyConfirmReservationInUptime ?? 0) - Uptime.ElapsedSeconds);

    /// <summary>The share of the time for accepting that is left.</summary>
    public float MatchingConfirmTimeLeftInRatio =>
        (float)Math.Min(1, MatchingConfirmTimeLeftInSec * 1000 / Math.Max(1, ConfigGlobalTable.GetInt("Lobby:MatchingConfirmTimeoutTime")));

    public void AcceptMatching() => Accept(new CSMatchConfirm());

    /// <summary>Makes the server accept the match for the player a few seconds later.</summary>
    public void AcceptLazyMatching() => Accept(new CSMatchConfirm { deferred = true });

    private void Accept(CSMatchConfirm answer)
    {
        Server.SendCSMatchConfirm(answer);
        SentJoinConfirmed = true;
        Changed?.Invoke();
    }

    private void ResetConfirmation()
    {
        (SentJoinConfirmed, ReceivedJoinConfirmed, MembersToJoin) = (false, false, []);
        _matchingLazyConfirmReservationInUptime = null;
        _randomEffectEndsInUptime = 0;
        RandomSelectedMode = null;
    }

    private void OnMatchConfirmReceived(SCMatchConfirm message)
    {
        if (!_isInFront())
            return;
        switch (message.type)
        {
            case MCT_INITIAL:
                OnFound(message);
                break;
            case MCT_UPDATE:
                OnProgress(message);
                break;
            case MCT_DONE:
                OnDone(message);
                break;
            case MCT_FAILED:
                Tell.Line(_party.HasFriend && ReceivedJoinConfirmed ? "EC_MATCH_CANCELLED_TIMEOUT_FRIEND" : "EC_MATCH_CANCELLED_TIMEOUT_YOU", 3, false);
                ResetMatching();
                break;
            case MCT_RETRY:
                Tell.Line("EC_MATCH_CANCELLED_TIMEOUT_SOMEONE", 3, isModal: false);
                SearchAgain();
                break;
            default:
                ResetMatching();
                break;
        }

        Changed?.Invoke();
    }

    /// <summary>
    /// Searches for the same mode again. The state changes at once, or the Play button would appear for a moment before the reply.
    /// </summary>
    private void SearchAgain()
    {
        var mode = GameMode;
        ResetMatching();
        if (_storedJoin == null || !_party.Decides)
            return;
        SetMatchState(EMatchingStateType.kSearchRoom, mode);
        _storedJoin();
    }

    /// <summary>The room was closed before the player arrived there. End the search, because nothing else would.</summary>
    private void OnRoomLost()
    {
        if (!_isInFront() || !IsUnderWay)
            return;
        var reason = GameMode == GameMode.GM_STANDARD_CUSTOM ? "EC_GAME_MATCH_CANNOT_STAY" : "EC_MATCH_CANCEL_UNSTABLE_PLAYER";
        ResetMatching();
        Tell.Line(reason, 3, isModal: false);
    }

    private void OnFound(SCMatchConfirm message)
    {
        var isLadderMatch = GameMode == GameMode.GM_STANDARD_LADDER;
        MembersToJoin = [.. message.info.Select(info => new MatchConfirmProfileScrollItemData(info, isLadderMatch)).OrderBy(member => !member.IsMe)];
        KeepConfirming(message);
        Found?.Invoke();
    }

    private void OnProgress(SCMatchConfirm message)
    {
        var mine = message.info.Find(info => DataManager.User.IsMe(info.open_id));
        ReceivedJoinConfirmed = mine?.confirmed == true;
        // The server may confirm the player's own answer in an update about another player, before the reply arrives.
        SentJoinConfirmed |= ReceivedJoinConfirmed;
        if (mine?.ShouldSerializedeferred_left() == true)
            _matchingLazyConfirmReservationInUptime = Uptime.ElapsedSeconds + mine.deferred_left / 1000.0;
        foreach (var member in MembersToJoin)
            member.IsConfirmed = message.info.Find(info => info.open_id == member.LoginID)?.confirmed ?? member.IsConfirmed;
        KeepConfirming(message);
    }

    private void KeepConfirming(SCMatchConfirm message)
    {
        if (message.ShouldSerializetime_left())
            _matchingConfirmExpiresInUptime = Uptime.ElapsedSeconds + message.time_left / 1000.0;
        SetMatchState(EMatchingStateType.kJoinConfirm, message.ShouldSerializegame_mode() ? message.game_mode : GameMode);
    }

    private void OnDone(SCMatchConfirm message)
    {
        foreach (var member in MembersToJoin)
            member.IsConfirmed = true;
        ReceivedJoinConfirmed = true;
        if (DataManager.Match.CustomData.LastRequestGameModeGroup != GameMode.GM_21_RANDOM_MODE)
            return;
        _randomEffectEndsInUptime = Uptime.ElapsedSeconds + ConfigGlobalTable.GetInt("Lobby:RandomSelectedModeDuration", RandomMatchEffectMs) / 1000.0;
        RandomSelectedMode = message.game_mode;
    }
}
