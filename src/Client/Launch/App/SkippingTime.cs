using System.Runtime.InteropServices;

namespace Kiv.Client.Launch;

/// <summary>
/// The time of the system, which can be told to jump ahead. Its calendar goes on from that of the start, so that the game doesn't take it for
/// a long sleep when the computer's clock is set.
/// </summary>
public sealed partial class SkippingTime : TimeProvider
{
    // The clocks that also run while the machine sleeps. The usual timestamps do so on Windows only.
    private const int LinuxBootTime = 7, MacMonotonic = 6;

    private readonly DateTimeOffset _start = System.GetUtcNow();
    private readonly TimeSpan _startedAt = ReadSleeplessClock();
    private long _skipped;

    public override long GetTimestamp() => base.GetTimestamp() + _skipped;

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
