namespace Kiv.Simulation.Movement;

/// <summary>Steers a player from cell to cell, on ice and road against its slide.</summary>
public sealed class CellSteering
{
    /// <summary>Share of the walking speed that a slide reaches.</summary>
    public const float SlideShare = 0.5f;

    /// <summary>More than any slide reaches, so that nobody brakes on the way to firm ground.</summary>
    private const float FullShare = 1.2f;

    /// <summary>
    /// On a slide each direction is kept so long, and small faults are left alone. Otherwise the player would turn about all
    /// the time.
    /// </summary>
    private const float HoldSeconds = 0.15f, Tolerance = 0.15f;

    private StFacingAngle? _held;
    private StCellCoord _heldFrom;
    private float _heldUntil;

    /// <summary>The direction to take now; null to let the player slide on.</summary>
    /// <param name="last">The cell that it comes from, beside the next one or the same.</param>
    /// <param name="isEnd">The way ends on the next cell.</param>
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
        // A player who has slid past the corner first comes back to it.
        if (player.TargetCoord != last && player.TargetCoord != next)
            next = last;
        var change = GetSlide(player, last, next, isEnd) - player.Acceleration;
        change = new(Math.Abs(change.X) < Tolerance ? 0 : change.X, Math.Abs(change.Y) < Tolerance ? 0 : change.Y);
        // Locked to an axis, a player who touches a corner would never get clear of it.
        return _held = change == Vector2.Zero ? null : StFacingAngle.FromVector2(change, lockAngle: 0);
    }

    /// <summary>The slide that leads there: ahead, back to the middle of the way, and no faster than it can end.</summary>
    private static Vector2 GetSlide(Player player, StCellCoord last, StCellCoord next, bool isEnd)
    {
        var way = next.Center - player.Position;
        var slide = new Vector2(GetShare(way.X), GetShare(way.Y));
        var isFirm = player.CoreLogic!.TileAt(next)?.Surface is not (EMapSurfaceType.kIce or EMapSurfaceType.kRoad);
        if (next == last || isEnd && !isFirm)
            return slide;
        var ahead = isFirm ? FullShare : SlideShare;
        return next.Y == last.Y ? slide with { X = MathF.CopySign(ahead, way.X) } : slide with { Y = MathF.CopySign(ahead, way.Y) };

        float GetShare(float distance) => MathF.CopySign(MathF.Sqrt(MathF.Abs(distance) / player.Speed), distance);
    }
}
