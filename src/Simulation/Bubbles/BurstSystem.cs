namespace Kiv.Simulation.Bubbles;

using DestroyedObject = DestroyedObjectsEventData.DestroyedObject;

/// <summary>
/// The judge of a match without a server. It decides what the water of a tick breaks and pushes. The world
/// update then changes the hit points.
/// </summary>
public sealed class BurstSystem(GameCore core) : GameSystem(core)
{
    private readonly List<StBurst> _bursts = [];
    private readonly OrderedDictionary<StCellCoord, CellWater> _cells = [];
    private readonly OrderedDictionary<uint, DestroyedObject> _hits = [];
    private readonly OrderedDictionary<uint, EDirectionType> _pushes = [];

    public override ESystemOrder Order => ESystemOrder.kBurstSystem;

    public override void Initailize() => Listen<InvokeBurstEventData>(burst => _bursts.AddRange(burst.BurstList));

    public override void PostUpdate(float timeDelta)
    {
        if (_bursts.Count == 0)
            return;
        foreach (var burst in _bursts)
            Gather(burst);
        _bursts.Clear();
        foreach (var (cell, water) in _cells)
        {
            if (Core.TileAt(cell) is { HasObject: true } tile)
                Damage(tile, water);
        }
        _cells.Clear();
        PushObjects();
        _pushes.Clear();
        if (_hits.Count > 0)
            Core.Events.SendEvent(new DestroyedObjectsEventData(_hits.Values.ToArray(), Core.CurrentTimestamp));
        _hits.Clear();
    }

    private void Gather(StBurst burst)
    {
        if (burst.BurstType != EBurst.kBlocked)
        {
            if (!_cells.TryGetValue(burst.Coordinate, out var water))
                _cells.Add(burst.Coordinate, water = new CellWater());
            water.Piercing |= burst.Piercing;
            water.Owners.Add(burst.Explosive.OwnerUID);
        }
        // Water also pushes the object that has stopped it.
        if (burst.Direction == EDirectionType.kNone || Core.TileAt(burst.Coordinate) is not { } tile)
            return;
        foreach (var tileObject in tile.ObjectCaches)
        {
            if (tileObject.Specialty.HasSpecialty(EMapObjectSpecialty.kWaterMovable))
                _pushes.TryAdd(tileObject.UID, burst.Direction);
        }
    }

    private void Damage(Tile tile, CellWater water)
    {
        foreach (var tileObject in tile.ObjectCaches)
        {
            if (!tileObject.CanBreak)
                continue;
            int damage = water.Piercing ? tileObject.HP : 1;
            if (tileObject.HPConnectedUID == TileObjectBase.NoHPConnection)
                Hit(tileObject, damage, water);
            else if (tileObject.HPConnectedUID != tileObject.UID)
                DamageGroup(tileObject, damage, water);
        }
    }

    /// <summary>
    /// Takes hit points from a group of objects. One object holds them for the whole group. Any others on its cell don't count separately.
    /// </summary>
    private void DamageGroup(TileObjectBase member, int damage, CellWater water)
    {
        if (Core.GetTileObject<TileObjectBase>(member.HPConnectedUID) is not { } holder)
        {
            // A player has landed on the holder and crushed it. What is left breaks piece by piece.
            Hit(member, damage, water);
            return;
        }
        if (!_hits.TryGetValue(holder.UID, out var hit))
            hit = Hit(holder, damage, water);
        else if (member.Coordinate != holder.Coordinate)
            _hits[holder.UID] = hit = hit with { Hp = (uint)Math.Max(0, (int)hit.Hp - damage) };
        if (hit.Hp > 0)
            return;
        foreach (var other in Core.GetTileObjects<TileObjectBase>())
        {
            if (other.HPConnectedUID == holder.UID)
                _hits.TryAdd(other.UID, new DestroyedObject(other.UID, 0, water.Owners, Core.CurrentTimestamp));
        }
    }

    private DestroyedObject Hit(TileObjectBase tileObject, int damage, CellWater water)
    {
        uint left = (uint)Math.Max(0, tileObject.HP - damage);
        var hit = new DestroyedObject(tileObject.UID, left, water.Owners, Core.CurrentTimestamp);
        _hits.TryAdd(tileObject.UID, hit);
        return hit;
    }

    private void PushObjects()
    {
        foreach (var (uid, direction) in _pushes)
        {
            if (_hits.TryGetValue(uid, out var hit) && hit.Hp == 0)
                continue;
            if (Core.GetTileObject<TileObjectBase>(uid) is not { } tileObject)
                continue;
            var cell = tileObject.Coordinate.Offset(direction);
            if (Core.TileAt(tileObject.Coordinate) is not { } from || Core.TileAt(cell) is not { } to)
                continue;
            // If an object can't be pushed, the remaining pushes of this tick don't happen either.
            if (!to.CanPushInto(direction) || Core.IsOtherPlayerAt(null, cell, tileObject.CanPassAir))
                return;
            Core.PerformTileObjectPush(tileObject, from, to, direction, Core.CurrentTimestamp);
        }
    }

    private sealed class CellWater
    {
        public bool Piercing { get; set; }

        public List<uint> Owners { get; } = [];
    }
}
