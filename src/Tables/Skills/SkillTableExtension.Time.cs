using static Kiv.Tables.Skills.SkillTable;

namespace Kiv.Tables.Skills;

/// <summary>The times of skills: cooldowns and charging. They are in seconds unless the name says otherwise.</summary>
public static partial class SkillTableExtension
{
    /// <summary>Returns the cooldown after this many uses. With a negative number, the skill never gets ready.</summary>
    public static float GetCooltimeInSec(this SkillData? row, int useCount) =>
        row is { CoolTime.Length: > 0 } ? CooltimeInSec(row.CoolTime, useCount) : 0;

    /// <summary>Returns the cooldown at a level of the skill. If the level has none of its own, it is that of the row.</summary>
    public static float GetCooltimeInSec(this SkillData? row, int level, int useCount)
    {
        if (row == null)
            return 0;
        if (useCount < 0)
            return float.MaxValue;
        return SkillLevelExtension.GetSkillLevelData(row.ID, level) is { } levelRow
            ? levelRow.GetCooltimeInSec(useCount)
            : row.GetCooltimeInSec(useCount);
    }

    /// <summary>Returns the cooldown before the first use, in milliseconds.</summary>
    public static int GetInitialCoolTime(this SkillData? row, int level) =>
        row == null ? 0 : SkillLevelExtension.GetSkillLevelData(row.ID, level)?.InitialCoolTime ?? row.InitialCoolTime;

    public static bool IsChargingSkill(this SkillData? row) => row.GetChargingTimeCount() > 0;

    public static int GetChargingTimeCount(this SkillData? row) => row?.ChargingTime.Count(time => time > 0) ?? 0;

    public static int GetMaxChargingLevel(this SkillData? row) => row.GetChargingTimeCount();

    /// <summary>
    /// Returns the level that the player reaches by charging for this long. It is at least 1. Returns false if the skill isn't charged.
    /// </summary>
    public static bool TryGetChargingLevel(this SkillData? row, float elapsedSeconds, out int level)
    {
        level = 1;
        if (row is not { ChargingTime: [_, ..] times })
            return false;
        var next = Array.FindIndex(times, time => time.MsToSec() > elapsedSeconds);
        level = next < 0 ? times.Length : Math.Max(1, next);
        return true;
    }

    /// <summary>Returns the progress from one level of charging to the next, from 0 to 1.</summary>
    public static float CalculateChargingLevelProgress(this SkillData? row, int currentLevel, float elapsedSeconds)
    {
        if (row == null)
            return 0;
        if (currentLevel >= row.GetMaxChargingLevel())
            return 1;
        var lower = currentLevel >= 1 ? row.ChargingTime[currentLevel - 1].MsToSec() : 0;
        var upper = currentLevel >= 0 ? row.ChargingTime[currentLevel].MsToSec() : 0;
        return upper <= elapsedSeconds || upper <= lower ? 1 : Math.Clamp((elapsedSeconds - lower) / (upper - lower), 0, 1);
    }

    /// <summary>Returns how many milliseconds the buffs of a group last.</summary>
    public static int CalcBuffDuration(this SkillData? row, EBuffGroupType group) => group switch
    {
        _ when row == null => 0,
        EBuffGroupType.kNone => 0,
        EBuffGroupType.kGroup1 => row.BuffTime01,
        _ => row.BuffTime02,
    };

    /// <summary>Whether this ability of the caster's or the target's cores changes how long the buffs last.</summary>
    public static bool CanUseCoreAbility(this SkillData? row, ECoreAbilityType ability, EBuffGroupType group)
    {
        var bits = group switch
        {
            EBuffGroupType.kGroup1 => row?.CoreApply01 ?? 0,
            EBuffGroupType.kGroup2 => row?.CoreApply02 ?? 0,
            _ => 0u,
        };
        var bit = ability switch
        {
            ECoreAbilityType.kMyBuffDurationRatio => 1u << 0,
            ECoreAbilityType.kOtherBuffDurationRatio => 1u << 1,
            ECoreAbilityType.kNormalSkillBuffDurationRatio => 1u << 2,
            ECoreAbilityType.kSuperskillBuffDurationRatio => 1u << 3,
            ECoreAbilityType.kItemDurationRatio => 1u << 4,
            _ => 0u,
        };
        return (bits & bit) != 0;
    }

    /// <summary>
    /// Returns by which ratio the caster's cores make the buffs of a group last longer. <paramref name="getCoreAbility"/> returns the value
    /// of an ability. The cores of the target aren't included.
    /// </summary>
    public static float SumBuffDurationRatioApplyedCore(this SkillData? row, Func<ECoreAbilityType, float> getCoreAbility, EBuffGroupType group)
    {
        var byClass = row.GetSkillClassType() switch
        {
            ESkillClassType.kSuperSkill => Ratio(ECoreAbilityType.kSuperskillBuffDurationRatio),
            ESkillClassType.kNormalSkill => Ratio(ECoreAbilityType.kNormalSkillBuffDurationRatio),
            _ => 0,
        };
        return byClass + Ratio(ECoreAbilityType.kItemDurationRatio) + Ratio(ECoreAbilityType.kOtherBuffDurationRatio);

        float Ratio(ECoreAbilityType ability) => row.CanUseCoreAbility(ability, group) ? getCoreAbility(ability) : 0;
    }

    public static ECoreAbilityType ToCoreAbilityType(this ESkillType type) => type switch
    {
        ESkillType.kAssault => ECoreAbilityType.kAssaultSkillCooltimeRatio,
        ESkillType.kDefend => ECoreAbilityType.kDefendSkillCooltimeRatio,
        ESkillType.kDisturb => ECoreAbilityType.kDisturbSkillCooltimeRatio,
        ESkillType.kInstall => ECoreAbilityType.kInstallSkillCooltimeRatio,
        ESkillType.kDistinct => ECoreAbilityType.kDistinctSkillCooltimeRatio,
        _ => ECoreAbilityType.kNone,
    };

    internal static float CooltimeInSec(int[] times, int useCount) =>
        useCount < 0 ? float.MaxValue : AtOrLast(times, useCount) * 0.001f;
}
