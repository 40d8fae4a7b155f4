using static Kiv.Tables.Skills.SkillLevelTable;

namespace Kiv.Tables.Skills;

/// <summary>The levels of skills. At each level, a skill can use another row of the skill table and have its own cooldowns.</summary>
public static partial class SkillLevelExtension
{
    public static SkillLevelData? GetSkillLevelData(int skillId, int level) => SkillLevelTable.Get()?.GetRow(skillId, level);

    /// <summary>Returns the row that a skill uses at this level. If there is none for the level, returns the skill itself.</summary>
    public static int GetApplySkillId(int skillId, int level) => GetSkillLevelData(skillId, level)?.ApplySkillID ?? skillId;

    public static float GetCooltimeInSec(this SkillLevelData? row, int useCount) =>
        row is { CoolTime.Length: > 0 } ? SkillTableExtension.CooltimeInSec(row.CoolTime, useCount) : 0;

    public static SkillLevelData? GetPrevSkillLevelData(this SkillLevelData? row) =>
        row == null ? null : GetSkillLevelData(row.InitialSkillID, row.Level - 1);

    public static int GetPrevLevelApplySkillId(this SkillLevelData? row) => row.GetPrevSkillLevelData()?.ApplySkillID ?? 0;

    public static float GetPrevLevelCooltimeInSec(this SkillLevelData? row, int useCount) => row.GetPrevSkillLevelData().GetCooltimeInSec(useCount);
}
