/*
 * Translates the hot-time events that are within their hours into boosts, free passes, lent skills
 * and extra pass points. All methods start from EventRun.Active, so comeback events and days in a
 * row have no effect here, and nothing is stored between calls.
 */
using static Kiv.Protocol.TimedEventType;

namespace Kiv.Server;

/// <summary>The effects of hot times on matches and their rewards.</summary>
internal static class HotTimes
{
    /// <summary>Null if there is neither a boost nor a free pass now.</summary>
    /// <param name="viewer">The boosts are those for this player. A free pass names its levels itself.</param>
    public static HottimeBuffInfo? Describe(Call call, Account? viewer = null)
    {
        var buffs = new HottimeBuffInfo();
        if (viewer != null)
            buffs.booster.AddRange(BoostsFor(viewer));
        foreach (var run in EventRun.Active(call, TET_HOTTIME_FREE_PASS))
        {
            // A MaxLevel of 0 means no upper limit, but clients get a real number as the bound.
            var (lowest, highest) = ((uint)run.Row.MinLevel, (uint)(run.Row.MaxLevel == 0 ? int.MaxValue : run.Row.MaxLevel));
            buffs.free_pass.AddRange(run.Row.Skills.Length == 0 ? [new() { all_pass = true, level_min = lowest, level_max = highest }]
                : run.Skills.Select(skill => new HottimeBuffInfo.FreePass { skill_id = (uint)skill, level_min = lowest, level_max = highest }));
        }
        return buffs.booster.Count + buffs.free_pass.Count > 0 ? buffs : null;
    }

    /// <summary>
    /// Gives one boost per boost type for every matching run, all with the run's percentage.
    /// </summary>
    public static IEnumerable<HottimeBoost> BoostsFor(Account account) =>
        from run in EventRun.Active(account.Call, TET_HOTTIME_BOOST)
        where run.Row.IsForLevel(account.Profile.Level)
        from type in Enum.GetValues<HottimeBoostType>()
        select new HottimeBoost { boost_type = type, boost_percentage = run.Row.Percent };

    /// <summary>
    /// Only the first active run counts. Its skills move on with the run's number: with seven
    /// skills, run 2 lends those at positions 6, 0 and 1.
    /// </summary>
    public static SkillRotation Rotation(Call call) => EventRun.Active(call, TET_ROTATION_SKILL).FirstOrDefault() is { } run
        ? new()
        {
            LendsAll = run.Row.Skills.Length == 0, SuperSkills = [.. run.Skills], LowestLevel = run.Row.MinLevel,
            HighestLevel = run.Row.MaxLevel == 0 ? int.MaxValue : run.Row.MaxLevel,
        }
        : new();

    /// <summary>
    /// Percentages of several events are added up, not multiplied, and fractions are dropped. With
    /// 50 and 20 percent, 15 points become 25.
    /// </summary>
    public static ItemCount BoostPassPoints(Account account, ItemCount reward) => reward.ItemID != (int)EBubblePassIds.kBubblePoint ? reward
        : reward with { Count = reward.Count * (100 + EventRun.Active(account.Call, TET_HOTTIME_BUBBLE_POINT_BOOST)
            .Where(run => run.Row.IsForLevel(account.Profile.Level)).Sum(run => run.Row.Percent)) / 100 };
}
