using Kiv.Tables.Paths;

namespace Kiv.Tables.Match;

[Served(AtLogin = true)]
public sealed class MapsTable()
    : KeyedTable<MapsTable, int, MapsTable.MapsData>("Maps", "vk_maps.json", row => row.ID)
{
    public sealed class MapsData
    {
        public int ID { get; init; }
        [RowOf<MapThemesTable>] public int Theme { get; init; }
        [TextKey] public string Name { get; init; } = "";
        /// <summary>The name of the map file. It begins with the theme.</summary>
        public string JsonPath { get; init; } = "";
        [RowOf<ResourcePathSoundClipsTable>] public string BGM { get; init; } = "";
        [ResourcePath] public string ThumbnailPath { get; init; } = "";
        public string UIThemeKey { get; init; } = "";
        /// <summary>The modes in which players can play on the map.</summary>
        [RowOf<GameModesTable>] public int[] EnableGameMode { get; init; } = [];
        /// <summary>The objects as which players can disguise themselves on this map.</summary>
        [RowOf<MapObjectsTable>] public int CamouflagableTileObject1 { get; init; }
        [RowOf<MapObjectsTable>] public int CamouflagableTileObject2 { get; init; }
        [RowOf<MapObjectsTable>] public int CamouflagableTileObject3 { get; init; }
        /// <summary>With 12 and 13, players with a flag keep their full speed.</summary>
        public int AdditionalRule { get; init; }
        public int LeagueMap { get; init; }
        public string ScoreingRule { get; init; } = "";
    }
}
