namespace Kiv.Tables.Economy.Rewards;

/// <summary>Rewards for the trophies that players have collected.</summary>
public sealed class RewardAchievementTable()
    : KeyedTable<RewardAchievementTable, int, RewardAchievementTable.RewardAchievementData>(
        "RewardAchievement", "vk_reward_achievement.json", row => row.AchievementLevel)
{
    public sealed class RewardAchievementData
    {
        public int AchievementLevel { get; init; }
        /// <summary>The number of trophies from the step before to this one.</summary>
        public int NeedTrophy { get; init; }
        /// <summary>The whole number of trophies that a player needs for this step.</summary>
        public int AccumTrophy { get; init; }
        [RowOf<ItemTable>] public int RewardItem1 { get; init; }
        public int RewardCount1 { get; init; }
        [RowOf<ItemTable>] public int RewardItem2 { get; init; }
        public int RewardCount2 { get; init; }
        [RowOf<ItemTable>] public int RewardItem3 { get; init; }
        public int RewardCount3 { get; init; }

        public List<ItemCount> GetRewards() =>
            ItemCount.ListOf((RewardItem1, RewardCount1), (RewardItem2, RewardCount2), (RewardItem3, RewardCount3));

        /// <summary>Returns how many of the player's trophies count for this step.</summary>
        public int GetTrophies(int total) => total + NeedTrophy - AccumTrophy;

        public bool IsClaimable(int total) => total >= AccumTrophy;
    }
}
