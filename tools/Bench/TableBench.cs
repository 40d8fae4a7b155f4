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

        // The first load is the one a player waits for: it also sets the serializer up.
        var start = Stopwatch.GetTimestamp();
        GameTables.Load(FolderTextSource.OfProject());
        report.Add("tables.first_load_ms", Stopwatch.GetElapsedTime(start).TotalMilliseconds, "ms");
        report.Add("tables.load_ms", Report.MedianMs(20, loader.Initialized), "ms");
        report.Add("tables.count", loader.Tables.Count, "tables");
    }
}
