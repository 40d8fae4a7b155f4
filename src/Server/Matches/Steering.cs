using System.Numerics;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;
using Kiv.Simulation.World;
using Kiv.Tables.Match;

namespace Kiv.Server;

/// <summary>Stores who controls a player, and checks the moves that the client reports. Times are milliseconds of the match.</summary>
internal sealed class Steering(MatchSeat seat, Player player)
{
    /// <summary>
    /// A move may be refused because of a buff or bubble that the client doesn't know of yet. If moves are refused for longer than this,
    /// the player is stuck.
    /// </summary>
    private const uint StuckAfterMs = 250;

    private const uint PlacingMarginMs = 30;

    /// <summary>The clock of an honest client is never further ahead than this.</summary>
    private const uint FarthestStampMs = 2000;

    /// <summary>How long after leaving a cell the player still counts as there, since later moves may overtake a request.</summary>
    private const uint LateRequestMs = 400;

    private const float LongestGuess = 0.15f;

    private readonly HashSet<uint> _shadowIds = [];
    private readonly Dictionary<StCellCoord, uint> _leftAt = [];
    private Vector2 _position = player.Position;
    private uint _oldestUsable;
    private uint _reportedAt;
    private uint? _refusedSince;

    /// <summary>The player's speed at the latest move. It is 0 in a trap, which slows the player down.</summary>
    private float _speed;

    public MatchSeat Seat => seat;
    public Player Player => player;

    /// <summary>The viewer whose client controls the player. Null if the server plays, or nobody yet.</summary>
    public Viewer? Driver { get; private set; }

    /// <summary>The client's timestamp of the player's latest move. 0 after the judge has moved the player.</summary>
    public uint Stamp { get; private set; }

    public void HandTo(Viewer? driver)
    {
        Driver = driver;
        Stamp = 0;
        _oldestUsable = 0;
        _refusedSince = null;
        _position = player.Position;
    }

    /// <summary>Whether this request for a bubble is new. Clients send each one three times.</summary>
    public bool IsFirstRequest(uint shadowId) => _shadowIds.Add(shadowId);

    public void ForgetRequests() => _shadowIds.Clear();

    /// <summary>Whether the player is on the cell, or was a moment ago.</summary>
    public bool HasStoodOn(StCellCoord cell, uint now) => cell == player.TargetCoord || _leftAt.TryGetValue(cell, out var left) && now - left <= LateRequestMs;

    /// <summary>Makes a reported move. Returns false if the player is stuck, so that their client must be sent the true position.</summary>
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

    /// <summary>
    /// Called when the client is sent a new position. Moves from before it arrives are ignored, since they would pull the player back.
    /// </summary>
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
    /// Moves a trapped player to where their client will show them when the news of the trap arrives, but not out of the cell. Without
    /// this, players would see themselves pulled back by up to half a cell.
    /// </summary>
    public void WalkOnInCell(GameCore core, uint now)
    {
        if (Driver == null || player.Toward == EDirectionType.kNone)
            return;
        var (cell, way) = (player.TargetCoord, player.Toward.ToVector2());
        var isOpen = core.CanMoveThroughTile(cell.Offset(player.Toward), player.InTheAir, player.IsIgnoreBubble, out _);
        var edge = isOpen ? 0.49f : 0.5f - player.AdvanceColliderSize / 2;
        // The latest move may have arrived after the time of this tick.
        var walked = _speed * Math.Max(0, (long)now - _reportedAt + Driver.RoundTripInMs).MsToSec();
        player.Position += way * Math.Clamp(edge - Vector2.Dot(player.Position - cell.Center, way), 0, walked);
    }

    /// <summary>
    /// The position where the player should be by now. Other clients take each position as the current one, so without this estimate
    /// walking players would seem to stutter.
    /// </summary>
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
