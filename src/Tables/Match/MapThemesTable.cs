namespace Kiv.Tables.Match;

public sealed class MapThemesTable()
    : KeyedTable<MapThemesTable, int, MapThemesTable.MapThemesData>("MapThemes", "vk_map_themes.json", row => row.ID)
{
    public sealed class MapThemesData
    {
        public int ID { get; init; }
        public int Theme { get; init; }
        public string Symbol { get; init; } = "";
        /// <summary>The objects as which players can disguise themselves, on maps without objects of their own for this.</summary>
        [RowOf<MapObjectsTable>] public int CamouflagableTileObject1 { get; init; }
        [RowOf<MapObjectsTable>] public int CamouflagableTileObject2 { get; init; }
        [RowOf<MapObjectsTable>] public int CamouflagableTileObject3 { get; init; }
    }
}
