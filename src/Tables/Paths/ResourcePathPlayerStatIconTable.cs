namespace Kiv.Tables.Paths;

/// <summary>The icons for a player's number of bubbles, power and speed. They depend on the player's buffs.</summary>
public sealed class ResourcePathPlayerStatIconTable()
    : KeyedTable<ResourcePathPlayerStatIconTable, int,
        ResourcePathPlayerStatIconTable.ResourcePathPlayerStatIconData>("ResourcePathPlayerStatIcon", "vk_resource_path_player_stat_icon.json", row => row.ID)
{
    public sealed class ResourcePathPlayerStatIconData
    {
        /// <summary>The type of a buff, as a value of EBuffType. The row with 1 is for every player.</summary>
        public int ID { get; init; }
        [ResourcePath("UI/JOVScenes/InGame/image/slice/{0}")] public string BubbleIconName { get; init; } = "";
        [ResourcePath("UI/JOVScenes/InGame/image/slice/{0}")] public string PowerIconName { get; init; } = "";
        [ResourcePath("UI/JOVScenes/InGame/image/slice/{0}")] public string SpeedIconName { get; init; } = "";
        /// <summary>If several rows apply, the one with the highest number counts. This is decided for each icon separately.</summary>
        public int Priority { get; init; }
        public bool ActiveAnimation { get; init; }
    }
}
