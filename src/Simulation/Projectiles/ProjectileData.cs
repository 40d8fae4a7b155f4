namespace Kiv.Simulation.Projectiles;

/// <summary>A flying projectile of a skill.</summary>
public sealed class ProjectileData
{
    public uint UID { get; init; }

    public EDirectionType ToDir { get; init; }

    /// <summary>The cell where the projectile was launched.</summary>
    public StCellCoord StartCoord { get; init; }

    /// <summary>
    /// Where the caster stood at the launch. A projectile that pulls its target brings it here. If the caster flew above a wall, this is the
    /// first cell after the wall.
    /// </summary>
    public StCellCoord StartCasterCoord { get; init; }

    public Vector2 CurrentPos { get; set; }

    /// <summary>Whether the projectile has been announced on the event bus.</summary>
    public bool Notified { get; set; }

    public required Player Owner { get; init; }

    public int Team { get; init; }

    public int InvokedSkillId { get; init; }

    public int ObjectID { get; init; }

    public uint SelfBitFlag { get; init; }

    /// <summary>The kinds of objects through which the projectile flies, as bits.</summary>
    public uint PenetrateBitFlag { get; init; }

    /// <summary>Whether the projectile flies on after it has hit a player.</summary>
    public bool NoDestroyFromCharacter { get; init; }

    /// <summary>In cells a second.</summary>
    public float Speed { get; init; }

    /// <summary>The longest flight time in seconds; 0 for no limit.</summary>
    public float HoldingTime { get; init; }

    /// <summary>How many seconds the projectile has been flying.</summary>
    public float LiftTime { get; set; }

    public uint CreatedTimestamp { get; init; }

    public IReadOnlyList<BuffActivator> BuffActivatorList { get; init; } = [];

    public List<Player> CheckedPlayerList { get; } = [];

    public List<TileObjectBase> CheckedTileObjectList { get; } = [];
}
