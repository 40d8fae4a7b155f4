using Kiv.Common;
using Kiv.Simulation.Board;
using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;

namespace Kiv.Client.View.Map;

/// <summary>
/// What the watching team may see in bushes. Neighbouring bushes are one: a team sees into all of it as soon as one of its
/// players stands in it. Without a team to watch for, everything is seen.
/// </summary>
public sealed class Sight(GameCore core)
{
    private const int NoBush = -1;

    private readonly int[] _bushes = new int[core.Width * core.Height];
    private readonly Stack<StCellCoord> _open = [];
    private readonly List<bool> _isSeen = [];
    private bool _isStale = true;

    private int? _team;

    /// <summary>Bushes came or went.</summary>
    public void MarkStale() => _isStale = true;

    /// <param name="watcher">Whose team's eyes are used; null sees all.</param>
    public void Update(Player? watcher)
    {
        if (_isStale)
            FindBushes();
        _isStale = false;
        _team = watcher?.Team;
        for (var i = 0; i < _isSeen.Count; i++)
            _isSeen[i] = _team == null;
        if (_team == null)
            return;
        foreach (var player in core.Players)
            if (player.Team == _team && player.State is not Player.PlayerDeadState && BushAt(player.TargetCoord) is >= 0 and var bush)
                _isSeen[bush] = true;
    }

    public bool IsBush(StCellCoord cell) => BushAt(cell) >= 0;

    /// <summary>Somebody of the watching team is in this bush.</summary>
    public bool HasFriendIn(StCellCoord cell) => _team != null && BushAt(cell) is >= 0 and var bush && _isSeen[bush];

    /// <summary>Whether things of others can be seen here: outside bushes always.</summary>
    public bool SeesInto(StCellCoord cell)
    {
        if (BushAt(cell) is not (>= 0 and var bush) || _isSeen[bush])
            return true;
        foreach (var tileObject in core.TileAt(cell)!.ObjectCaches)
            if (OwnerTeam(tileObject) is { } team ? team == _team : !IsBush(tileObject) && (tileObject.CanBreak || !tileObject.CanPass))
                return true;
        return false;
    }

    /// <summary>What a player put into a bush is hidden from others.</summary>
    public bool Sees(TileObjectBase tileObject) => OwnerTeam(tileObject) == null || SeesInto(tileObject.Coordinate);

    /// <summary>What can be walked through and hides walkers. Its other objects that let pass have a specialty of their own.</summary>
    public static bool IsBush(TileObjectBase tileObject) => tileObject is TileObject { CanPass: true, Specialty: EMapObjectSpecialty.kNone };

    private static int? OwnerTeam(TileObjectBase tileObject) => tileObject is Bubble bubble ? bubble.Team : null;

    private int BushAt(StCellCoord cell) => core.InBounds(cell) ? _bushes[cell.X + cell.Y * core.Width] : NoBush;

    private void FindBushes()
    {
        Array.Fill(_bushes, NoBush);
        _isSeen.Clear();
        foreach (var tile in core.AllTiles)
        {
            if (IsBush(tile.Coordinate) || !HasBush(tile))
                continue;
            _open.Push(tile.Coordinate);
            while (_open.TryPop(out var cell))
            {
                _bushes[cell.X + cell.Y * core.Width] = _isSeen.Count;
                foreach (var direction in DirectionExtension.FourDirections)
                    if (core.TileAt(cell + direction.ToCellCoord()) is { } next && !IsBush(next.Coordinate) && HasBush(next))
                        _open.Push(next.Coordinate);
            }
            _isSeen.Add(false);
        }
    }

    private static bool HasBush(Tile tile)
    {
        foreach (var tileObject in tile.ObjectCaches)
            if (IsBush(tileObject))
                return true;
        return false;
    }
}
