namespace Kiv.Simulation.World;

/// <summary>The tiles, and lists of everything on them.</summary>
public abstract partial class GameCore
{
    private readonly OrderedDictionary<uint, TileObjectBase> _tileObjects = [];
    private readonly List<IUpdatableTileObject> _updatableTileObjects = [];
    private readonly List<Bubble> _bubbles = [];
    private readonly List<TileObject> _waterPipes = [];
    private Tile[] _tiles = [];
    private bool _areWaterPipesKnown;

    public int Width { get; private set; }

    public int Height { get; private set; }

    /// <summary>The theme decides how the board looks and which objects it can have.</summary>
    public string Theme { get; private set; } = "";

    public string Trigger { get; private set; } = "";

    /// <summary>The row of the map; below 1 if it has none.</summary>
    public int MapID { get; private set; }

    /// <summary>The cells on which players can start. Those that are used first come first.</summary>
    public List<StCellCoord> Startings { get; } = [];

    /// <summary>The cells of each warp group.</summary>
    public Dictionary<int, List<StCellCoord>> WarpGroups { get; } = [];

    public List<StCellCoord> BordersInfoList { get; } = [];

    /// <summary>The cells of each team, on maps that a border divides.</summary>
    public List<List<StCellCoord>> TeamAreaList { get; } = [];

    public List<CaptureTheFlag.BaseInfo> FlagBases { get; } = [];

    public List<ScoringMode.NavigationInfo> Navigations { get; } = [];

    public SeizeMode.Info? SeizeInfo { get; private set; }

    public DominionMode.Info? DominionInfo { get; private set; }

    /// <summary>Whether players with a flag always have the same speed.</summary>
    public bool FixFlagSpeed { get; private set; }

    /// <summary>The waves of bubbles from the map's spouts, the earliest first.</summary>
    public List<StSpoutWaveData> SpoutWaveData { get; } = [];

    public IReadOnlyList<StSpoutWaveData> GetSortedSpoutWaveDataList => SpoutWaveData;

    public IEnumerable<Tile> Tiles
    {
        get
        {
            for (int x = 0; x < Width; x++)
            {
                for (int y = 0; y < Height; y++)
                    yield return _tiles[x + y * Width];
            }
        }
    }

    /// <summary>All tiles, row by row from the lower left corner, for loops that must not allocate.</summary>
    public ReadOnlySpan<Tile> AllTiles => _tiles;

    public IEnumerable<Tile> StartingTiles => Startings.Select(cell => TileAt(cell)!);

    /// <summary>PERF: this list is kept because every preview of a burst needs it, while objects of the map rarely change.</summary>
    public IReadOnlyList<TileObject> WaterPipes
    {
        get
        {
            if (_areWaterPipesKnown)
                return _waterPipes;
            _waterPipes.Clear();
            foreach (var tile in Tiles)
            {
                foreach (var tileObject in tile.ObjectCaches)
                {
                    if (tileObject is TileObject pipe && pipe.Specialty.IsWaterPipe())
                        _waterPipes.Add(pipe);
                }
            }
            _areWaterPipesKnown = true;
            return _waterPipes;
        }
    }

    public UIDProvider GetUIDProvider() => this;

    public bool InBounds(StCellCoord cell) => (uint)cell.X < (uint)Width && (uint)cell.Y < (uint)Height;

    /// <summary>Returns the tile, or null outside the board.</summary>
    public Tile? TileAt(StCellCoord cell) => InBounds(cell) ? _tiles[cell.X + cell.Y * Width] : null;

    /// <summary>
    /// Returns the tiles round a cell, ring by ring from the inside. Callers often take the first free one, so the order
    /// within a ring matters as well.
    /// </summary>
    public IEnumerable<Tile> TilesAround(StCellCoord center, int range)
    {
        if (TileAt(center) is { } middle)
            yield return middle;
        for (int d = 1; d <= range; d++)
        {
            foreach (var offset in Ring(d))
            {
                if (TileAt(center + offset) is { } tile)
                    yield return tile;
            }
        }
    }

    public void CacheUIDToTileObject(TileObjectBase tileObject)
    {
        if (_tileObjects.TryGetValue(tileObject.UID, out var replaced))
        {
            if (replaced is IUpdatableTileObject old)
                _updatableTileObjects.Remove(old);
            if (replaced is Bubble oldBubble && replaced != tileObject)
                _bubbles.Remove(oldBubble);
        }
        _tileObjects[tileObject.UID] = tileObject;
        if (tileObject is Bubble bubble && !_bubbles.Contains(bubble))
            _bubbles.Add(bubble);
        if (tileObject is IUpdatableTileObject updatable)
            _updatableTileObjects.Add(updatable);
    }

    public void RemoveUIDToTileObject(TileObjectBase tileObject) => RemoveUIDToTileObject(tileObject.UID);

    public void RemoveUIDToTileObject(uint uid)
    {
        if (!_tileObjects.Remove(uid, out var tileObject))
            return;
        if (tileObject is IUpdatableTileObject updatable)
            _updatableTileObjects.Remove(updatable);
        if (tileObject is Bubble bubble)
            _bubbles.Remove(bubble);
        tileObject.OnLeftMatch();
    }

    public bool TryGetTileObject(uint uid, [NotNullWhen(true)] out TileObjectBase? tileObject) =>
        _tileObjects.TryGetValue(uid, out tileObject);

    public T? GetTileObject<T>(uint uid)
        where T : class => _tileObjects.GetValueOrDefault(uid) as T;

    /// <summary>Returns the first object of this type on the cell.</summary>
    public T? GetTileObject<T>(StCellCoord cell)
        where T : class => TileAt(cell)?.Find<T>();

    public IEnumerable<T> GetTileObjects<T>(StCellCoord cell)
        where T : class => TileAt(cell)?.Objects.OfType<T>() ?? [];

    /// <summary>Returns all objects of this type, the oldest first.</summary>
    public IEnumerable<T> GetTileObjects<T>()
        where T : class => _tileObjects.Values.OfType<T>();

    public List<Bubble> GetAllBubbles() => _bubbles;

    /// <summary>Puts an object on a tile.</summary>
    public void AddObjectIntoTile(Tile? tile, TileObjectBase tileObject)
    {
        CacheUIDToTileObject(tileObject);
        if (tile == null)
            return;
        tile.Add(tileObject);
        ForgetWaterPipes(tileObject);
        if (tile.HasTrigger(ETriggerSet.kObjectEnter))
            Events.SendEvent(new TileTriggerEventData(tile, ETriggerSet.kObjectEnter, null, tileObject));
    }

    /// <summary>Takes an object off its tile, and also out of the match if the caller wants so.</summary>
    public bool RemoveObjectFromTile(Tile? tile, TileObjectBase tileObject, bool isRemoveInMatch)
    {
        if (isRemoveInMatch)
            RemoveUIDToTileObject(tileObject);
        if (tile == null)
            return false;
        if (tile.HasTrigger(ETriggerSet.kObjectExit))
            Events.SendEvent(new TileTriggerEventData(tile, ETriggerSet.kObjectExit, null, tileObject));
        ForgetWaterPipes(tileObject);
        return tile.Remove(tileObject);
    }

    /// <summary>
    /// Whether a pushed object crushes the items on its way. This is false if a server decides about items, because a late push could crush
    /// an item that has only just landed.
    /// </summary>
    protected virtual bool PushesCrushItems => true;

    /// <summary>Moves an object to the next tile, and crushes an item there.</summary>
    public void PerformTileObjectPush(
        TileObjectBase tileObject, Tile from, Tile to, EDirectionType direction, uint invokeTimestamp)
    {
        if (PushesCrushItems && to.Find<ItemObject>() is { } item)
        {
            RemoveObjectFromTile(to, item, isRemoveInMatch: true);
            InvokeTileObjectChange(item, ETileObjectChange.kDestroyed, invokeTimestamp);
        }
        RemoveObjectFromTile(from, tileObject, isRemoveInMatch: true);
        AddObjectIntoTile(to, tileObject);
        InvokeTileObjectChange(tileObject, ETileObjectChange.kMoved, invokeTimestamp, direction, PushMoveDurationInMs);
    }

    /// <summary>
    /// Removes everything that could be in the way of a player who arrives on a cell. Exits, bushes and other things that always let players
    /// through stay. In an online match the server does this.
    /// </summary>
    public virtual void RemoveAllTileObjects(StCellCoord cell)
    {
    }

    /// <summary>Places an item that is in the map file. In an online match the server does this.</summary>
    public virtual void SetInitialItem(StCellCoord cell, int itemID)
    {
    }

    public void InvokeTileObjectChange(
        TileObjectBase tileObject,
        ETileObjectChange changeType,
        uint invokeTimestamp,
        EDirectionType direction = EDirectionType.kNone,
        int param = 0) =>
        Events.SendEvent(new TileObjectChangeEventData(tileObject, changeType, invokeTimestamp, direction, param));

    protected internal override bool IsUIDInUse(uint uid) => _tileObjects.ContainsKey(uid);

    private static IEnumerable<StCellCoord> Ring(int d)
    {
        for (int x = d; x >= -d; x--)
            yield return new StCellCoord(x, d);
        for (int y = d - 1; y >= -d; y--)
            yield return new StCellCoord(d, y);
        for (int x = d - 1; x >= -d; x--)
            yield return new StCellCoord(x, -d);
        for (int y = d - 1; y > -d; y--)
            yield return new StCellCoord(-d, y);
    }

    private void UpdateTileObjects(float timeDelta)
    {
        foreach (var updatable in _updatableTileObjects)
        {
            var result = updatable.UpdateTileObject(this, timeDelta);
            if (result != ETileUpdateResultType.kSuccess)
                Events.SendEvent(new TileObjectExpiredEventData(result, (TileObjectBase)updatable));
        }
    }

    private void ForgetWaterPipes(TileObjectBase changed)
    {
        if (changed.Specialty.IsWaterPipe())
            _areWaterPipesKnown = false;
    }

    private void ClearTileObjects()
    {
        _tileObjects.Clear();
        _updatableTileObjects.Clear();
        _bubbles.Clear();
    }

    /// <summary>Whether a bubble would burst at once on this cell, because of spikes in the floor or on a block next to it.</summary>
    public bool IsOnSpikes(StCellCoord coord)
    {
        if (TileAt(coord) is not { HasSpikeAny: false })
            return true;
        foreach (var direction in DirectionExtension.FourDirections)
        {
            if (TileAt(coord.Offset(direction)) is { } neighbour && (neighbour.Spikes & SideOf(direction.Opposite())) != 0)
                return true;
        }
        return false;
    }

    private static ECellGridSet SideOf(EDirectionType direction) => (ECellGridSet)(1 << ((int)direction - 1));
}
