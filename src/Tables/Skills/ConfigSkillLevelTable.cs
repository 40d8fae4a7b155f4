namespace Kiv.Tables.Skills;

public sealed class ConfigSkillLevelTable()
    : KeyedTable<ConfigSkillLevelTable, int, ConfigSkillLevelTable.ConfigSkillLevelData>("ConfigSkillLevel", "vk_config_skill_level.json", row => row.SkillId)
{
    public sealed class ConfigSkillLevelData
    {
        [RowOf<SkillTable>] public int SkillId { get; init; }
        public int MaxLevel { get; init; }
        /// <summary>Entry n is the step from level n.</summary>
        public int[] LevelupCount { get; init; } = [];
        public int LevelupPriceType { get; init; }
        /// <summary>Entry n is the step from level n.</summary>
        public int[] LevelupPriceValue { get; init; } = [];
        public int GrindingReward { get; init; }
        public int GrindingPriceType { get; init; }
        public int GrindingPriceValue { get; init; }
    }
}
