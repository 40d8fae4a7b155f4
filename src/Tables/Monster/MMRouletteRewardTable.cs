namespace Kiv.Tables.Monster;

/// <summary>The rewards of the wheel.</summary>
public sealed class MMRouletteRewardTable()
    : KeyedTable<MMRouletteRewardTable, int, MMRouletteRewardTable.MMRouletteRewardData>("MMRouletteReward", "vk_mmroulette_reward.json", row => row.ID)
{
    public MMRouletteRewardData? GetRow(int chapter, bool isFirstStage) =>
        Rows.FirstOrDefault(row => row.Chapter == chapter && row.RouletteType == (isFirstStage ? 1 : 2));

    public sealed class MMRouletteRewardData
    {
        public int ID { get; init; }
        [RowOf<MMChaptersTable>] public int Chapter { get; init; }
        /// <summary>1 for the first stage of a run, 2 for later ones.</summary>
        [OneOf(1, 2)] public int RouletteType { get; init; }
        public int RewardMin1 { get; init; }
        /// <summary>The amount that the player gets. The other rewards have such a column, too.</summary>
        public int RewardMax1 { get; init; }
        public int RewardMin2 { get; init; }
        public int RewardMax2 { get; init; }
        public int RewardMin3 { get; init; }
        public int RewardMax3 { get; init; }
        public int RewardMin4 { get; init; }
        public int RewardMax4 { get; init; }
        public int RewardMin5 { get; init; }
        public int RewardMax5 { get; init; }
        public int RewardMin6 { get; init; }
        public int RewardMax6 { get; init; }
    }
}
