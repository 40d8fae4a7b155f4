namespace Kiv.Tables.Characters;

[Served(AtLogin = true)]
public sealed class ConfigCharacterGradeTable()
    : KeyedTable<ConfigCharacterGradeTable, int,
        ConfigCharacterGradeTable.ConfigCharacterGradeData>("ConfigCharacterGrade", "vk_config_character_grade.json", row => row.CharacterId)
{
    public sealed class ConfigCharacterGradeData
    {
        [RowOf<CharacterTable>] public int CharacterId { get; init; }
        public int MaxLevel { get; init; }
        /// <summary>How many pieces each grade costs. Entry 0 is for getting the character, and entry n for rising from grade n.</summary>
        public int[] LevelupCount { get; init; } = [];
        [ValueOf<EMoneyType>] public int LevelupPriceType { get; init; }
        /// <summary>What each grade costs. Entry 0 is for getting the character, and entry n for rising from grade n.</summary>
        [AsLongAs(nameof(LevelupCount))] public int[] LevelupPrice { get; init; } = [];
        public int GrindingReward { get; init; }
        [ValueOf<EMoneyType>] public int GrindingPriceType { get; init; }
        public int GrindingPrice { get; init; }
    }
}
