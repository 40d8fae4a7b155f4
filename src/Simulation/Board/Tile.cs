namespace Kiv.Simulation.Board;

/// <summary>One cell of the board with the objects on it, the oldest first.</summary>
public sealed partial class Tile : UIDHolder
{
    private readonly List<TileObjectBase> _objects = [];

    public Tile(UIDProvider provider, StCellCoord coordinate, uint uid)
        : base(provider, UIDBase.Tile, uid)
    {
        Coordinate = coordinate;
    }

    public enum TileBurstTestType
    {
        kNone = 0,
        kPopulatedByPipe = 1,
        kBlocked = 2,
        kBroken = 3,
        kPierced = 4,
        kBurst = 5,
        kIgnored = 6,
    }

    public StCellCoord Coordinate { get; }

    /// <summary>The sides through which a player on the ground may enter.</summary>
    public ECellGridSet OpenGround { get; set; }

    /// <summary>The sides through which a flying player may enter.</summary>
    public ECellGridSet OpenAir { get; set; }

    /// <summary>The group of the cell's warp; -1 for a cell without a warp. The warps of a group lead to each other.</summary>
    public int WarpGroup { get; set; } = -1;

    public CaptureTheFlag.BaseInfo? FlagBase { get; set; }

    public ScoringMode.NavigationInfo? NavigationInfo { get; set; }

    public ETriggerSet Trigger { get; set; }

    public string TriggerData { get; set; } = "";

    public string Visual { get; set; } = "";

    public EMapStartingType Starting { get; set; }

    /// <summary>The team that starts here; -1 for any team.</summary>
    public int StartingGroup { get; set; } = -1;

    public EMapSurfaceType Surface { get; set; }

    public bool IsStarting => Starting != EMapStartingType.kNot;

    public IReadOnlyList<TileObjectBase> Objects => _objects;

    /// <summary>The tile's own list, not a copy, for loops that must not allocate. Only the tile may change the list.</summary>
    public List<TileObjectBase> ObjectCaches => _objects;

    public int ObjectCount => _objects.Count;

    public bool HasObject => _objects.Count > 0;

    public bool HasTrigger(ETriggerSet set) => (Trigger & set) == set;

    public void Add(TileObjectBase tileObject)
    {
        _objects.Add(tileObject);
        tileObject.Coordinate = Coordinate;
    }

    public bool Remove(TileObjectBase tileObject) => _objects.Remove(tileObject);

    /// <summary>Returns the object of this type that has been here longest.</summary>
    public T? Find<T>()
        where T : class
    {
        foreach (var tileObject in _objects)
        {
            if (tileObject is T found)
                return found;
        }
        return null;
    }

    public override string ToString() => $"[{nameof(Tile)}(U:{UID})] Coord {Coordinate}";

    /// <summary>Whether water can enter a tile, and the object that it meets there.</summary>
    public readonly record struct StTileBurstTest(TileBurstTestType Result, TileObjectBase? ObjectInstance)
    {
        public override string ToString() =>
            $"[TileBurstTest] result: {Result}, uid: {ObjectInstance?.UID.ToString() ?? "(null)"}";
    }
}
