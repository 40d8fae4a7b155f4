namespace Kiv.Tables.Economy.Growth;

/// <summary>How cores of a grade grow and what they leave when ground.</summary>
public sealed class ConfigCoreGradeTable()
    : KeyedTable<ConfigCoreGradeTable, int, ConfigCoreGradeTable.ConfigCoreGradeData>("ConfigCoreGrade", "vk_config_core_grade.json", row => row.Grade)
{
    public sealed class ConfigCoreGradeData
    {
        public int Grade { get; init; }
        public int MaxLevel { get; init; }
        /// <summary>Entry n is the step from level n; entry 0 is getting the core.</summary>
        public int[] LevelupCoreCount { get; init; } = [];
        /// <summary>An EMoneyType value.</summary>
        public int LevelupPriceType { get; init; }
        public int[] LevelupPrice { get; init; } = [];
        public int GrindingReward { get; init; }
        public int GrindingPriceType { get; init; }
        public int GrindingPrice { get; init; }

        public bool CanLevelUp(int level, int coreCount, IWallet wallet) =>
            level >= 0 && level < MaxLevel && level < LevelupCoreCount.Length && coreCount >= LevelupCoreCount[level]
            && wallet.GetMoneyQuantity((EMoneyType)LevelupPriceType) >= LevelupPrice.ElementAtOrDefault(level);
    }
}
