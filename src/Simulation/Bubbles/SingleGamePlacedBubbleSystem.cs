namespace Kiv.Simulation.Bubbles;

/// <summary>Places bubbles on the board. If something else is on the cell by then, the bubble bounces on.</summary>
public sealed class SingleGamePlacedBubbleSystem(GameCore core) : PlacedBubbleSystem(core)
{
    protected override void PerformPlaceBubble(Tile tile, Bubble bubble, uint timestamp, EDirectionType placedDirection)
    {
        var bounces = Core.CanPlaceBubbleAt(tile.Coordinate) != PlayerResultType.kSuccess && !tile.HasSpikeAny;
        Core.PerformPlaceBubble(tile, bubble, timestamp);
        if (!bounces)
            return;
        var direction = placedDirection != EDirectionType.kNone
            ? placedDirection
            : DirectionExtension.FourDirections[Core.Environment.Random.Next(4)];
        Core.Events.SendEvent(new ThrowBubbleEventData(bubble, direction, ThrowBubbleEventData.EStatus.kBouncing, timestamp));
    }
}
