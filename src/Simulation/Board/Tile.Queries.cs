namespace Kiv.Simulation.Board;

// PERF: movement, kicks, water and path search call these methods many times a tick, so they allocate nothing.
public sealed partial class Tile
{
    public bool CanPass
    {
        get
        {
            foreach (var tileObject in _objects)
            {
                if (!tileObject.CanPass)
                    return false;
            }
            return true;
        }
    }

    public bool CanPassAir
    {
        get
        {
            foreach (var tileObject in _objects)
            {
                if (!tileObject.CanPassAir)
                    return false;
            }
            return true;
        }
    }

    public bool CanStack
    {
        get
        {
            foreach (var tileObject in _objects)
            {
                if (!tileObject.CanStack)
                    return false;
            }
            return true;
        }
    }

    public bool CanBlockSkillScope
    {
        get
        {
            foreach (var tileObject in _objects)
            {
                if (tileObject.CanBlockSkillScope)
                    return true;
            }
            return false;
        }
    }

    public bool CanPlaceBubble
    {
        get
        {
            foreach (var tileObject in _objects)
            {
                if (!tileObject.CanPlaceBubble || (tileObject.Specialty & EMapObjectSpecialty.kFlagBase) != 0)
                    return false;
            }
            return true;
        }
    }

    public bool HasSpikeAny
    {
        get
        {
            if (Surface == EMapSurfaceType.kSpikeUp)
                return true;
            foreach (var tileObject in _objects)
            {
                if (tileObject.Specialty.IsSpikeIn())
                    return true;
            }
            return false;
        }
    }

    /// <summary>The sides at which spikes stick out of this cell.</summary>
    public ECellGridSet Spikes
    {
        get
        {
            var sides = ECellGridSet.kNone;
            foreach (var tileObject in _objects)
                sides |= tileObject.Specialty.SpikeCellGridSet();
            return sides;
        }
    }

    /// <summary>Whether players can pass this tile. Bubbles don't count.</summary>
    public bool CanMoveThrough(bool inTheAir)
    {
        foreach (var tileObject in _objects)
        {
            if (tileObject is not Bubble && !(inTheAir ? tileObject.CanPassAir : tileObject.CanPass))
                return false;
        }
        return true;
    }

    /// <summary>
    /// Whether players can pass this tile, and what stops them if not. The obstacle is a bubble only if nothing else is in the way, because
    /// some players can walk through bubbles.
    /// </summary>
    public bool CanMoveThrough(bool inTheAir, out TileObjectBase? obstacle)
    {
        obstacle = null;
        foreach (var tileObject in _objects)
        {
            if (tileObject is Bubble)
            {
                obstacle = tileObject;
            }
            else if (!(inTheAir ? tileObject.CanPassAir : tileObject.CanPass))
            {
                obstacle = tileObject;
                return false;
            }
        }
        return obstacle == null;
    }

    /// <summary>
    /// Whether a player may enter in this direction. The offset is the player's distance from the centre line of the cell. If it isn't 0,
    /// the player also reaches over one side of the cell, which must be open, too.
    /// </summary>
    public bool CanAdvanceInto(EDirectionType direction, int offset, bool inTheAir, out TileObjectBase? blocking)
    {
        blocking = null;
        var needed = EntrySide(direction);
        bool horizontal = direction.IsHorizontal();
        if (offset > 0)
            needed |= horizontal ? ECellGridSet.kUp : ECellGridSet.kRight;
        else if (offset < 0)
            needed |= horizontal ? ECellGridSet.kDown : ECellGridSet.kLeft;
        if (((inTheAir ? OpenAir : OpenGround) & needed) != needed)
            return false;

        foreach (var tileObject in _objects)
        {
            if (inTheAir ? tileObject.CanPassAir : tileObject.CanPass)
                continue;
            blocking = tileObject;
            if (inTheAir || tileObject is Bubble)
                return false;
        }
        return blocking == null;
    }

    /// <summary>Whether an object pushed or kicked in this direction may come to rest here.</summary>
    public bool CanPushInto(EDirectionType direction)
    {
        if (Surface is EMapSurfaceType.kIce or EMapSurfaceType.kRoad)
            return false;
        if ((OpenGround & EntrySide(direction)) == 0)
            return false;
        foreach (var tileObject in _objects)
        {
            if (!tileObject.CanPass || !tileObject.CanStack || !tileObject.CanPassOtherObjet)
                return false;
        }
        return true;
    }

    /// <summary>Returns what water meets here when it flows in this direction.</summary>
    public StTileBurstTest TestBurst(EDirectionType direction, TileObjectBase? ignore)
    {
        foreach (var tileObject in _objects)
        {
            if (ignore != null && tileObject.UID == ignore.UID)
                continue;
            if (tileObject is TileObject && tileObject.Specialty.HasMouth(direction.Opposite()))
                return new StTileBurstTest(TileBurstTestType.kPopulatedByPipe, tileObject);
            if (tileObject.CanBreak || tileObject.CanPass)
            {
                if (tileObject is Bubble)
                    return new StTileBurstTest(TileBurstTestType.kBurst, tileObject);
                if (!tileObject.CanPass)
                    return new StTileBurstTest(TileBurstTestType.kBroken, tileObject);
            }
            else if (!tileObject.CanPassWater)
            {
                return new StTileBurstTest(TileBurstTestType.kBlocked, tileObject);
            }
        }
        return default;
    }

    /// <summary>Returns the side of the cell by which a player comes in. Anything but left, right and up counts as down.</summary>
    internal static ECellGridSet EntrySide(EDirectionType direction) => direction switch
    {
        EDirectionType.kLeft => ECellGridSet.kRight,
        EDirectionType.kRight => ECellGridSet.kLeft,
        EDirectionType.kUp => ECellGridSet.kDown,
        _ => ECellGridSet.kUp,
    };
}
