namespace Kiv.Common;

/// <summary>A clock that never runs backwards; only differences carry meaning.</summary>
public static class MonotonicClock
{
    private static TimeProvider _source = TimeProvider.System;
    private static long _sourceStart = TimeProvider.System.GetTimestamp();
    private static double _secondsBefore;

    /// <summary>Where the clock reads the time: that of the running host. The clock goes on from where it stood.</summary>
    public static TimeProvider Source
    {
        get => _source;
        set => (_secondsBefore, _sourceStart, _source) = (CurrentSeconds, value.GetTimestamp(), value);
    }

    public static double CurrentSeconds => _secondsBefore + _source.GetElapsedTime(_sourceStart).TotalSeconds;

    public static long CurrentMilliseconds => (long)(CurrentSeconds * 1000);
}

/// <summary>Real time since the program started, with parts of a millisecond.</summary>
public static class Uptime
{
    public static double ElapsedSeconds => MonotonicClock.CurrentSeconds;

    public static double ElapsedMiliseconds => ElapsedSeconds * 1000;
}

/// <summary>The game server's clock: the time it last told, carried on by the monotonic clock.</summary>
public static class ServerTime
{
    private static DateTime _marked = DateTime.UtcNow;
    private static double _markedAt = MonotonicClock.CurrentSeconds;

    public static DateTime UtcNow => _marked.AddSeconds(MonotonicClock.CurrentSeconds - _markedAt);

    public static TimeSpan TimeZoneOffset { get; private set; }

    /// <summary>The time in the server's time zone, by which its days and weeks begin. Players are shown times by their own clock.</summary>
    public static DateTime LocalNow => UtcNow + TimeZoneOffset;

    /// <summary>The time left to one of the server's timestamps; negative once it has passed.</summary>
    public static TimeSpan Until(long timestamp) => DateTimeExtension.FromUtcTimestamp(timestamp) - UtcNow;

    public static TimeSpan Since(long timestamp) => -Until(timestamp);

    public static void SetCurrentUtcServerTime(DateTime utcNow)
    {
        _marked = utcNow;
        _markedAt = MonotonicClock.CurrentSeconds;
    }

    public static void SetTimeZoneOffset(double offsetInSec) => TimeZoneOffset = TimeSpan.FromSeconds(offsetInSec);
}

/// <summary>Its timestamps, by which matches and timers run, can be held. The calendar goes on.</summary>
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
