namespace Kiv.Tables.Economy.Growth;

/// <summary>The achievements for which players get trophies.</summary>
public sealed class AchievementTable()
    : KeyedTable<AchievementTable, int, AchievementTable.AchievementData>("Achievement", "vk_achievement.json", row => row.ID)
{
    public sealed class AchievementData
    {
        public int ID { get; init; }
        [TextKey] public string Name { get; init; } = "";
        /// <summary>A text with a placeholder for the count that is needed for the next trophy.</summary>
        [TextKey] public string Description { get; init; } = "";
        /// <summary>The counts that are needed for the trophies in bronze, silver and gold.</summary>
        public int Count1 { get; init; }
        public int Count2 { get; init; }
        public int Count3 { get; init; }
        [ResourcePath] public string IconPath { get; init; } = "";
        public int Order { get; init; }
    }
}
