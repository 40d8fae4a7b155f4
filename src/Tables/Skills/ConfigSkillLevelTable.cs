namespace Kiv.Tables.Skills;

[Served(AtLogin = true)]
public sealed class ConfigSkillLevelTable()
    : KeyedTable<ConfigSkillLevelTable, int, ConfigSkillLevelTable.ConfigSkillLevelData>("ConfigSkillLevel", "vk_config_skill_level.json", row => row.SkillId)
{
    public sealed class ConfigSkillLevelData
    {
        [RowOf<SkillTable>] public int SkillId { get; init; }
        public int MaxLevel { get; init; }
        /// <summary>How many pieces each level costs. Entry n is for rising from level n.</summary>
        public int[] LevelupCount { get; init; } = [];
        [ValueOf<EMoneyType>] public int LevelupPriceType { get; init; }
        /// <summary>What each level costs. Entry n is for rising from level n.</summary>
        [AsLongAs(nameof(LevelupCount))] public int[] LevelupPriceValue { get; init; } = [];
        public int GrindingReward { get; init; }
        [ValueOf<EMoneyType>] public int GrindingPriceType { get; init; }
        public int GrindingPriceValue { get; init; }
    }
}
