namespace Kiv.Tables.Skills;

public sealed class ConfigSkillLevelTable()
    : KeyedTable<ConfigSkillLevelTable, int, ConfigSkillLevelTable.ConfigSkillLevelData>("ConfigSkillLevel", "vk_config_skill_level.json", row => row.SkillId)
{
    public sealed class ConfigSkillLevelData
    {
        [RowOf<SkillTable>] public int SkillId { get; init; }
        /// <summary>Top level; a skill at or above it is shown as "MAX".</summary>
        public int MaxLevel { get; init; }
        /// <summary>Pieces needed to go from level n to n + 1, at index n.</summary>
        public int[] LevelupCount { get; init; } = [];
        /// <summary>EMoneyType of the level-up price: only kVirir (1) and kCash (2) can be paid.</summary>
        public int LevelupPriceType { get; init; }
        /// <summary>Price of the level-up from level n, at index n.</summary>
        public int[] LevelupPriceValue { get; init; } = [];
        /// <summary>Powder given per ground surplus piece.</summary>
        public int GrindingReward { get; init; }
        /// <summary>EMoneyType of the grinding price.</summary>
        public int GrindingPriceType { get; init; }
        /// <summary>Price per ground piece.</summary>
        public int GrindingPriceValue { get; init; }
    }
}
