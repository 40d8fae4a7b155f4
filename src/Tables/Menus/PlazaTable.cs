/*
 * Lists the plazas by ID, from vk_plaza.json. PlazaMap.Load looks up a row here and reads the map
 * that JsonPath names under plaza/map/; if the ID has no row, it returns null.
 */
using Kiv.Tables.Paths;

namespace Kiv.Tables.Menus;

public sealed class PlazaTable()
    : KeyedTable<PlazaTable, int, PlazaTable.PlazaData>("Plaza", "vk_plaza.json", row => row.ID)
{
    public sealed class PlazaData
    {
        public int ID { get; init; }
        [TextKey] public string Name { get; init; } = "";
        /// <summary>The name of the map file.</summary>
        public string JsonPath { get; init; } = "";
        public int RandomTarget { get; init; }
        [RowOf<ResourcePathSoundClipsTable>] public string BGM { get; init; } = "";
        [ResourcePath] public string ThumbnailPath { get; init; } = "";
        public int Public { get; init; }
        public int Compatible { get; init; }
    }
}
