namespace Kiv.Simulation.Bubbles;

/// <summary>What water does on a cell.</summary>
public enum EBurst
{
    /// <summary>Fills the cell and goes on.</summary>
    kNormal = 0,

    /// <summary>Hits a breakable object.</summary>
    kHasBroken = 1,

    /// <summary>Does not enter.</summary>
    kBlocked = 2,

    /// <summary>Fills the last cell of a line that ran its full length.</summary>
    kEnd = 3,
}

/// <summary>Something that bursts: a bubble, or the explosion of a skill.</summary>
public interface IExplosive
{
    uint UID { get; }

    /// <summary>The player whose water it is.</summary>
    uint OwnerUID { get; }

    StCellCoord Coordinate { get; }

    uint ExplodeTimestamp { get; set; }

    /// <summary>
    /// Appends the water of this explosion to <paramref name="result"/>, and the explosives it reaches to
    /// <paramref name="affected"/>.
    /// </summary>
    void AppendBurst(IGameWorld world, uint explodeTimestamp, List<IExplosive>? affected, List<StBurst> result);

    /// <summary>Called when an exploded one leaves the board.</summary>
    void SetExploded(IGameWorld world);
}

/// <summary>The water of one explosion on one cell.</summary>
/// <param name="Coordinate">The cell that the water reaches.</param>
/// <param name="Explosive">What burst.</param>
/// <param name="Direction">Where the water flows; none at the centre.</param>
/// <param name="BurstType">What it does here.</param>
/// <param name="InvokeTimestamp">Match time of the explosion in milliseconds.</param>
/// <param name="Piercing">The water breaks what it meets and goes on.</param>
public readonly record struct StBurst(
    StCellCoord Coordinate,
    IExplosive Explosive,
    EDirectionType Direction,
    EBurst BurstType,
    uint InvokeTimestamp,
    bool Piercing)
{
    public static StBurst CreateCenter(StCellCoord cell, IExplosive explosive, uint timestamp, bool piercing) =>
        new(cell, explosive, EDirectionType.kNone, EBurst.kNormal, timestamp, piercing);
}

/// <summary>The announced water of one bubble.</summary>
public sealed record BurstPublication(Player InvokedPlayer, Bubble? Source, IReadOnlyList<StBurst> Entries);
