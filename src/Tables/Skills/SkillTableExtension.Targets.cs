using static Kiv.Tables.Skills.SkillTable;

namespace Kiv.Tables.Skills;

/// <summary>Rules about the targets of skills, and about the skills that follow them.</summary>
public static partial class SkillTableExtension
{
    /// <summary>
    /// Whether the game can choose the target cell for the player. This is possible for a skill that affects others, or that
    /// has its effect where it is aimed.
    /// </summary>
    public static bool CanCalcAutoTarget(this SkillData? row)
    {
        if (row == null || IsObjectWithoutDirection(row))
            return false;
        if (row.GetTargetType() == ETargetType.kSelectedPos)
            return true;

        var (first, second) = (row.GetSkillEnemyType01(), row.GetSkillEnemyType02());
        if (first == ESkillEnemyType.kNone && second == ESkillEnemyType.kNone)
            return false;
        if (IsOther(first) || IsOther(second))
            return true;
        // If the skill affects only the caster and another skill follows, this one needs no target.
        return !(first.IsSelfTarget() && Exists(row.NextSkillId01)) && !(second.IsSelfTarget() && Exists(row.NextSkillId02));

        static bool IsOther(ESkillEnemyType type) => type != ESkillEnemyType.kNone && !type.IsSelfTarget();
        static bool Exists(int skillId) => skillId >= 1 && SkillTable.GetTableRow(skillId) != null;
    }

    /// <summary>Whether the skill puts water on its cells, whoever stands there.</summary>
    public static bool MakesWater(this SkillData row) =>
        row.BuffID01.Concat(row.BuffID02).Any(id => SkillBuffTable.GetTableRow(id).GetBuffType() is EBuffType.kPiercingBurst or EBuffType.kNormalBurst);

    /// <summary>Whether the skill moves the caster to the target. A skill that follows it for the caster counts, too.</summary>
    public static bool HasMoveToTargetSkill(this SkillData? row)
    {
        var visited = new HashSet<int>();
        while (row != null && visited.Add(row.ID))
        {
            if (row.GetSkillMoveToTargetType() is ESkillMoveToTargetType.kTeleport or ESkillMoveToTargetType.kDrop)
                return true;
            row = MeetsCaster(row.GetSkillEnemyType01()) ? SkillTable.GetTableRow(row.NextSkillId01)
                : MeetsCaster(row.GetSkillEnemyType02()) ? SkillTable.GetTableRow(row.NextSkillId02)
                : null;
        }
        return false;

        static bool MeetsCaster(ESkillEnemyType type) => type.IsSelfTarget() || type is ESkillEnemyType.kAll or ESkillEnemyType.kAllNoInBubble;
    }

    /// <summary>Whether the caster has to stand still until the skill that follows this group of buffs.</summary>
    public static bool IsNeedWaitNextSkill(this SkillData? row, EBuffGroupType group)
    {
        var (type, next, buffs) = group switch
        {
            _ when row == null => default,
            EBuffGroupType.kGroup1 => (row.GetSkillEnemyType01(), row.NextSkillId01, row.BuffID01),
            EBuffGroupType.kGroup2 => (row.GetSkillEnemyType02(), row.NextSkillId02, row.BuffID02),
            _ => default,
        };
        return type == ESkillEnemyType.kSelf && next >= 1 && SkillTable.GetTableRow(next) != null
            && buffs.Any(id => SkillBuffTable.GetTableRow(id)?.BuffType == (int)EBuffType.kDisableMove);
    }

    /// <summary>Whether the skill affects other players wherever they are. The skills for which it waits count, too.</summary>
    public static bool IsEffectWholeMapToOther(this SkillData? row) => IsEffectWholeMapToOther(row, []);

    private static bool IsEffectWholeMapToOther(SkillData? row, HashSet<int> visited)
    {
        if (row == null || !visited.Add(row.ID))
            return false;
        var isWithoutPlace = row.GetScopeData(0).SkillScopeType == EScopeType.kNone || row.GetTargetType() == ETargetType.kNone;
        if (isWithoutPlace && (row.GetSkillEnemyType01().IsOtherEnemyTarget() || row.GetSkillEnemyType02().IsOtherEnemyTarget()))
            return true;
        return row.IsNeedWaitNextSkill(EBuffGroupType.kGroup1) && IsEffectWholeMapToOther(SkillTable.GetTableRow(row.NextSkillId01), visited)
            || row.IsNeedWaitNextSkill(EBuffGroupType.kGroup2) && IsEffectWholeMapToOther(SkillTable.GetTableRow(row.NextSkillId02), visited);
    }

    private static bool IsObjectWithoutDirection(SkillData row) =>
        row.ObjectID >= 1 && row.GetObjectDirections() == EObjectDirections.kNone && SkillObjectTable.GetTableRow(row.ObjectID) != null;
}
