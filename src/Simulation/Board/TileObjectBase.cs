namespace Kiv.Simulation.Board;

/// <summary>Anything that stands on a tile: objects of the map, bubbles and items.</summary>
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

    /// <summary>Whether the object can be pushed to another cell.</summary>
    public bool CanMove { get; set; }

    /// <summary>Whether other objects may be placed on the same cell.</summary>
    public bool CanStack { get; set; }

    /// <summary>Whether players on the ground, water and projectiles can go through the object.</summary>
    public bool CanPass { get; set; }

    public bool CanPassAir { get; set; }

    /// <summary>Whether water flows on behind the object, although the object is solid and can't be broken.</summary>
    public bool CanPassWater { get; set; }

    public EMapObjectSpecialty Specialty { get; set; }

    public bool CanPlaceBubble { get; set; } = true;

    public bool CanPassKickedBubble { get; set; } = true;

    /// <summary>Whether a pushed object may come to rest on the same cell.</summary>
    public bool CanPassOtherObjet { get; set; } = true;

    /// <summary>The bits for the object's kind. A projectile with one of these bits in its penetrate mask flies through.</summary>
    public uint SelfBitFlag { get; set; }

    public uint PenetrateBitFlag { get; set; }

    public string Tag { get; set; } = "";

    /// <summary>Some objects share their hit points as a group. This is the UID of the object that holds them.</summary>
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

/// <summary>A tile object that the match updates every tick, such as a bubble with its fuse.</summary>
public interface IUpdatableTileObject
{
    ETileUpdateResultType UpdateTileObject(GameCore core, float timeDelta);
}
