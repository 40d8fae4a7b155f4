namespace Kiv.Tables.Match;

[Served(AtLogin = true)]
public sealed class MapObjectsTable()
    : KeyedTable<MapObjectsTable, int, MapObjectsTable.MapObjectsData>("MapObjects", "vk_map_objects.json", row => row.ID)
{
    [SnakeCase]
    public sealed class MapObjectsData
    {
        public int ID { get; init; }
        /// <summary>The name of the object in map files. Each theme can have it once.</summary>
        public string Key { get; init; } = "";
        public string Theme { get; init; } = "";
        public bool CanMove { get; init; }
        /// <summary>0 for objects that water can't break.</summary>
        public int Hp { get; init; }
        /// <summary>Whether bubbles and items can be on the same cell.</summary>
        public bool CanStack { get; init; }
        /// <summary>Whether players on the ground can pass.</summary>
        public bool CanPass { get; init; }
        /// <summary>Whether flying players can pass.</summary>
        public bool CanPassAir { get; init; }
        /// <summary>Words for other abilities of the object, such as "pipe_left"; empty for none.</summary>
        public string Specialty { get; init; } = "";
        [ResourcePath("Ingame/Map/{theme}/object/{0}")] public string Visual { get; init; } = "";
        public int[] OverrideOffsetX { get; init; } = [];
        public int[] OverrideOffsetY { get; init; } = [];
        public string[] OverrideObjects { get; init; } = [];
        public string[] OverrideGroundOpen { get; init; } = [];
        public string[] OverrideAirOpen { get; init; } = [];
        public string[] OverrideSurface { get; init; } = [];
    }
}
