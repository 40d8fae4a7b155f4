using Kiv.Tables.Match;
using static Kiv.Protocol.GameMode;

namespace Kiv.Server;

/// <summary>
/// Says which modes are open. In each group the modes take turns, except for those that have fixed hours. The turns are the same for all
/// players and on all servers, so that friends who search in one group meet. Matches during a break don't count for the ladder. On a server
/// for one player, all other modes are open too, and there are no breaks.
/// </summary>
public static class Schedule
{
    public const int TurnSeconds = 30 * 60;
    private const int TurnsBetweenBreaks = 8, BreakTurn = 1;

    /// <summary>The groups that count for the ladder. A random match is drawn from these.</summary>
    public static IReadOnlyList<GameMode> RankedGroups { get; } = [GM_21_REVIVAL_MODE, GM_21_SURVIVAL_MODE, GM_21_CASUAL_MODE];

    public static IReadOnlyList<GameMode> Groups { get; } = [.. RankedGroups, GM_21_EXPERIMENTAL_MODE];

    private static IEnumerable<GameModesTable.GameModesData> Offered => GameModesTable.Get()!.Rows
        .Where(row => row is { Active: true, ContentsVersion: <= KivServer.ContentVersion } && Groups.Contains((GameMode)row.ModeGroup))
        .Where(row => !((GameMode)row.ID).IsAgainstComputer()).OrderBy(row => row.ID);

    /// <summary>The mode whose turn it is, or null for a group without modes.</summary>
    public static GameMode? ModeOf(GameMode group, long time) => TurnOf(Offered.Where(row => row.ModeGroup == (int)group), time);

    public static bool IsBreak(Call call) => !call.Server.Options.ServesOnePlayer && IsBreak(call.Now);

    public static bool IsOpen(Call call, GameMode mode) => OpenAt(call, [.. Offered], call.Now - call.Now % TurnSeconds).Contains(mode);

    /// <summary>One turn in eight is a break.</summary>
    private static bool IsBreak(long time) => NumberOf(time) % TurnsBetweenBreaks == BreakTurn;

    /// <summary>The number of the turn. It skips one each day, so that players who always come at the same hour don't always find the same modes.</summary>
    private static long NumberOf(long time) => time / TurnSeconds + time / (24 * 60 * 60);

    private static GameMode? TurnOf(IEnumerable<GameModesTable.GameModesData> group, long time)
    {
        var modes = group.Where(row => !row.PeriodLimit && !(row.RestsInBreaks && IsBreak(time))).ToList();
        return modes.Count > 0 ? (GameMode)modes[(int)(NumberOf(time) % modes.Count)].ID : null;
    }

    /// <summary>The modes that are open during a turn. Those whose turn it is come first.</summary>
    /// <param name="start">The time at which the turn begins.</param>
    private static IEnumerable<GameMode> OpenAt(Call call, List<GameModesTable.GameModesData> offered, long start)
    {
        var time = DateTimeOffset.FromUnixTimeSeconds(start).ToOffset(call.Calendar.LocalNow.Offset);
        return offered.GroupBy(row => row.ModeGroup).Select(group => TurnOf(group, start)).OfType<GameMode>()
            .Concat(offered.Where(IsOpen).Select(row => (GameMode)row.ID)).Distinct();

        bool IsOpen(GameModesTable.GameModesData row) => call.Server.Options.ServesOnePlayer || (row.PeriodLimit
            ? GameModeHoursTable.Get()!.IsOpen(row, time)
            // Clients recognise a break by the free-for-all, which is closed then.
            : row.RestsInBreaks && !IsBreak(start));
    }

    /// <summary>
    /// Sends the open modes until the end of the server's day, and then the first time that each mode opens on
    /// the next day. Clients ask again at each turn.
    /// </summary>
    [Handler]
    private static SCMatchSchedule Show(Call call, CSMatchSchedule request)
    {
        var (offered, now) = (Offered.ToList(), call.Now - call.Now % TurnSeconds);
        var schedule = new SCMatchSchedule { expire_ts = now + TurnSeconds };
        // The schedule includes the next turn, which applies while the client waits for a new schedule.
        var nextDay = Math.Max(call.Calendar.Day.End + TurnSeconds - 1, now + 2 * TurnSeconds) / TurnSeconds * TurnSeconds;
        for (var start = now; start < nextDay; start += TurnSeconds)
        {
            var window = new SCMatchSchedule.ScheduleInfo { start_ts = start, end_ts = start + TurnSeconds };
            var modes = OpenAt(call, offered, start);
            // In the first window, clients show the last mode of each group as the current one. In later
            // windows, they show the first mode as the next one.
            window.modes.AddRange(start == now ? modes.Reverse() : modes);
            schedule.schedules.Add(window);
        }

        for (var start = nextDay; start < nextDay + 24 * 60 * 60; start += TurnSeconds)
        {
            foreach (var mode in OpenAt(call, offered, start))
            {
                var run = schedule.tomorrows.Find(info => info.mode == mode);
                if (run == null)
                    schedule.tomorrows.Add(new() { mode = mode, has_tomorrow_schedule = true, start_ts = start, end_ts = start + TurnSeconds });
                else if (run.end_ts == start)
                    run.end_ts += TurnSeconds;
            }
        }

        return schedule;
    }
}
