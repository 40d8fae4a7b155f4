using Kiv.Common;
using static Kiv.Tables.Skills.SkillDescriptionTable;

namespace Kiv.Tables.Skills;

public static class SkillDescriptionTableExtension
{
    public static ESkillClassType GetSkillClassType(this SkillDescriptionData? row) =>
        row is { ClassType: >= 1 and <= 6 } ? (ESkillClassType)row.ClassType : ESkillClassType.kNone;

    /// <summary>Returns the key of the word for the skill's type.</summary>
    public static string GetI18NSkillTypeKey(this SkillDescriptionData? row) => FindSkill(row).GetSkillType().ToI18NKey();

    /// <summary>Returns white if there is no such skill.</summary>
    public static Color GetSkillTypeColor(this SkillDescriptionData? row) =>
        FindSkill(row) is { } skill ? skill.GetSkillType().ToColor() : Color.White;

    private static SkillTable.SkillData? FindSkill(SkillDescriptionData? row) => row == null ? null : SkillTable.GetTableRow(row.ID);
}
