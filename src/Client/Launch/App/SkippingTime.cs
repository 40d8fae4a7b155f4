using System.Runtime.InteropServices;

namespace Kiv.Client.Launch;

/// <summary>
/// The system's time, which can also jump ahead. The calendar time is computed from the program's start, so a change of the computer's
/// clock doesn't look like a long sleep.
/// </summary>
public sealed partial class SkippingTime : TimeProvider
{
    // The client and its own server share this clock, so both leave out the same time after a sleep. The timer reads it even while no frame
    // runs.
    private static readonly AwakeTime Awake = new(System);
    private static readonly Timer Reading = new(static _ => Awake.GetTimestamp(), null, 1000, 1000);

    // The numbers of the clocks that also run while the computer sleeps. The usual timestamps do this only on Windows.
    private const int LinuxBootTime = 7, MacMonotonic = 6;

    private readonly DateTimeOffset _start = System.GetUtcNow();
    private readonly TimeSpan _startedAt = ReadSleeplessClock();
    private long _skipped;

    public override long GetTimestamp() => Awake.GetTimestamp() + _skipped;

    public override DateTimeOffset GetUtcNow() => _start + (ReadSleeplessClock() - _startedAt);

    public void Skip(double seconds) => _skipped += (long)(seconds * TimestampFrequency);

    private static TimeSpan ReadSleeplessClock()
    {
        if (OperatingSystem.IsWindows())
            return System.GetElapsedTime(0);
        _ = ReadClock(OperatingSystem.IsMacOS() ? MacMonotonic : LinuxBootTime, out var time);
        return TimeSpan.FromSeconds(time.Seconds) + TimeSpan.FromMicroseconds(time.Nanoseconds / 1000);
    }

    [LibraryImport("libc", EntryPoint = "clock_gettime")]
    private static partial int ReadClock(int clock, out Moment time);

    private readonly record struct Moment(nint Seconds, nint Nanoseconds);
}
