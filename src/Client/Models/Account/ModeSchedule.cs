using Kiv.Tables.Match;
using static Kiv.Common.DateTimeExtension;

namespace Kiv.Client.Models;

/// <summary>Finds out from the day's schedule which modes are open at a given moment, and when the other modes open.</summary>
internal sealed class ModeSchedule
{
    private readonly SCMatchSchedule _schedule;
    private readonly List<SCMatchSchedule.ScheduleInfo> _windows;

    public ModeSchedule(SCMatchSchedule schedule, List<GameMode> modes, DateTime now)
    {
        (_schedule, _windows) = (schedule, schedule.schedules);
        Expiry = FromUtcTimestamp(schedule.expire_ts);
        NextChange = now.AddDays(1);

        var nowTs = now.ToTimestamp();
        var current = _windows.FindLastIndex(window => window.start_ts <= nowTs && nowTs <= window.end_ts);
        var next = current >= 0 ? current + 1 : _windows.FindIndex(window => window.start_ts > nowTs);
        if (next < 0)
            return;
        if (current < 0)
            Expiry = Earlier(Expiry, FromUtcTimestamp(_windows[next].start_ts));
        foreach (var mode in modes)
        {
            if (GameModesTable.GetTableRow((int)mode) is not { } row)
                continue;
            OpenTimes[mode] = Lists(current, mode) ? OpenNow(mode, (GameMode)row.ModeGroup, current) : OpenLater(mode, next) ?? (now, now);
        }
        foreach (var (group, mode) in CurrentModes)
        {
            if (ModeAfter(mode, group, next) is { } following)
                NextModes[group] = following;
        }
    }

    public Dictionary<GameMode, (DateTime Open, DateTime Close)> OpenTimes { get; } = [];

    /// <summary>The open mode of each mode group.</summary>
    public Dictionary<GameMode, GameMode> CurrentModes { get; } = [];

    /// <summary>The mode that opens next in each mode group.</summary>
    public Dictionary<GameMode, GameMode> NextModes { get; } = [];

    /// <summary>The moment after which <see cref="OpenTimes"/> is out of date.</summary>
    public DateTime Expiry { get; private set; }

    /// <summary>The moment when the next mode opens or closes.</summary>
    public DateTime NextChange { get; private set; }

    private (DateTime, DateTime) OpenNow(GameMode mode, GameMode group, int current)
    {
        var (first, last) = (current, LastOfRun(mode, current));
        while (Lists(first - 1, mode))
            first--;
        CurrentModes[group] = mode;

        var close = FromUtcTimestamp(_windows[last].end_ts);
        NextChange = Earlier(NextChange, close);
        return (FromUtcTimestamp(_windows[first].start_ts), close);
    }

    /// <summary>The next turn of another mode. The current one may stay open after its turn, but is then no longer the first of its group.</summary>
    private GameMode? ModeAfter(GameMode mode, GameMode group, int next) =>
        _windows.Skip(next).Select(window => FirstOfGroup(window.modes, group)).FirstOrDefault(first => first != mode)
        ?? FirstOfGroup(ModesOfTomorrow(), group);

    private (DateTime, DateTime)? OpenLater(GameMode mode, int next)
    {
        var first = _windows.FindIndex(next, window => window.modes.Contains(mode));
        if (first < 0)
            return null;
        var open = FromUtcTimestamp(_windows[first].start_ts);
        var close = FromUtcTimestamp(_windows[LastOfRun(mode, first)].end_ts);
        NextChange = Earlier(NextChange, open);
        Expiry = Earlier(Expiry, close);
        return (open, close);
    }

    private IEnumerable<GameMode> ModesOfTomorrow() =>
        _schedule.tomorrows.Where(info => info.has_tomorrow_schedule).OrderBy(info => info.start_ts).Select(info => info.mode);

    private bool Lists(int window, GameMode mode) => _windows.CanBeIndexed(window) && _windows[window].modes.Contains(mode);

    private int LastOfRun(GameMode mode, int window)
    {
        while (Lists(window + 1, mode))
            window++;
        return window;
    }

    private static GameMode? FirstOfGroup(IEnumerable<GameMode> modes, GameMode group) =>
        modes.Where(mode => DataManager.User.GetGameModeGroupByGameMode(mode) == group).AsNullable().FirstOrDefault();

    private static DateTime Earlier(DateTime a, DateTime b) => a < b ? a : b;
}
