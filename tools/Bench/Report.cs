using System.Diagnostics;
using System.Globalization;

namespace Kiv.Bench;

/// <summary>Prints one line per figure: name, value, unit.</summary>
public sealed class Report
{
    public void Add(string name, double value, string unit) =>
        Console.WriteLine(string.Create(CultureInfo.InvariantCulture, $"{name} {value:0.###} {unit}"));

    /// <summary>The median time of one run in milliseconds, after one run to warm up.</summary>
    public static double MedianMs(int runs, Action run)
    {
        run();
        var times = new double[runs];
        for (var i = 0; i < runs; i++)
        {
            var start = Stopwatch.GetTimestamp();
            run();
            times[i] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }
        Array.Sort(times);
        return times[runs / 2];
    }

    /// <summary>The bytes that one run allocates on this thread, averaged over all runs.</summary>
    public static double AllocatedBytes(int runs, Action run)
    {
        run();
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < runs; i++)
            run();
        return (GC.GetAllocatedBytesForCurrentThread() - before) / (double)runs;
    }
}
