using Kiv.Tables.Paths;

namespace Kiv.Tables.Match;

public sealed class MapsTable()
    : KeyedTable<MapsTable, int, MapsTable.MapsData>("Maps", "vk_maps.json", row => row.ID)
{
    public sealed class MapsData
    {
        public int ID { get; init; }
        public int Theme { get; init; }
        [TextKey] public string Name { get; init; } = "";
        /// <summary>The name of the map file, which begins with its theme.</summary>
        public string JsonPath { get; init; } = "";
        [RowOf<ResourcePathSoundClipsTable>] public string BGM { get; init; } = "";
        [ResourcePath] public string ThumbnailPath { get; init; } = "";
        public string UIThemeKey { get; init; } = "";
        /// <summary>Modes that offer the map.</summary>
        [RowOf<GameModesTable>] public int[] EnableGameMode { get; init; } = [];
        /// <summary>What players can look like on this map.</summary>
        [RowOf<MapObjectsTable>] public int CamouflagableTileObject1 { get; init; }
        [RowOf<MapObjectsTable>] public int CamouflagableTileObject2 { get; init; }
        [RowOf<MapObjectsTable>] public int CamouflagableTileObject3 { get; init; }
        /// <summary>12 and 13 leave a carrier at full speed.</summary>
        public int AdditionalRule { get; init; }
        public int LeagueMap { get; init; }
        public string ScoreingRule { get; init; } = "";
    }
}
