namespace Kiv.Tables.Match;

public sealed class MapsTable()
    : KeyedTable<MapsTable, int, MapsTable.MapsData>("Maps", "vk_maps.json", row => row.ID)
{
    public sealed class MapsData
    {
        public int ID { get; init; }
        public int Theme { get; init; }
        [TextKey] public string Name { get; init; } = "";
        /// <summary>The map file's name, by which the map is found and sent.</summary>
        public string JsonPath { get; init; } = "";
        /// <summary>The sound clip played as the match's music.</summary>
        public string BGM { get; init; } = "";
        /// <summary>Picture of the map in rooms, custom-match settings and the replay list.</summary>
        public string ThumbnailPath { get; init; } = "";
        /// <summary>Key of the UI look used by the matching room and the result panels for this map.</summary>
        public string UIThemeKey { get; init; } = "";
        /// <summary>The game mode ids for which the map is offered in custom matches.</summary>
        [RowOf<GameModesTable>] public int[] EnableGameMode { get; init; } = [];
        /// <summary>MapObjectsTable id of the first object a camouflage skill can copy on this map.</summary>
        [RowOf<MapObjectsTable>] public int CamouflagableTileObject1 { get; init; }
        /// <summary>The second such object.</summary>
        [RowOf<MapObjectsTable>] public int CamouflagableTileObject2 { get; init; }
        /// <summary>The third such object.</summary>
        [RowOf<MapObjectsTable>] public int CamouflagableTileObject3 { get; init; }
        /// <summary>Code of an extra rule of the map, read by the match core: values 12 and 13 leave the flag carrier's speed free, every other value fixes it.</summary>
        public int AdditionalRule { get; init; }
        public int LeagueMap { get; init; }
        public string ScoreingRule { get; init; } = "";
    }
}
