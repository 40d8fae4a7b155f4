namespace Kiv.Simulation.Bubbles;

/// <summary>What water does on a cell.</summary>
public enum EBurst
{
    /// <summary>The water fills the cell and flows on.</summary>
    kNormal = 0,

    /// <summary>The water hits an object that can be broken.</summary>
    kHasBroken = 1,

    /// <summary>The water can't enter the cell.</summary>
    kBlocked = 2,

    /// <summary>The water fills the cell and ends here, because it has reached its full range.</summary>
    kEnd = 3,
}

/// <summary>Something that bursts: a bubble, or the explosion of a skill.</summary>
public interface IExplosive
{
    uint UID { get; }

    /// <summary>The player who caused the explosion.</summary>
    uint OwnerUID { get; }

    StCellCoord Coordinate { get; }

    uint ExplodeTimestamp { get; set; }

    /// <summary>
    /// Appends the water of this explosion to <paramref name="result"/>, and the explosives it reaches to
    /// <paramref name="affected"/>.
    /// </summary>
    void AppendBurst(IGameWorld world, uint explodeTimestamp, List<IExplosive>? affected, List<StBurst> result);

    /// <summary>Called when the explosive has burst and leaves the board.</summary>
    void SetExploded(IGameWorld world);
}

/// <summary>The water of one explosion on one cell.</summary>
/// <param name="Coordinate">The cell that the water reaches.</param>
/// <param name="Explosive">The bubble or skill that burst.</param>
/// <param name="Direction">Where the water flows; none at the centre.</param>
/// <param name="BurstType">What the water does here.</param>
/// <param name="InvokeTimestamp">When the explosion happens, as match time in milliseconds.</param>
/// <param name="Piercing">Whether the water breaks what it meets and flows on.</param>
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

/// <summary>The cells that the water of a bubble or a skill will reach, announced before it bursts.</summary>
public sealed record BurstPublication(Player InvokedPlayer, Bubble? Source, IReadOnlyList<StBurst> Entries);
