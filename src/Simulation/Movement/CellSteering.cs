namespace Kiv.Simulation.Movement;

/// <summary>
/// Chooses the direction in which a player has to walk to get from cell to cell. On ice and road the player
/// slides, and has to steer against it.
/// </summary>
public sealed class CellSteering
{
    /// <summary>The speed on ice and on a road, as a share of the walking speed. Faster players would slide past the corners.</summary>
    private const float IceShare = 0.5f, RoadShare = 0.9f;

    /// <summary>A speed that no slide reaches. Players who aim for it don't slow down before they reach firm ground.</summary>
    private const float FullShare = 1.2f;

    /// <summary>
    /// A sliding player keeps each direction for this many seconds, and doesn't correct small errors.
    /// Otherwise they would turn all the time.
    /// </summary>
    private const float HoldSeconds = 0.15f, Tolerance = 0.15f;

    private StFacingAngle? _held;
    private StCellCoord _heldFrom;
    private float _heldUntil;

    /// <summary>Returns the direction to take now, or null to let the player slide on.</summary>
    /// <param name="last">The cell from which the player comes: the next cell itself, or one beside it.</param>
    /// <param name="isEnd">Whether the next cell is the last one of the path.</param>
    public StFacingAngle? Steer(Player player, StCellCoord last, StCellCoord next, bool isEnd)
    {
        if (Player.IsUniformMove(player))
        {
            _heldUntil = 0;
            return StFacingAngle.FromVector2(next.Center - player.Position);
        }
        var now = player.CoreLogic!.CurrentTime;
        if (now < _heldUntil && last == _heldFrom)
            return _held;
        (_heldFrom, _heldUntil) = (last, now + HoldSeconds);
        // A player who has slid past the corner has to come back first.
        if (player.TargetCoord != last && player.TargetCoord != next)
            next = last;
        var change = GetSlide(player, last, next, isEnd) - player.Acceleration;
        change = new(Math.Abs(change.X) < Tolerance ? 0 : change.X, Math.Abs(change.Y) < Tolerance ? 0 : change.Y);
        // Here the direction must not snap to an axis. Otherwise a player who touches a corner would never get away from it.
        return _held = change == Vector2.Zero ? null : StFacingAngle.FromVector2(change, lockAngle: 0);
    }

    /// <summary>
    /// Returns the slide that takes the player to the next cell: forward and towards the middle of the way, but
    /// slowly enough to stop in time.
    /// </summary>
    private static Vector2 GetSlide(Player player, StCellCoord last, StCellCoord next, bool isEnd)
    {
        var way = next.Center - player.Position;
        var slide = new Vector2(GetShare(way.X), GetShare(way.Y));
        var surface = player.CoreLogic!.TileAt(next)?.Surface;
        var isFirm = surface is not (EMapSurfaceType.kIce or EMapSurfaceType.kRoad);
        if (next == last || isEnd && !isFirm)
            return slide;
        var ahead = isFirm ? FullShare : surface == EMapSurfaceType.kRoad ? RoadShare : IceShare;
        return next.Y == last.Y ? slide with { X = MathF.CopySign(ahead, way.X) } : slide with { Y = MathF.CopySign(ahead, way.Y) };

        float GetShare(float distance) => MathF.CopySign(MathF.Sqrt(MathF.Abs(distance) / player.Speed), distance);
    }
}
