using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Kiv.Bench;

internal static partial class ThreadTime
{
    private const int ThreadClock = 3;

    /// <summary>The CPU time of this thread in milliseconds. Other programs on the machine don't affect it.</summary>
    public static double Now
    {
        get
        {
            if (!OperatingSystem.IsLinux())
                return Stopwatch.GetTimestamp() * 1000.0 / Stopwatch.Frequency;
            Span<long> now = stackalloc long[2];
            _ = GetTime(ThreadClock, now);
            return now[0] * 1000.0 + now[1] / 1e6;
        }
    }

    [LibraryImport("libc", EntryPoint = "clock_gettime")]
    private static partial int GetTime(int clock, Span<long> secondsAndNanoseconds);
}
