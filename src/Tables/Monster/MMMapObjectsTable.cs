/*
 * Says for each map object, by ID, whether it can be passed and what it adds to the speed, with
 * separate percentages for X and Y.
 */
namespace Kiv.Tables.Monster;

/// <summary>The objects on the maps.</summary>
public sealed class MMMapObjectsTable()
    : KeyedTable<MMMapObjectsTable, int, MMMapObjectsTable.MMMapObjectsData>("MMMapObjects", "vk_mmmap_objects.json", row => row.ID)
{
    public sealed class MMMapObjectsData
    {
        public int ID { get; init; }
        public bool CanPass { get; init; }
        public int AddSpeedPctX { get; init; }
        public int AddSpeedPctY { get; init; }
        public string Desc { get; init; } = "";
    }
}
