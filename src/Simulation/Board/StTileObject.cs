namespace Kiv.Simulation.Board;

/// <summary>The properties of one of a theme's map objects. Map files refer to it by key.</summary>
public sealed record StTileObject(
    bool CanMove,
    bool CanPass,
    bool CanPassAir,
    bool CanStack,
    int HP,
    EMapObjectSpecialty Specialty,
    string Visual)
{
    /// <summary>Whether the object is mere decoration, which no rule needs to look at.</summary>
    public bool IsInert => !CanMove && CanStack && CanPass && CanPassAir && HP == 0;

    /// <summary>
    /// Reads the objects of a theme, by key. Reading stops at the first invalid row, and the error text says what is wrong with that row.
    /// </summary>
    public static Dictionary<string, StTileObject> CreatePalette(string theme, out string? fault)
    {
        fault = null;
        Dictionary<string, StTileObject> palette = [];
        foreach (var row in MapObjectsTable.Get()?.Rows ?? [])
        {
            if (row.Theme != theme)
                continue;
            fault = Check(row, out var specialty);
            if (fault == null && palette.ContainsKey(row.Key))
                fault = "its key is taken";
            if (fault != null)
            {
                fault = $"row {row.ID} \"{row.Key}\" of the map objects: {fault}";
                return palette;
            }
            bool canStack = row.CanStack && !row.CanMove;
            palette.Add(row.Key, new StTileObject(
                row.CanMove, row.CanPass, row.CanPassAir, canStack, row.Hp, specialty, row.Visual));
        }
        return palette;
    }

    public TileObject Create(UIDProvider provider, uint remoteUID, string tag) =>
        new(provider, remoteUID)
        {
            CanMove = CanMove,
            CanPass = CanPass,
            CanPassAir = CanPassAir,
            CanStack = CanStack,
            CanPlaceBubble = CanStack,
            HP = HP,
            Specialty = Specialty,
            Visual = Visual,
            Tag = tag,
        };

    private static string? Check(MapObjectsTable.MapObjectsData row, out EMapObjectSpecialty specialty)
    {
        bool isOpen = row.CanPass || row.CanStack;
        if (!MapWords.TryParseSpecialty(row.Specialty, out specialty))
            return $"\"{row.Specialty}\" holds an unknown specialty";
        if (row.CanPass && !row.CanPassAir)
            return "what lets walkers pass must let flyers pass";
        if (row.CanMove && isOpen)
            return "what can be pushed can't be passable or stackable";
        if ((row.CanMove || isOpen) && (specialty.IsWaterPipe() || specialty.IsBubbleSpitter()))
            return "pipes and spitters must be fixed and solid";
        return specialty.IsSpike() && isOpen ? "spikes can't be passable or stackable" : null;
    }
}
