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
        /// <summary>The skill a player owns.</summary>
        [RowOf<SkillTable>] public int InitialSkillID { get; init; }
        public int Level { get; init; }
        /// <summary>The skill cast at this level.</summary>
        [RowOf<SkillTable>] public int ApplySkillID { get; init; }
        /// <summary>Milliseconds before the first use.</summary>
        public int InitialCoolTime { get; init; }
        /// <summary>Milliseconds by number of uses; the last entry goes on.</summary>
        public int[] CoolTime { get; init; } = [];
        /// <summary>A text that may name numbers of the skill in brackets.</summary>
        [TextKey] public string Explanation01 { get; init; } = "";
        [TextKey] public string Explanation02 { get; init; } = "";
        [TextKey] public string Explanation03 { get; init; } = "";
        [TextKey] public string ExplanationOnGrowthList { get; init; } = "";
        public bool EmphasizeOnGrowthList { get; init; }
    }
}
