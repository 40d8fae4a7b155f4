namespace Kiv.Simulation.World;

/// <summary>Thrown when no match can be played on a map file. The message says where the fault is.</summary>
public sealed class MapException(string message, Exception? inner = null) : Exception(message, inner)
{
    /// <summary>The cell with the fault, if it is in a single cell.</summary>
    public StCellCoord? Cell { get; init; }
}
