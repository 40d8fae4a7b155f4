namespace Kiv.Tables.Economy.Growth;

/// <summary>What players collect trophies for.</summary>
public sealed class AchievementTable()
    : KeyedTable<AchievementTable, int, AchievementTable.AchievementData>("Achievement", "vk_achievement.json", row => row.ID)
{
    public sealed class AchievementData
    {
        public int ID { get; init; }
        [TextKey] public string Name { get; init; } = "";
        /// <summary>A format text whose argument is the count needed for the next trophy.</summary>
        [TextKey] public string Description { get; init; } = "";
        /// <summary>Bronze, silver and gold.</summary>
        public int Count1 { get; init; }
        public int Count2 { get; init; }
        public int Count3 { get; init; }
        [ResourcePath] public string IconPath { get; init; } = "";
        public int Order { get; init; }
    }
}
