using System.Diagnostics;

namespace Kiv.Common;

/// <summary>A clock that never runs backwards; only differences carry meaning.</summary>
public static class MonotonicClock
{
    /// <summary>Where the clock reads the time; tests put their own here.</summary>
    public static TimeProvider Source { get; set; } = TimeProvider.System;

    public static double CurrentSeconds => Source.GetTimestamp() / (double)Source.TimestampFrequency;

    public static long CurrentMilliseconds => (long)(CurrentSeconds * 1000);
}

/// <summary>Real time since the program started, with parts of a millisecond.</summary>
public static class Uptime
{
    private static readonly long _start = Stopwatch.GetTimestamp();

    public static double ElapsedSeconds => Stopwatch.GetElapsedTime(_start).TotalSeconds;

    public static double ElapsedMiliseconds => Stopwatch.GetElapsedTime(_start).TotalMilliseconds;
}

/// <summary>The game server's clock: the time it last told, carried on by the monotonic clock.</summary>
public static class ServerTime
{
    private static DateTime _marked = DateTime.UtcNow;
    private static double _markedAt = MonotonicClock.CurrentSeconds;

    public static DateTime UtcNow => _marked.AddSeconds(MonotonicClock.CurrentSeconds - _markedAt);

    public static TimeSpan TimeZoneOffset { get; private set; }

    /// <summary>The time on the server's wall.</summary>
    public static DateTime Now => UtcNow + TimeZoneOffset;

    public static void SetCurrentUtcServerTime(DateTime utcNow)
    {
        _marked = utcNow;
        _markedAt = MonotonicClock.CurrentSeconds;
    }

    public static void SetTimeZoneOffset(double offsetInSec) => TimeZoneOffset = TimeSpan.FromSeconds(offsetInSec);
}
