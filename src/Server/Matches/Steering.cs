using System.Numerics;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;
using Kiv.Simulation.World;
using Kiv.Tables.Match;

namespace Kiv.Server;

/// <summary>Who moves one player, and what is known of its reported moves. Times are match milliseconds.</summary>
internal sealed class Steering(MatchSeat seat, Player player)
{
    /// <summary>A move may be refused because of a buff or bubble that the client is about to learn of. Refusals that last longer mean it is stuck.</summary>
    private const uint StuckAfterMs = 250;

    private const uint PlacingMarginMs = 30;

    /// <summary>No honest client's clock is further ahead.</summary>
    private const uint FarthestStampMs = 2000;

    /// <summary>A request may be overtaken by later moves.</summary>
    private const uint LateRequestMs = 400;

    private const float LongestGuess = 0.15f;

    private readonly HashSet<uint> _shadowIds = [];
    private readonly Dictionary<StCellCoord, uint> _leftAt = [];
    private Vector2 _position = player.Position;
    private uint _oldestUsable;
    private uint _reportedAt;
    private uint? _refusedSince;

    /// <summary>At the latest move, and 0 in a trap, which slows the player down.</summary>
    private float _speed;

    public MatchSeat Seat => seat;
    public Player Player => player;

    /// <summary>Null while the server plays it, or nobody yet.</summary>
    public Viewer? Driver { get; private set; }

    /// <summary>The client's timestamp of the player's latest move; 0 when the judge has placed the player.</summary>
    public uint Stamp { get; private set; }

    public void HandTo(Viewer? driver)
    {
        Driver = driver;
        Stamp = 0;
        _oldestUsable = 0;
        _refusedSince = null;
        _position = player.Position;
    }

    /// <summary>A client sends each request for a bubble three times.</summary>
    public bool IsFirstRequest(uint shadowId) => _shadowIds.Add(shadowId);

    public void ForgetRequests() => _shadowIds.Clear();

    /// <summary>It is there now, or was a moment ago.</summary>
    public bool HasStoodOn(StCellCoord cell, uint now) => cell == player.TargetCoord || _leftAt.TryGetValue(cell, out var left) && now - left <= LateRequestMs;

    /// <summary>False when the player is stuck, and its driver must be told where.</summary>
    public bool Move(RequestJudge judge, uint stamp, CharacterMove move, uint now)
    {
        if (stamp < _oldestUsable || stamp > now + FarthestStampMs)
            return true;
        _oldestUsable = stamp;
        _leftAt[player.TargetCoord] = now;
        if (judge.Move(player.UID, move.GetPosition(), move.GetAngle(), move.dir == Direction.NONE))
        {
            Stamp = stamp;
            _position = player.Position;
            _reportedAt = now;
            _refusedSince = null;
            _speed = player.State is Player.PlayerNeutralState ? player.Speed : 0;
            return true;
        }
        _refusedSince = player is { State.CanProcessMove: true, HasDisableMove: false } ? _refusedSince ?? now : null;
        if (!(now - _refusedSince >= StuckAfterMs))
            return true;
        Place(now);
        return false;
    }

    /// <summary>The client is sent a position. Moves that it made before receiving it would only drag the player back.</summary>
    public void Place(uint now)
    {
        Stamp = 0;
        _position = player.Position;
        _refusedSince = null;
        _oldestUsable = now + (Driver?.RoundTripInMs ?? 0) + PlacingMarginMs;
    }

    public void NoticePlacing(uint now)
    {
        if (Driver != null && player.Position != _position)
            Place(now);
    }

    /// <summary>
    /// Moves the player to where the own client will have it when the news of the trap arrives, or to the edge of the cell: it is the same water, and
    /// being pulled back over half a cell feels wrong.
    /// </summary>
    public void WalkOnInCell(GameCore core, uint now)
    {
        if (Driver == null || player.Toward == EDirectionType.kNone)
            return;
        var (cell, way) = (player.TargetCoord, player.Toward.ToVector2());
        var isOpen = core.CanMoveThroughTile(cell.Offset(player.Toward), player.InTheAir, player.IsIgnoreBubble, out _);
        var edge = isOpen ? 0.49f : 0.5f - player.AdvanceColliderSize / 2;
        // A move may have come after the time of the tick.
        var walked = _speed * Math.Max(0, (long)now - _reportedAt + Driver.RoundTripInMs).MsToSec();
        player.Position += way * Math.Clamp(edge - Vector2.Dot(player.Position - cell.Center, way), 0, walked);
    }

    /// <summary>The extrapolated position. Other clients treat each update as current, and would see a walker stutter between two reports.</summary>
    public Vector2 Guess(GameCore core, uint now)
    {
        if (Driver == null || !player.CanBeMoved || player.State is not { CanProcessMove: true })
            return player.Position;
        var way = player.FacingAngle.ToVector2();
        var ahead = player.Position + way * player.Speed * Math.Min(((long)now - _reportedAt).MsToSec(), LongestGuess);
        var front = new StCellCoord(ahead + way * player.AdvanceColliderSize / 2);
        return front == player.TargetCoord || core.CanMoveThroughTile(front, player.InTheAir, player.IsIgnoreBubble, out _) ? ahead : player.Position;
    }
}
