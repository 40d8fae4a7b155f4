namespace Kiv.Simulation.Movement;

/// <summary>Where a player has to steer to get from one cell to the next.</summary>
public static class CellSteering
{
    /// <summary>Share of the walking speed that a slide reaches.</summary>
    public const float SlideShare = 0.5f;

    /// <summary>More than any slide reaches, so that nobody brakes on the way to firm ground.</summary>
    private const float FullShare = 1.2f;

    /// <summary>On ice and road the player steers against its slide: it keeps to the middle of its way and brakes for the end.</summary>
    /// <param name="last">The cell that it comes from, beside the next one or the same.</param>
    /// <param name="isEnd">The way ends there.</param>
    public static Vector2 Steer(Player player, StCellCoord last, StCellCoord next, bool isEnd)
    {
        var way = next.Center - player.Position;
        if (Player.IsUniformMove(player))
            return way;
        var slide = new Vector2(Brake(way.X), Brake(way.Y));
        var isFirm = player.CoreLogic?.TileAt(next)?.Surface is not (EMapSurfaceType.kIce or EMapSurfaceType.kRoad);
        var share = isFirm ? FullShare : SlideShare;
        if (next != last && (isFirm || !isEnd))
            slide = next.Y == last.Y ? slide with { X = MathF.CopySign(share, way.X) } : slide with { Y = MathF.CopySign(share, way.Y) };
        return slide - player.Acceleration;

        // The fastest slide that still stops there.
        float Brake(float distance) => MathF.CopySign(MathF.Sqrt(MathF.Abs(distance) / player.Speed), distance);
    }
}
