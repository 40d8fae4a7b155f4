namespace Kiv.Tables.Match;

public sealed class MapThemesTable()
    : KeyedTable<MapThemesTable, int, MapThemesTable.MapThemesData>("MapThemes", "vk_map_themes.json", row => row.ID)
{
    public sealed class MapThemesData
    {
        public int ID { get; init; }
        public int Theme { get; init; }
        /// <summary>The theme's symbol, compared without surrounding spaces and ignoring letter case.</summary>
        public string Symbol { get; init; } = "";
        /// <summary>MapObjectsTable id of the theme's first camouflage object, used when the map's own is not available.</summary>
        [RowOf<MapObjectsTable>] public int CamouflagableTileObject1 { get; init; }
        /// <summary>The second.</summary>
        [RowOf<MapObjectsTable>] public int CamouflagableTileObject2 { get; init; }
        /// <summary>The third.</summary>
        [RowOf<MapObjectsTable>] public int CamouflagableTileObject3 { get; init; }
    }
}
