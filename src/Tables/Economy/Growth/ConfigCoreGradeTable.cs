namespace Kiv.Tables.Economy.Growth;

/// <summary>What cores of a grade need to rise, and what players get for grinding them.</summary>
[Served(AtLogin = true)]
public sealed class ConfigCoreGradeTable()
    : KeyedTable<ConfigCoreGradeTable, int, ConfigCoreGradeTable.ConfigCoreGradeData>("ConfigCoreGrade", "vk_config_core_grade.json", row => row.Grade)
{
    public sealed class ConfigCoreGradeData
    {
        public int Grade { get; init; }
        public int MaxLevel { get; init; }
        /// <summary>How many cores each level costs. Entry 0 is for getting the core, and entry n for rising from level n.</summary>
        public int[] LevelupCoreCount { get; init; } = [];
        [ValueOf<EMoneyType>] public int LevelupPriceType { get; init; }
        [AsLongAs(nameof(LevelupCoreCount))] public int[] LevelupPrice { get; init; } = [];
        public int GrindingReward { get; init; }
        [ValueOf<EMoneyType>] public int GrindingPriceType { get; init; }
        public int GrindingPrice { get; init; }

        public bool CanLevelUp(int level, int coreCount, IWallet wallet) =>
            level >= 0 && level < MaxLevel && level < LevelupCoreCount.Length && coreCount >= LevelupCoreCount[level]
            && wallet.GetMoneyQuantity((EMoneyType)LevelupPriceType) >= LevelupPrice.ElementAtOrDefault(level);
    }
}
