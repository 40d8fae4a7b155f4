using static Kiv.Tables.Skills.SkillTable;

namespace Kiv.Tables.Skills;

/// <summary>Cooldowns and charging, in seconds unless a name says otherwise.</summary>
public static partial class SkillTableExtension
{
    /// <summary>The cooldown after that many uses; a negative count is never ready.</summary>
    public static float GetCooltimeInSec(this SkillData? row, int useCount) =>
        row is { CoolTime.Length: > 0 } ? CooltimeInSec(row.CoolTime, useCount) : 0;

    /// <summary>The cooldown at a level of the skill, when that level has its own.</summary>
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

    /// <summary>Milliseconds before the first use.</summary>
    public static int GetInitialCoolTime(this SkillData? row, int level) =>
        row == null ? 0 : SkillLevelExtension.GetSkillLevelData(row.ID, level)?.InitialCoolTime ?? row.InitialCoolTime;

    public static bool IsChargingSkill(this SkillData? row) => row.GetChargingTimeCount() > 0;

    public static int GetChargingTimeCount(this SkillData? row) => row?.ChargingTime.Count(time => time > 0) ?? 0;

    public static int GetMaxChargingLevel(this SkillData? row) => row.GetChargingTimeCount();

    /// <summary>The level reached after charging that long, at least 1. False for a skill without charging.</summary>
    public static bool TryGetChargingLevel(this SkillData? row, float elapsedSeconds, out int level)
    {
        level = 1;
        if (row is not { ChargingTime: [_, ..] times })
            return false;
        var next = Array.FindIndex(times, time => time.MsToSec() > elapsedSeconds);
        level = next < 0 ? times.Length : Math.Max(1, next);
        return true;
    }

    /// <summary>How far charging has come from one level to the next, 0 to 1.</summary>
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

    /// <summary>Milliseconds that the buffs of a group last.</summary>
    public static int CalcBuffDuration(this SkillData? row, EBuffGroupType group) => group switch
    {
        _ when row == null => 0,
        EBuffGroupType.kNone => 0,
        EBuffGroupType.kGroup1 => row.BuffTime01,
        _ => row.BuffTime02,
    };

    /// <summary>Whether the buff durations of a group follow that ability of the caster's or target's cores.</summary>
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
    /// What the caster's cores add to the durations of a group's buffs, as a ratio. <paramref name="getCoreAbility"/>
    /// gives the caster's value of an ability. What the target's own cores add is not part of it.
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
