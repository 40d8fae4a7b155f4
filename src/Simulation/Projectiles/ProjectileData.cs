namespace Kiv.Simulation.Projectiles;

/// <summary>A flying projectile of a skill.</summary>
public sealed class ProjectileData
{
    public uint UID { get; init; }

    public EDirectionType ToDir { get; init; }

    /// <summary>The cell it was launched from.</summary>
    public StCellCoord StartCoord { get; init; }

    /// <summary>Where the caster stood at launch; a pulling projectile pulls its target here.</summary>
    public StCellCoord StartCasterCoord { get; init; }

    public Vector2 CurrentPos { get; set; }

    /// <summary>Its creation was announced.</summary>
    public bool Notified { get; set; }

    public required Player Owner { get; init; }

    public int Team { get; init; }

    public int InvokedSkillId { get; init; }

    public int ObjectID { get; init; }

    public uint SelfBitFlag { get; init; }

    /// <summary>The kinds that it passes through.</summary>
    public uint PenetrateBitFlag { get; init; }

    /// <summary>Hitting a player doesn't end its flight.</summary>
    public bool NoDestroyFromCharacter { get; init; }

    /// <summary>Cells a second.</summary>
    public float Speed { get; init; }

    /// <summary>Longest flight in seconds; 0 for no limit.</summary>
    public float HoldingTime { get; init; }

    /// <summary>Seconds flown.</summary>
    public float LiftTime { get; set; }

    public uint CreatedTimestamp { get; init; }

    public IReadOnlyList<BuffActivator> BuffActivatorList { get; init; } = [];

    public List<Player> CheckedPlayerList { get; } = [];

    public List<TileObjectBase> CheckedTileObjectList { get; } = [];
}
