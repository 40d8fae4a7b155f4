using System.Numerics;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;
using Kiv.Simulation.World;

namespace Kiv.Server;

// Decides which client controls which player, and passes on the players' moves.
internal sealed partial class HostedMatch
{
    private const long TimeToRejoinInMs = 60_000;

    /// <summary>
    /// Seconds after the start in which a client must ask for control of its player. After that the client counts as away.
    /// </summary>
    private const float TimeToAskForControl = 2;

    /// <summary>
    /// Seconds of play in which a player who has never had control is excused. A client that never loads is removed before that.
    /// </summary>
    private const float TimeToArrive = 70;

    private static readonly AIPattern StandIn = new(Type: 1, Time: 0, Level: 4);

    private readonly List<Steering> _steerings;
    private long _nextMoves;

    /// <summary>The milliseconds that the player has left to come back.</summary>
    public long TimeLeftFor(Viewer viewer) => TimeToRejoinInMs - (_now - viewer.AwaySince ?? 0);

    public Viewer? FindLost(long now)
    {
        foreach (var viewer in Viewers)
        {
            if (now - viewer.AwaySince >= TimeToRejoinInMs && !Judged.IsOver)
                return viewer;
        }
        return null;
    }

    /// <summary>
    /// Whether the player's own client has had control for at least half of the player's time in the match. Otherwise the match doesn't pay.
    /// </summary>
    public bool HasPlayed(Viewer viewer) => viewer.AbsentInMs <= viewer.ControlledInMs;

    /// <summary>Whether the player has never got into the match, and it is too early to blame them for it.</summary>
    public bool IsExcused(Viewer viewer) => !viewer.HasDriven && Core.PlayTime < TimeToArrive;

    /// <summary>Gives a player who has logged in again another minute to load, but only once in an absence.</summary>
    public void Welcome(Viewer viewer)
    {
        if (!viewer.HasReturned && viewer.AwaySince != null)
            viewer.AwaySince = _now;
        viewer.HasReturned = true;
    }

    public void AskForControl(Viewer viewer)
    {
        viewer.IsDriving = viewer.HasDriven = viewer.Seat != null;
        (viewer.AwaySince, viewer.HasReturned) = (null, false);
        AssignControl(asker: viewer);
    }

    /// <summary>
    /// Returns the player that a request is about if the viewer controls them. Without a UID, this is the viewer's own player. A move that
    /// comes with the request is made first.
    /// </summary>
    public Player? Act(Viewer viewer, uint? uid, CSMatchMove? move = null) => Act(viewer, uid, move?.client_ts ?? 0, move?.move);

    public Player? Act(Viewer viewer, uint? uid, uint stamp, CharacterMove? move)
    {
        if (SteeringOf(uid ?? (uint?)viewer.Seat?.Slot) is not { } steering || steering.Driver != viewer)
            return null;
        var player = steering.Player;
        if (move != null && Core.HasStarted && !steering.Move(Judged.Judge, stamp, move, MatchTime))
        {
            viewer.Send(new SCMatchMove
            {
                id = player.UID, ts = MatchTime, move = NetworkUtil.CreateCharacterMove(player), reason = MoveReason.MR_STUCK,
                mseq = player.MoveSequence.GetValueOrDefault(),
            });
        }
        return player;
    }

    private Steering? SteeringOf(uint? uid)
    {
        foreach (var steering in _steerings)
        {
            if (steering.Seat.Slot == uid)
                return steering;
        }
        return null;
    }

    /// <param name="elapsed">The milliseconds since the last call.</param>
    private void WatchPresence(long elapsed)
    {
        var isChanged = false;
        foreach (var viewer in Viewers)
        {
            var steering = SteeringOf((uint?)viewer.Seat?.Slot);
            isChanged |= steering?.Driver != null && !(viewer.IsDriving && viewer.IsConnected);
            viewer.IsDriving &= viewer.IsConnected;
            if (steering != null && Core.PlayTime > 0 && !Judged.HasFinished(steering.Player))
                _ = viewer.IsDriving ? viewer.ControlledInMs += elapsed : viewer.AbsentInMs += elapsed;
            var isAway = viewer.Seat == null ? !viewer.IsConnected : !viewer.IsDriving && (!viewer.IsConnected || Core.PlayTime > TimeToAskForControl);
            isChanged |= isAway && viewer.AwaySince == null;
            viewer.AwaySince = isAway ? viewer.AwaySince ?? _now : null;
        }
        if (isChanged)
            AssignControl();
    }

    /// <summary>
    /// Sends changes in control to everybody, and the asker also the players that the asker controls or whose connection is lost. The server
    /// plays the computer players itself, since a client could make its opponents lose.
    /// </summary>
    private void AssignControl(Viewer? asker = null)
    {
        var news = new SCMatchChangeUserController();
        var isChanged = false;
        foreach (var steering in _steerings)
        {
            var owner = Viewers.Find(viewer => viewer.Seat == steering.Seat);
            var driver = owner is { IsDriving: true } ? owner : null;
            var brain = owner == null ? steering.Seat.Player.AI : driver == null && (owner.AwaySince != null || steering.Player.IsAI) ? StandIn : null;
            var isPlayedHere = driver == null && brain != null;
            if (driver != steering.Driver || isPlayedHere != steering.Player.IsAI)
            {
                Judged.HandOver(steering.Player, isPlayedHere ? brain : null);
                steering.HandTo(driver);
                isChanged = true;
            }
            else if (asker == null || (driver != asker && !(isPlayedHere && owner != null)))
            {
                continue;
            }
            // Clients announce a person whom a computer player replaces. A person who is still on the way isn't lost.
            news.updates.Add(Describe(steering, owner is { HasDriven: false } ? null : brain));
        }
        if (isChanged)
            Broadcast(news);
        else
            asker?.Send(news);
    }

    private static ControlUserPair Describe(Steering steering, AIPattern? brain)
    {
        var pair = new ControlUserPair
        {
            user_id = (uint?)steering.Driver?.Seat!.Slot ?? NetworkUtil.NoSlot,
            target_user_id = steering.Player.UID,
            move = NetworkUtil.CreateCharacterMove(steering.Player),
            mseq = steering.Player.MoveSequence.GetValueOrDefault(),
        };
        // The message has no field for a computer player's level. Instead the times are sent as a row number, and each level has its own
        // row.
        if (brain is { } ai)
            (pair.ai_type, pair.ai_time) = (ai.Type, ai.Time > 0 ? ai.Time : ai.Level);
        return pair;
    }

    private void SendMoves()
    {
        if (!Core.HasStarted || _now < _nextMoves)
            return;
        var interval = (long)_server.Options.MoveInterval.TotalMilliseconds;
        _nextMoves = Math.Max(_nextMoves + interval, _now + interval / 2);
        var now = Core.UnbufferedCurrentTimestamp;
        var words = _steerings.ConvertAll(steering => Pack(steering.Player, now, steering.Guess(Core, now)));
        foreach (var viewer in Viewers)
        {
            if (!viewer.HasSnapshot)
                continue;
            var moves = new SCUDPMatchMove { server_ts = now, udp_sent_count = ++viewer.MovesSent };
            foreach (var (i, steering) in _steerings.Index())
            {
                moves.packed_moves.Add(steering.Driver == viewer ? Pack(steering.Player, steering.Stamp, steering.Player.Position) : words[i]);
                moves.mseq.Add(steering.Player.MoveSequence.GetValueOrDefault());
            }
            viewer.Send(moves, TransportProtocol.kUdp);
            // A lost client gets no moves over TCP, because they would all arrive late, when it is back.
            if (viewer is { IsConnected: true, Client.Session.ExchangesDatagrams: false })
                viewer.Send(moves, TransportProtocol.kTcp);
            foreach (var steering in viewer.SeesPredictions ? _steerings : [])
            {
                var place = steering.Guess(Core, now) - new Vector2(0.5f);
                viewer.Send(new SCMovePrediction { x = place.X, y = place.Y }, TransportProtocol.kUdp);
            }
        }

        static ulong Pack(Player player, uint time, Vector2 position) =>
            NetworkUtil.Pack(time, player.UID, position, player.FacingAngle.Value, player.Toward == EDirectionType.kNone);
    }
}
