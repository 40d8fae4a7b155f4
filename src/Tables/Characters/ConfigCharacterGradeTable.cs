namespace Kiv.Tables.Characters;

public sealed class ConfigCharacterGradeTable()
    : KeyedTable<ConfigCharacterGradeTable, int,
        ConfigCharacterGradeTable.ConfigCharacterGradeData>("ConfigCharacterGrade", "vk_config_character_grade.json", row => row.CharacterId)
{
    public sealed class ConfigCharacterGradeData
    {
        [RowOf<CharacterTable>] public int CharacterId { get; init; }
        public int MaxLevel { get; init; }
        /// <summary>Entry n is the step from grade n; entry 0 is getting the character.</summary>
        public int[] LevelupCount { get; init; } = [];
        public int LevelupPriceType { get; init; }
        /// <summary>Entry n is the step from grade n; entry 0 is getting the character.</summary>
        public int[] LevelupPrice { get; init; } = [];
        public int GrindingReward { get; init; }
        public int GrindingPriceType { get; init; }
        public int GrindingPrice { get; init; }
    }
}
