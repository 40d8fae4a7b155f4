/*
 * Compares timed events with the server's clock and formats their dates and daily hours for the
 * player. Timestamps are in seconds, while begin_sec and end_sec count from midnight UTC, with 0
 * for both meaning the whole day.
 */
namespace Kiv.Client.Events;

public enum ETimeComparison { kBeforeTime = -1, kInTime, kAfterTime }

/// <summary>Finds when timed events run, and writes these times as text.</summary>
internal static class EventTimes
{
    public static bool IsAllDay(this PbTimedEventData data) => data is { begin_sec: 0, end_sec: 0 };

    /// <summary>
    /// The end is exclusive: with 100 to 200, 199 is in time and 200 is after.
    /// </summary>
    public static ETimeComparison CheckDate(this PbTimedEventData data) => ServerTime.UtcNow.ToTimestamp() is var now && now < data.begin_ts
        ? ETimeComparison.kBeforeTime
        : now >= data.end_ts ? ETimeComparison.kAfterTime : ETimeComparison.kInTime;

    public static bool IsRunning(this PbTimedEventData data) => HotTimeData.IsInTime(data, ServerTime.UtcNow);

    /// <summary>
    /// One second is taken off the exclusive end, so an event that ends at 00:00:00 is written with
    /// 23:59:59 of the day before.
    /// </summary>
    public static string Period(uint begin, uint end) =>
        DateTimeUtility.PeriodWithTimeToString(DateTimeExtension.FromUtcTimestamp(begin), DateTimeExtension.FromUtcTimestamp(end - 1));

    /// <summary>The time from the first event's beginning to the last one's end, as text. Empty without events.</summary>
    public static string Period(List<PbTimedEventData> events) => events switch
    {
        [] => "",
        _ when events.Exists(static data => data.IsAllDay() || data.timed_event_type == TimedEventType.TET_ROTATION_SKILL) =>
            Period(events.Min(data => data.begin_ts), events.Max(data => data.end_ts)),
        _ => DateTimeUtility.PeriodToLastDayString(DateTimeExtension.FromUtcTimestamp(events.Min(data => data.begin_ts)),
            DateTimeExtension.FromUtcTimestamp(events.Max(data => data.end_ts))),
    };

    public static string Hours(this PbTimedEventData data) => I18N.Format("TIME:WORD_PERIOD_HOUR_MINUTE", Clock(data.begin_sec), Clock(data.end_sec));

    /// <summary>
    /// Today's date is needed for the conversion to local time: 3600 becomes 01:00 UTC, or 10:00 at
    /// UTC+9.
    /// </summary>
    private static DateTime Clock(uint secondOfUtcDay) => ServerTime.UtcNow.Date.AddSeconds(secondOfUtcDay).ToLocalTime();
}
