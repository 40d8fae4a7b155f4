namespace Kiv.Simulation.Board;

/// <summary>Anything that stands on a tile.</summary>
public abstract class TileObjectBase : UIDHolder
{
    public const uint NoHPConnection = uint.MaxValue;

    private StCellCoord _coordinate;

    protected TileObjectBase(UIDProvider provider, uint remoteUID, uint uidBase)
        : base(provider, uidBase, remoteUID)
    {
    }

    public int HP { get; set; }

    public StCellCoord Coordinate
    {
        get => _coordinate;
        set
        {
            LastCoordinate = _coordinate;
            _coordinate = value;
        }
    }

    /// <summary>The cell before the last move.</summary>
    public StCellCoord LastCoordinate { get; set; }

    /// <summary>The object can be pushed to another cell.</summary>
    public bool CanMove { get; set; }

    /// <summary>Other objects may be placed on its cell.</summary>
    public bool CanStack { get; set; }

    /// <summary>Walkers, water and projectiles go through it.</summary>
    public bool CanPass { get; set; }

    public bool CanPassAir { get; set; }

    /// <summary>Solid and unbreakable, but water goes on behind it.</summary>
    public bool CanPassWater { get; set; }

    public EMapObjectSpecialty Specialty { get; set; }

    public bool CanPlaceBubble { get; set; } = true;

    public bool CanPassKickedBubble { get; set; } = true;

    /// <summary>A pushed object may come to rest on its cell.</summary>
    public bool CanPassOtherObjet { get; set; } = true;

    /// <summary>The kind bits that a projectile's penetrate mask is matched with.</summary>
    public uint SelfBitFlag { get; set; }

    public uint PenetrateBitFlag { get; set; }

    public string Tag { get; set; } = "";

    /// <summary>UID of the holder of the hit points that a group of objects shares.</summary>
    public uint HPConnectedUID { get; set; } = NoHPConnection;

    public virtual bool CanBreak => HP > 0;

    public bool IsBroken => HP < 1;

    public virtual bool CanBlockSkillScope => false;

    public virtual string? GetCreateSoundClipName() => null;

    public virtual string? GetDestorySoundClipName() => null;

    public virtual void OnBurst(int damage) => HP = Math.Max(0, HP - damage);

    /// <summary>Called when the object is removed from the match for good, whatever the cause.</summary>
    protected internal virtual void OnLeftMatch()
    {
    }

    public override string ToString() => $"[{GetType().Name}(U:{UID})] Coord {Coordinate}";
}

/// <summary>A tile object with a clock of its own, updated by the world every tick.</summary>
public interface IUpdatableTileObject
{
    ETileUpdateResultType UpdateTileObject(GameCore core, float timeDelta);
}
