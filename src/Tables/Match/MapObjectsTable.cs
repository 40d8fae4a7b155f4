namespace Kiv.Tables.Match;

public sealed class MapObjectsTable()
    : KeyedTable<MapObjectsTable, int, MapObjectsTable.MapObjectsData>("MapObjects", "vk_map_objects.json", row => row.ID)
{
    [SnakeCase]
    public sealed class MapObjectsData
    {
        public int ID { get; init; }
        /// <summary>How map files call the object, once in each theme.</summary>
        public string Key { get; init; } = "";
        public string Theme { get; init; } = "";
        public bool CanMove { get; init; }
        /// <summary>0 for what water cannot break.</summary>
        public int Hp { get; init; }
        /// <summary>Whether bubbles and items can lie on the same cell.</summary>
        public bool CanStack { get; init; }
        /// <summary>Whether players walk, or fly, through it.</summary>
        public bool CanPass { get; init; }
        /// <summary>Whether players walk, or fly, through it.</summary>
        public bool CanPassAir { get; init; }
        /// <summary>Words for what else it does, such as "pipe_left"; empty for none.</summary>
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
