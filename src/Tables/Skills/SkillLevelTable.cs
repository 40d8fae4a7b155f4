namespace Kiv.Tables.Skills;

public sealed class SkillLevelTable()
    : KeyedTable<SkillLevelTable, int, SkillLevelTable.SkillLevelData>("SkillLevel", "vk_skill_level.json", row => row.ID)
{
    private Dictionary<(int Skill, int Level), SkillLevelData> _byLevel = [];

    /// <summary>Returns the row for a level of a skill. If there are several, returns the last one.</summary>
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
        /// <summary>The skill as the player owns it.</summary>
        [RowOf<SkillTable>] public int InitialSkillID { get; init; }
        public int Level { get; init; }
        /// <summary>The skill that is really cast at this level.</summary>
        [RowOf<SkillTable>] public int ApplySkillID { get; init; }
        /// <summary>The cooldown before the first use, in milliseconds.</summary>
        public int InitialCoolTime { get; init; }
        /// <summary>The cooldown after each use, in milliseconds. The last entry also counts for all later uses.</summary>
        public int[] CoolTime { get; init; } = [];
        /// <summary>The key of a text. The text can contain numbers of the skill, whose columns it names in brackets.</summary>
        [TextKey] public string Explanation01 { get; init; } = "";
        [TextKey] public string Explanation02 { get; init; } = "";
        [TextKey] public string Explanation03 { get; init; } = "";
        [TextKey] public string ExplanationOnGrowthList { get; init; } = "";
        public bool EmphasizeOnGrowthList { get; init; }
    }
}
