namespace Kiv.Tables.Monster;

/// <summary>The floors of the maps. Each theme has a block of a thousand ids.</summary>
public sealed class MMMapTilesTable()
    : KeyedTable<MMMapTilesTable, int, MMMapTilesTable.MMMapTilesData>("MMMapTiles", "vk_mmmap_tiles.json", row => row.ID)
{
    /// <summary>Returns the floors of a theme, either the dark or the bright ones.</summary>
    public IEnumerable<MMMapTilesData> GetFloors(string theme, bool isBright)
    {
        var thousand = theme.ToLowerInvariant() switch { "forest" => 2, "village" => 3, "cookie" => 4, _ => 1 };
        return Rows.Where(row => row.ID / 1000 == thousand && row.FloorType == (isBright ? 2 : 1));
    }

    public sealed class MMMapTilesData
    {
        public int ID { get; init; }
        public bool CanPass { get; init; }
        /// <summary>1 for a dark floor, 2 for a bright one.</summary>
        [OneOf(0, 1, 2)] public int FloorType { get; init; }
        public string Desc { get; init; } = "";
    }
}
