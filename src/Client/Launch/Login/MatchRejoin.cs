using R3;

namespace Kiv.Client.Launch;

internal sealed record RejoinedMatch(string MatchID, bool HasStarted, GameMode Mode, SCMatchRoomRejoined? Rejoined = null);

/// <summary>Asks the server to put the player back into the match or room that still has a seat for them.</summary>
internal sealed class MatchRejoin : IDisposable
{
    private readonly CompositeDisposable _waits = [];
    private readonly Action<RejoinedMatch> _onRejoined;
    private readonly Action _onRefused;
    private RejoinedMatch? _match;
    private bool _isAccepted;

    /// <summary>When a callback runs, the client is already connected to the right server for the next stage.</summary>
    public MatchRejoin(Action<RejoinedMatch> onRejoined, Action onRefused)
    {
        (_onRejoined, _onRefused) = (onRejoined, onRefused);
        // The room message may arrive before the reply, so subscribe first.
        _waits.Add(Server.SubscribeServerMessage<SCMatchRoomJoined>(MessageType.sc_match_room_joined,
            room => OnRoom(new RejoinedMatch(room.match_id, room.start_soon, room.game_mode))));
        _waits.Add(Server.SubscribeServerMessage<SCMatchRoomRejoined>(MessageType.sc_match_room_rejoined,
            room => OnRoom(new RejoinedMatch(room.room_info.match_id, true, room.room_info.game_mode, room))));
        _waits.Add(Server.SubscribeServerMessage<SCMatchJoinFailure>(MessageType.sc_match_join_failure, _ => Refuse()));
        _waits.Add(Server.SubscribeServerMessage<SCMatchRoomLeft>(MessageType.sc_match_room_left, _ => Refuse()));
        _waits.Add(Server.SendCSSCMatchRejoin(new CSMatchRejoin(), OnReply));
    }

    private static KivGameServerManager Server => KivGameServerManager.Instance;

    public void Dispose() => _waits.Dispose();

    private void OnReply(SCMatchRejoin reply)
    {
        _isAccepted = reply.result == ErrorCode.EC_OK;
        if (!_isAccepted)
            Refuse();
        else if (_match != null)
            OnRoom(_match);
    }

    private void OnRoom(RejoinedMatch match)
    {
        _match ??= match;
        if (_isAccepted)
            End(Server.WaitForBecamePVPFlavorServer(), () => _onRejoined(_match));
    }

    private void Refuse() => End(Server.WaitForBecameGameFlavorServer(), _onRefused);

    private void End(Observable<Unit> arrival, Action then)
    {
        _waits.Clear();
        _waits.Add(arrival.Subscribe(_ => then()));
    }
}
