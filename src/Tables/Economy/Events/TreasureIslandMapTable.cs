using Kiv.Protocol;

namespace Kiv.Tables.Economy.Events;

/// <summary>The lands of the treasure island. Each row names the next land on the path, which ends where it starts.</summary>
public sealed class TreasureIslandMapTable()
    : KeyedTable<TreasureIslandMapTable, int, TreasureIslandMapTable.TreasureIslandMapData>("TreasureIslandMap", "vk_treasure_island_map.json", row => row.ID)
{
    public sealed class TreasureIslandMapData
    {
        public int ID { get; init; }
        [ValueOf<TreasureLandType>] public int Type { get; init; }
        [RowOf<TreasureIslandMapTable>] public int Next { get; init; }
        /// <summary>If the path forks here, this is the second land to which it leads.</summary>
        [RowOf<TreasureIslandMapTable>] public int Alternative { get; init; }
        [RowOf<GameModesTable>] public int GameMode { get; init; }
        [RowOf<ItemTable>] public int RewardId { get; init; }
        public int RewardCount { get; init; }
        [RowOf<AITable>] public int[] AiIndex { get; init; } = [];
        [RowOf<MapsTable>] public int MapId { get; init; }
        [TextKey] public string MapTitle { get; init; } = "";
        [TextKey] public string MapInfo { get; init; } = "";
        [ResourcePath] public string ModeIconPath { get; init; } = "";
        [TextKey] public string ModeName { get; init; } = "";
        public string ModeColor { get; init; } = "";
    }
}
