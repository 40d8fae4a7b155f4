namespace Kiv.Simulation.World;

/// <summary>A map file that no match can be played on; the message names the place.</summary>
public sealed class MapException(string message, Exception? inner = null) : Exception(message, inner)
{
    /// <summary>The cell whose tile is wrong, when it is one cell's.</summary>
    public StCellCoord? Cell { get; init; }
}
