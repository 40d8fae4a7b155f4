namespace Kiv.Tables.Match;

public sealed class MapThemesTable()
    : KeyedTable<MapThemesTable, int, MapThemesTable.MapThemesData>("MapThemes", "vk_map_themes.json", row => row.ID)
{
    public sealed class MapThemesData
    {
        public int ID { get; init; }
        public int Theme { get; init; }
        public string Symbol { get; init; } = "";
        /// <summary>What players can look like on maps that name nothing themselves.</summary>
        [RowOf<MapObjectsTable>] public int CamouflagableTileObject1 { get; init; }
        [RowOf<MapObjectsTable>] public int CamouflagableTileObject2 { get; init; }
        [RowOf<MapObjectsTable>] public int CamouflagableTileObject3 { get; init; }
    }
}
