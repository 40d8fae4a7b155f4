namespace Kiv.Tables.Skills;

public sealed class SkillLevelTable()
    : KeyedTable<SkillLevelTable, int, SkillLevelTable.SkillLevelData>("SkillLevel", "vk_skill_level.json", row => row.ID)
{
    private Dictionary<(int Skill, int Level), SkillLevelData> _byLevel = [];

    /// <summary>The row of a base skill at a level; the last one when the text repeats it.</summary>
    public SkillLevelData? GetRow(int skillId, int level) => _byLevel.GetValueOrDefault((skillId, level));

    protected override void OnRowsReplaced()
    {
        var byLevel = new Dictionary<(int, int), SkillLevelData>();
        foreach (var row in Rows)
            byLevel[(row.InitialSkillID, row.Level)] = row;
        _byLevel = byLevel;
    }

    public sealed class SkillLevelData
    {
        public int ID { get; init; }
        /// <summary>Base skill id the level belongs to.</summary>
        [RowOf<SkillTable>] public int InitialSkillID { get; init; }
        /// <summary>The level; the index key keeps levels apart only within 0..99.</summary>
        public int Level { get; init; }
        /// <summary>SkillTable row cast at this level.</summary>
        [RowOf<SkillTable>] public int ApplySkillID { get; init; }
        /// <summary>Lead time before the first use at this level (ms).</summary>
        public int InitialCoolTime { get; init; }
        /// <summary>Cooldown by use count at this level: entry n for use count n; past the end the last entry is used (ms).</summary>
        public int[] CoolTime { get; init; } = [];
        [TextKey] public string Explanation01 { get; init; } = "";
        /// <summary>Key of the second line.</summary>
        [TextKey] public string Explanation02 { get; init; } = "";
        /// <summary>Key of the third line.</summary>
        [TextKey] public string Explanation03 { get; init; } = "";
        /// <summary>Key of the line shown for this level in the growth list.</summary>
        [TextKey] public string ExplanationOnGrowthList { get; init; } = "";
        /// <summary>The growth list highlights this level's line.</summary>
        public bool EmphasizeOnGrowthList { get; init; }
    }
}
