namespace Kiv.Tables.Paths;

/// <summary>Icons of bubble count, power and speed by the buffs of a player.</summary>
public sealed class ResourcePathPlayerStatIconTable()
    : KeyedTable<ResourcePathPlayerStatIconTable, int,
        ResourcePathPlayerStatIconTable.ResourcePathPlayerStatIconData>("ResourcePathPlayerStatIcon", "vk_resource_path_player_stat_icon.json", row => row.ID)
{
    public sealed class ResourcePathPlayerStatIconData
    {
        /// <summary>An EBuffType value; 1 applies to every player.</summary>
        public int ID { get; init; }
        public string BubbleIconName { get; init; } = "";
        public string PowerIconName { get; init; } = "";
        public string SpeedIconName { get; init; } = "";
        /// <summary>The highest wins, for each icon by itself.</summary>
        public int Priority { get; init; }
        public bool ActiveAnimation { get; init; }
    }
}
