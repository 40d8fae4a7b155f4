using Kiv.Common;
using Kiv.Tables.Config;

namespace Kiv.Tables.Texts;

/// <summary>Writes durations and periods as texts in the player's language.</summary>
public static class DateTimeUtility
{
    /// <summary>Returns the two largest units, such as "2h 30m". If one of them is 0, it is left out.</summary>
    public static string TimeSpanToString(TimeSpan time)
    {
        return time switch
        {
            { Days: >= 1 } => Join(("DAY", time.Days), ("HOUR", time.Hours)),
            { Hours: >= 1 } => Join(("HOUR", time.Hours), ("MINUTE", time.Minutes)),
            { Minutes: >= 1 } => Join(("MINUTE", time.Minutes), default),
            _ => Join(("SECOND", Math.Max(time.Seconds, 0)), default),
        };

        static string Join((string Unit, int Count) first, (string Unit, int Count) second) =>
            second.Count == 0 ? Compact(first) : $"{Compact(first)} {Compact(second)}";

        static string Compact((string Unit, int Count) part) => Unit(part.Unit, part.Count).Replace(" ", "");
    }

    /// <summary>Returns the time in its largest unit only, for example "2 days".</summary>
    public static string TimeSpanToSimpleString(TimeSpan time) => time switch
    {
        { Days: >= 1 } => Unit("DAY", time.Days),
        { Hours: >= 1 } => Unit("HOUR", time.Hours),
        _ => Minutes(time),
    };

    /// <summary>Returns all units that aren't 0.</summary>
    public static string TimeSpanToFullString(TimeSpan time) => string.Join(' ',
        from part in new[] { ("DAY", time.Days), ("HOUR", time.Hours), ("MINUTE", time.Minutes), ("SECOND", time.Seconds) }
        where part.Item2 >= 1
        select Unit(part.Item1, part.Item2));

    public static string LeftTimeToString(TimeSpan time) => time switch
    {
        { Days: >= 1 } => I18N.Format("TIME:WORD_DAY_HOUR", time.Days, time.Hours),
        { Hours: >= 1 } => I18N.Format("TIME:WORD_HOUR_MINUTE", time.Hours, time.Minutes),
        _ => Minutes(time),
    };

    /// <summary>Returns a text such as "3 hours ago".</summary>
    public static string ElapsedTimeToString(TimeSpan time) => time switch
    {
        { Days: >= 1 } => I18N.Format("TIME:WORD_PAST_DAY", time.Days),
        { Hours: >= 1 } => I18N.Format("TIME:WORD_PAST_HOUR", time.Hours),
        { Minutes: < 2 } => I18N.Get("COMMON:WORD_JUST_NOW"),
        _ => I18N.Format("TIME:WORD_PAST_MINUTE", time.Minutes),
    };

    public static string ElapsedTimeWithHoursToString(TimeSpan time) =>
        time.Days >= 1 ? I18N.Format("TIME:WORD_PAST_DAY_HOUR", time.Days, time.Hours) : ElapsedTimeToString(time);

    /// <summary>
    /// Returns the dates of a period, in the player's time zone. The arguments are in UTC. If it is a single
    /// day, the text has only one date.
    /// </summary>
    public static string PeriodToString(DateTime start, DateTime end)
    {
        var (first, last) = (start.ToLocalTime(), end.ToLocalTime());
        return first.Date == last.Date ? I18N.Format("TIME:WORD_YEAR_MONTH_DAY", first)
            : I18N.Format("TIME:WORD_PERIOD_YEAR_MONTH_DAY", first, last);
    }

    /// <summary>
    /// Returns the dates of something that ends when the server's day does, in the early morning. The text shows
    /// the day before as the last one.
    /// </summary>
    public static string PeriodToLastDayString(DateTime start, DateTime end) =>
        PeriodToString(start, end.AddHours(-ConfigGlobalTable.GetInt("Time:ResetHourDaily")).AddSeconds(-1));

    /// <summary>Returns the dates and times of a period, in the player's time zone. The arguments are in UTC.</summary>
    public static string PeriodWithTimeToString(DateTime start, DateTime end) =>
        I18N.Format("TIME:WORD_PERIOD_YEAR_MONTH_DAY_HOUR_MINUTE", start.ToLocalTime(), end.ToLocalTime());

    /// <summary>Returns when the server's next day begins, in the player's time zone.</summary>
    public static DateTime GetDailyResetTime() => (NextReset("Time:ResetHourDaily") - ServerTime.TimeZoneOffset).ToLocalTime();

    public static TimeSpan GetDailyResetLeftTime() => NextReset("Time:ResetHourDaily") - ServerTime.LocalNow;

    public static string DailyResetLeftTime() => LeftTimeToString(GetDailyResetLeftTime());

    public static string DailyResetLeftTimeToString() => I18N.Format("COMMON:WORD_TIME_RESETS_IN", DailyResetLeftTime());

    public static TimeSpan GetWeeklyResetLeftTime()
    {
        var reset = NextReset("Time:ResetHourWeekly");
        while (reset.DayOfWeek != ConfigGlobalTable.WeeklyResetDay)
            reset = reset.AddDays(1);
        return reset - ServerTime.LocalNow;
    }

    public static string WeeklyResetLeftTimeToString() =>
        I18N.Format("COMMON:WORD_TIME_RESETS_IN", LeftTimeToString(GetWeeklyResetLeftTime()));

    private static DateTime NextReset(string hourKey)
    {
        var now = ServerTime.LocalNow;
        var reset = now.Date.AddHours(ConfigGlobalTable.GetInt(hourKey));
        return now > reset ? reset.AddDays(1) : reset;
    }

    private static string Minutes(TimeSpan time) =>
        time.Minutes >= 1 ? Unit("MINUTE", time.Minutes) : I18N.Get("COMMON:WORD_COSTUME_LEFT_MINUTE");

    private static string Unit(string unit, int count) => I18N.Format($"COMMON:WORD_{unit}", count);
}
