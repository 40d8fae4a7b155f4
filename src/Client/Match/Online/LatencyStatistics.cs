using System.Text;

namespace Kiv.Client.Match;

/// <summary>The latency of the messages in about one minute of a match.</summary>
/// <param name="StartTimestamp">The server's time, in seconds since 1970.</param>
public readonly record struct StLatencyData(long StartTimestamp, int MinDiffMs, int MaxDiffMs, long SumDiffMs, uint TotalCount, float DurationSec)
{
    /// <summary>
    /// Converts the values for the server. If the smallest latency is negative, the two clocks differ, so all values are shifted until it
    /// is 0.
    /// </summary>
    public PbLatencyStat ToRecord()
    {
        var shift = Math.Max(0, -MinDiffMs);
        return new()
        {
            start_ts = (uint)StartTimestamp, duration_sec = (int)DurationSec,
            min_ms = MinDiffMs + shift, max_ms = MaxDiffMs + shift, avg_ms = (int)((SumDiffMs + shift * TotalCount) / TotalCount),
        };
    }
}

/// <summary>The connection statistics that are sent to the server when the player leaves a match.</summary>
public class LatencyStatistics
{
    private const int WindowInSec = 60;

    private StLatencyData? _open;

    /// <summary>The finished time windows, the oldest first.</summary>
    public List<StLatencyData> LatencyDataList { get; } = [];

    private static long Now => ServerTime.UtcNow.ToTimestamp();

    public virtual void AddDiffMs(int diffMs, uint serverTimestamp)
    {
        if (Now - _open?.StartTimestamp >= WindowInSec)
            StopStatistics();
        var window = _open ?? new(Now, diffMs, diffMs, 0, 0, 0);
        _open = window with
        {
            MinDiffMs = Math.Min(window.MinDiffMs, diffMs), MaxDiffMs = Math.Max(window.MaxDiffMs, diffMs),
            SumDiffMs = window.SumDiffMs + diffMs, TotalCount = window.TotalCount + 1,
        };
    }

    public void StopStatistics()
    {
        if (_open is { } window)
            LatencyDataList.Add(window with { DurationSec = Now - window.StartTimestamp });
        _open = null;
    }

    /// <summary>Ends the current time window and returns one line for each window. Meant for developers.</summary>
    public string PrintAllData()
    {
        StopStatistics();
        var text = new StringBuilder($"[LatencyStatistics] {GetType().Name}\n");
        AppendResultData(text);
        return text.ToString();
    }

    protected virtual void AppendResultData(StringBuilder text)
    {
        foreach (var window in LatencyDataList)
            text.Append($"Min {window.MinDiffMs} Max {window.MaxDiffMs} Mean {window.ToRecord().avg_ms} Count {window.TotalCount}\n");
    }
}

/// <summary>Measures the latency of UDP messages. Messages that arrive twice or in the wrong order are not counted.</summary>
public sealed class UDPLatencyStatistics : LatencyStatistics
{
    private uint _lastServerTimestamp;
    private uint _totalRecvCount;

    public override void AddDiffMs(int diffMs, uint serverTimestamp)
    {
        _totalRecvCount++;
        if (serverTimestamp <= _lastServerTimestamp)
            return;
        _lastServerTimestamp = serverTimestamp;
        base.AddDiffMs(diffMs, serverTimestamp);
    }

    protected override void AppendResultData(StringBuilder text)
    {
        text.Append($"RecvUDPTotalCount {_totalRecvCount}\n");
        base.AppendResultData(text);
    }
}

public static class LatencyStatisticsHelper
{
    public static void AppendLatencyStatData(IEnumerable<StLatencyData> windows, List<PbLatencyStat> records) =>
        records.AddRange(windows.Select(window => window.ToRecord()));
}
