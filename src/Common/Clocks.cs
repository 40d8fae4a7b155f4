namespace Kiv.Common;

/// <summary>A clock that never goes back. Use it only to measure how much time has passed.</summary>
public static class MonotonicClock
{
    private static TimeProvider _source = TimeProvider.System;
    private static long _sourceStart = TimeProvider.System.GetTimestamp();
    private static double _secondsBefore;

    /// <summary>The source of the time. When it is replaced, the clock goes on from its present value.</summary>
    public static TimeProvider Source
    {
        get => _source;
        set => (_secondsBefore, _sourceStart, _source) = (CurrentSeconds, value.GetTimestamp(), value);
    }

    public static double CurrentSeconds => _secondsBefore + _source.GetElapsedTime(_sourceStart).TotalSeconds;

    public static long CurrentMilliseconds => (long)(CurrentSeconds * 1000);
}

/// <summary>How long the program has been running, more exactly than in whole milliseconds.</summary>
public static class Uptime
{
    public static double ElapsedSeconds => MonotonicClock.CurrentSeconds;

    public static double ElapsedMiliseconds => ElapsedSeconds * 1000;
}

/// <summary>The clock of the game server. It takes the last time that the server has sent, and adds what has passed since then.</summary>
public static class ServerTime
{
    private static DateTime _marked = DateTime.UtcNow;
    private static double _markedAt = MonotonicClock.CurrentSeconds;

    public static DateTime UtcNow => _marked.AddSeconds(MonotonicClock.CurrentSeconds - _markedAt);

    public static TimeSpan TimeZoneOffset { get; private set; }

    /// <summary>
    /// The time in the server's time zone, which decides when the server's days and weeks begin. Players see times in their own time zone.
    /// </summary>
    public static DateTime LocalNow => UtcNow + TimeZoneOffset;

    /// <summary>Returns the time that is left until a timestamp of the server. It is negative when that has passed.</summary>
    public static TimeSpan Until(long timestamp) => DateTimeExtension.FromUtcTimestamp(timestamp) - UtcNow;

    public static TimeSpan Since(long timestamp) => -Until(timestamp);

    public static void SetCurrentUtcServerTime(DateTime utcNow)
    {
        _marked = utcNow;
        _markedAt = MonotonicClock.CurrentSeconds;
    }

    public static void SetTimeZoneOffset(double offsetInSec) => TimeZoneOffset = TimeSpan.FromSeconds(offsetInSec);
}

/// <summary>
/// A clock that stands still while the computer sleeps. Some systems count that time. It must be read at least once a second: if a reading
/// comes much later, the program can't have run in between.
/// </summary>
public sealed class AwakeTime(TimeProvider source) : TimeProvider
{
    public static readonly TimeSpan LongestGap = TimeSpan.FromSeconds(5);

    private readonly Lock _change = new();
    private long _last = source.GetTimestamp();
    private long _asleep;

    public override long TimestampFrequency => source.TimestampFrequency;

    public override long GetTimestamp()
    {
        lock (_change)
        {
            var now = source.GetTimestamp();
            if (source.GetElapsedTime(_last, now) > LongestGap)
                _asleep += now - _last;
            _last = now;
            return now - _asleep;
        }
    }
}

/// <summary>A clock that can be stopped, for matches and timers. Only the timestamps stop, and the calendar goes on.</summary>
public sealed class PausableTime(TimeProvider source) : TimeProvider
{
    private readonly Lock _change = new();
    private long _lost;
    private long? _heldAt;

    public override long TimestampFrequency => source.TimestampFrequency;

    public override TimeZoneInfo LocalTimeZone => source.LocalTimeZone;

    public override DateTimeOffset GetUtcNow() => source.GetUtcNow();

    public override long GetTimestamp()
    {
        lock (_change)
            return (_heldAt ?? source.GetTimestamp()) - _lost;
    }

    public void Hold()
    {
        lock (_change)
            _heldAt ??= source.GetTimestamp();
    }

    public void Release()
    {
        lock (_change)
        {
            _lost += source.GetTimestamp() - _heldAt ?? 0;
            _heldAt = null;
        }
    }
}
