namespace Kiv.Tables.Match;

public sealed class MapObjectsTable()
    : KeyedTable<MapObjectsTable, int, MapObjectsTable.MapObjectsData>("MapObjects", "vk_map_objects.json", row => row.ID)
{
    [SnakeCase]
    public sealed class MapObjectsData
    {
        public int ID { get; init; }
        /// <summary>The object's key inside its theme; map files place objects by this key.</summary>
        public string Key { get; init; } = "";
        /// <summary>The theme name the object belongs to (compared exactly with a map file's theme).</summary>
        public string Theme { get; init; } = "";
        /// <summary>The object can be moved (pushed).</summary>
        public bool CanMove { get; init; }
        /// <summary>Hit points of the object, lowered by bursts until it is destroyed.</summary>
        public int Hp { get; init; }
        /// <summary>Other things can be stacked on the object.</summary>
        public bool CanStack { get; init; }
        /// <summary>The object does not block movement on the ground.</summary>
        public bool CanPass { get; init; }
        /// <summary>The object does not block movement through the air (the same tests).</summary>
        public bool CanPassAir { get; init; }
        /// <summary>The object's special behaviours (water flow and spike directions, ceiling, projectile passage, triggers and the like) as text.</summary>
        public string Specialty { get; init; } = "";
        /// <summary>The visual key of the object; with Theme it also names the object's template for camouflage.</summary>
        public string Visual { get; init; } = "";
        public int[] OverrideOffsetX { get; init; } = [];
        public int[] OverrideOffsetY { get; init; } = [];
        public string[] OverrideObjects { get; init; } = [];
        public string[] OverrideGroundOpen { get; init; } = [];
        public string[] OverrideAirOpen { get; init; } = [];
        public string[] OverrideSurface { get; init; } = [];
    }
}
