/*
 * Times the first load of the tables from the project's folder, and then the median of 20 further
 * runs of the loader. The first load must stay ahead of these runs, which need its result.
 */
using System.Diagnostics;
using Kiv.Common;
using Kiv.Tables;

namespace Kiv.Bench;

internal static class TableBench
{
    [Bench("tables")]
    private static void Load(Report report)
    {
        var loader = DataTableLoader.Instance;

        // Players wait for this first load, which also prepares the serializer.
        var start = Stopwatch.GetTimestamp();
        GameTables.Load(FolderTextSource.OfProject());
        report.Add("tables.first_load_ms", Stopwatch.GetElapsedTime(start).TotalMilliseconds, "ms");
        report.Add("tables.load_ms", Report.MedianMs(20, loader.Initialized), "ms");
        report.Add("tables.count", loader.Tables.Count, "tables");
    }
}
