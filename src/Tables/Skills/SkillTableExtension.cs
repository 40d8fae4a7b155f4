using Kiv.Common;
using static Kiv.Tables.Skills.SkillTable;

namespace Kiv.Tables.Skills;

/// <summary>
/// Converts the numbers in the columns of skills to enum values. If a number is out of range, or a row is missing, the
/// methods return "none", 0 or false.
/// </summary>
public static partial class SkillTableExtension
{
    public static ESkillType GetSkillType(this SkillData? row) => (ESkillType)InRange(row?.SkillType, 1, 5);

    public static ESkillClassType GetSkillClassType(this SkillData? row) => (ESkillClassType)InRange(row?.ClassType, 1, 6);

    public static ESkillActiveType GetSkillActiveType(this SkillData? row) => (ESkillActiveType)InRange(row?.ActivateType, 1, 2);

    public static ESkillConditionType GetSkillConditionType(this SkillData? row) =>
        (ESkillConditionType)InRange(row?.ConditionType, 0, 101, none: -1);

    public static ETargetType GetTargetType(this SkillData? row) => (ETargetType)InRange(row?.TargetType, 1, 4);

    public static EObjectDirections GetObjectDirections(this SkillData? row) => (EObjectDirections)InRange(row?.ObjectDirection, 1, 5);

    public static ESkillMoveToTargetType GetSkillMoveToTargetType(this SkillData? row) =>
        (ESkillMoveToTargetType)InRange(row?.MoveToTarget, 1, 1001);

    public static ESkillEnemyType GetSkillEnemyType01(this SkillData row) => ToSkillEnemyType(row.EnemyType01);

    public static ESkillEnemyType GetSkillEnemyType02(this SkillData row) => ToSkillEnemyType(row.EnemyType02);

    public static EScopeType ToScopeType(int value) => (EScopeType)InRange(value, 1, 11);

    public static ESkillEnemyType ToSkillEnemyType(int value) => (ESkillEnemyType)InRange(value, 1, 101);

    public static bool IsPassiveSkill(this SkillData? row) =>
        row != null && (row.ActivateType == (int)ESkillActiveType.kPassive || row.ConditionType == (int)ESkillConditionType.kStartWhenMatch);

    public static EPassiveSkillConditionType GetPassiveSkillConditionType(this SkillData? row) =>
        row.IsPassiveSkill() ? (EPassiveSkillConditionType)InRange(row?.ConditionType, 1, 21) : EPassiveSkillConditionType.kNone;

    public static bool IsSelfTarget(this ESkillEnemyType type) =>
        type is ESkillEnemyType.kSelf or ESkillEnemyType.kSelfNoCheckInvincble;

    public static bool IsOtherEnemyTarget(this ESkillEnemyType type) =>
        type is ESkillEnemyType.kOtherTeam or ESkillEnemyType.kAll or ESkillEnemyType.kOtherTeam_NoPolymorph
            or ESkillEnemyType.kClosestOtherTeamOne or ESkillEnemyType.kOtherTeamNoInBubble or ESkillEnemyType.kAllNoInBubble;

    public static bool IsSameTeamTarget(this ESkillEnemyType type) =>
        type.IsSelfTarget() || type is ESkillEnemyType.kTeamWithoutSelf or ESkillEnemyType.kLastSavePlayer;

    /// <summary>Returns an entry of the ranges. After the end of the list, the last one counts.</summary>
    public static int GetScopeRange(this SkillData? row, int index) => AtOrLast(row?.ScopeRange, index);

    public static IReadOnlyList<StScopeData> GetScopeDataList(this SkillData? row) =>
        [.. (row?.ScopeType ?? []).Select((type, index) => new StScopeData(ToScopeType(type), row.GetScopeRange(index)))];

    /// <summary>Returns the area of the skill at a level, counted from 1. After the last level, the last one counts.</summary>
    public static StScopeData GetScopeData(this SkillData? row, int level)
    {
        if (row is not { ScopeType: [_, ..] types })
            return default;
        var index = Math.Clamp(level - 1, 0, types.Length - 1);
        return new StScopeData(ToScopeType(types[index]), row.GetScopeRange(index));
    }

    public static bool IsDirectionalSkill(this SkillData? row) =>
        row != null && (row.GetObjectDirections() != EObjectDirections.kNone
            || row.ScopeType.Any(type => type is (int)EScopeType.kForward or (int)EScopeType.kForwardWithCenter));

    /// <summary>Returns the direction in which an object of the skill flies from its cell.</summary>
    public static EDirectionType GetSkillDirectionType(
        this SkillData? row, EDirectionType casterDirection, StCellCoord casterCell, StCellCoord objectCell) => row.GetObjectDirections() switch
    {
        EObjectDirections.kForward => casterDirection,
        EObjectDirections.kBack => casterDirection.Opposite(),
        EObjectDirections.kLeft => casterDirection.RotateLeft(),
        EObjectDirections.kRight => casterDirection.RotateRight(),
        EObjectDirections.kAwayFromCaster => GetDirectionBetween(casterCell, objectCell),
        _ => EDirectionType.kNone,
    };

    /// <summary>
    /// Returns up or down for two cells in the same column, and otherwise left or right. For the same cell, returns down.
    /// </summary>
    public static EDirectionType GetDirectionBetween(StCellCoord from, StCellCoord to)
    {
        if (from == StCellCoord.InvalidCoord || to == StCellCoord.InvalidCoord)
            return EDirectionType.kNone;
        if (from.X == to.X)
            return to.Y > from.Y ? EDirectionType.kUp : EDirectionType.kDown;
        return to.X > from.X ? EDirectionType.kRight : EDirectionType.kLeft;
    }

    /// <summary>Returns how the object of the skill flies. Returns false if it has no object.</summary>
    public static bool TryGetObjectData(this SkillData? row, out EObjectDirections direction, out float speed, out float holdingTime)
    {
        (direction, speed, holdingTime) = (EObjectDirections.kNone, 0, 0);
        if (row == null || SkillObjectTable.GetTableRow(row.ObjectID) == null)
            return false;
        (direction, speed, holdingTime) = (row.GetObjectDirections(), row.ObjectSpeed, row.ObjectHoldingTime.MsToSec());
        return true;
    }

    /// <summary>Whether players can choose the skill.</summary>
    public static bool CanSelectableSkill(this SkillData? row) =>
        row?.ClassType is (int)ESkillClassType.kSuperSkill or (int)ESkillClassType.kNormalSkill
        && SkillDescriptionTable.GetTableRow(row.ID) is { SkillAvailable: true };

    private static int InRange(int? value, int low, int high, int none = 0) => value >= low && value <= high ? value.Value : none;

    private static int AtOrLast(int[]? list, int index) => list is [.., var last] ? index < list.Length ? list[index] : last : 0;
}

/// <summary>The area that a skill reaches: its shape, and its size in cells.</summary>
public readonly record struct StScopeData(EScopeType SkillScopeType, int ScopeRange);
