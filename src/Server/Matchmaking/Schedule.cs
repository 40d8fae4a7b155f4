using Kiv.Tables.Match;
using static Kiv.Protocol.GameMode;

namespace Kiv.Server;

/// <summary>All groups of modes are always open, and the modes within each rotate. During a break matches don't count for the ladder.</summary>
public static class Schedule
{
    public const int TurnSeconds = 30 * 60;
    private const int TurnsAhead = 3, TurnsBetweenBreaks = 8, BreakTurn = 5;

    /// <summary>The groups that count for the ladder. A random match is drawn from these.</summary>
    public static IReadOnlyList<GameMode> RankedGroups { get; } = [GM_21_REVIVAL_MODE, GM_21_SURVIVAL_MODE, GM_21_CASUAL_MODE];

    public static IReadOnlyList<GameMode> Groups { get; } = [.. RankedGroups, GM_21_EXPERIMENTAL_MODE];

    /// <summary>The mode whose turn it is, or null for a group without modes.</summary>
    public static GameMode? ModeOf(GameMode group, long time)
    {
        var modes = GameModesTable.Get()!.Rows
            .Where(row => row.ModeGroup == (int)group && row is { Active: true, ContentsVersion: <= KivServer.ContentVersion })
            .Select(row => (GameMode)row.ID).Where(mode => !mode.IsAgainstComputer() && (mode != GM_SCORING_INDIV || !IsBreak(time))).Order().ToList();
        return modes.Count > 0 ? modes[(int)(time / TurnSeconds % modes.Count)] : null;
    }

    /// <summary>One turn in eight.</summary>
    public static bool IsBreak(long time) => time / TurnSeconds % TurnsBetweenBreaks == BreakTurn;

    public static bool IsOpen(GameMode mode, long time) => mode == GM_SCORING_INDIV ? !IsBreak(time) : ModesAt(time).Contains(mode);

    private static List<GameMode> ModesAt(long time) => [.. Groups.Select(group => ModeOf(group, time)).OfType<GameMode>()];

    [Handler]
    private static SCMatchSchedule Show(Call call, CSMatchSchedule request)
    {
        var first = call.Now - call.Now % TurnSeconds;
        var schedule = new SCMatchSchedule { expire_ts = first + TurnsAhead * TurnSeconds };
        for (var turn = 0; turn <= TurnsAhead; turn++)
        {
            var start = first + turn * TurnSeconds;
            var window = new SCMatchSchedule.ScheduleInfo { start_ts = start, end_ts = start + TurnSeconds };
            // Clients take a closed free-for-all for a break. Of a group they show the mode that was named last as the current one, and a
            // window's first as the next: it comes first in the schedule and last in later windows.
            GameMode[] ladder = IsBreak(start) ? [] : [GM_SCORING_INDIV];
            window.modes.AddRange((turn == 0 ? ladder.Concat(ModesAt(start)) : ModesAt(start).Concat(ladder)).Distinct());
            schedule.schedules.Add(window);
        }

        return schedule;
    }
}
