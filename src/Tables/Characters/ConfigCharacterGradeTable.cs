namespace Kiv.Tables.Characters;

public sealed class ConfigCharacterGradeTable()
    : KeyedTable<ConfigCharacterGradeTable, int, ConfigCharacterGradeTable.ConfigCharacterGradeData>("ConfigCharacterGrade", "vk_config_character_grade.json", row => row.CharacterId)
{
    public sealed class ConfigCharacterGradeData
    {
        [RowOf<CharacterTable>] public int CharacterId { get; init; }
        /// <summary>The character's highest grade.</summary>
        public int MaxLevel { get; init; }
        /// <summary>Element g: the pieces needed to go from grade g to g + 1 (element 0: to acquire the character).</summary>
        public int[] LevelupCount { get; init; } = [];
        /// <summary>EMoneyType of the level-up price.</summary>
        public int LevelupPriceType { get; init; }
        /// <summary>Element g: the money needed to go from grade g to g + 1 (element 0: to acquire).</summary>
        public int[] LevelupPrice { get; init; } = [];
        /// <summary>Powder gained for each piece ground.</summary>
        public int GrindingReward { get; init; }
        /// <summary>EMoneyType of the grinding price.</summary>
        public int GrindingPriceType { get; init; }
        /// <summary>Price of grinding one piece.</summary>
        public int GrindingPrice { get; init; }
    }
}
