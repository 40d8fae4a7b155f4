namespace Kiv.Client.Net;

public enum EWallclockTimeType
{
    /// <summary>A time that is never earlier than the server's clock.</summary>
    kTimelineEnsured = 1,

    /// <summary>A time that is corrected by half the round trip.</summary>
    kApproximatedTimeWithLatency,
}

/// <summary>One reading of the server's clock.</summary>
/// <param name="AppliedUptime">The uptime in seconds at which the client sent the probe.</param>
public readonly record struct StServerWallclock(
    bool IsValid, bool IsQualifiedSample, float RoundTripTimeInSec, long ReceivedTimestampInMs, double AppliedUptime)
{
    public double ElapsedTimeInSecFromUpdate => Host.Current.Clock.Uptime.TotalSeconds - AppliedUptime;

    public long TimelineEsuredNowInMs => ReceivedTimestampInMs + (long)(ElapsedTimeInSecFromUpdate * 1000);

    public long ApproximatedNowInMs => TimelineEsuredNowInMs - (long)(RoundTripTimeInSec * 0.5f * 1000);

    public override string ToString() =>
        $"[StServerWallclock] Rcv: {ReceivedTimestampInMs}, Elapsed: {ElapsedTimeInSecFromUpdate}, Rtt: {RoundTripTimeInSec}, "
        + $"ensuredtime: {DateTime.UnixEpoch.AddMilliseconds(TimelineEsuredNowInMs)}, approxtime: {ApproximatedNowInMs}";
}

/// <summary>Measures how regularly the replies to a series of clock probes arrive. Used for diagnostics only.</summary>
public sealed class WallClockSyncAnalyzer
{
    public const int SAMPLE_COUNT = 10;

    private readonly Dictionary<long, (int Expected, List<double> Arrivals)> _polling = [];
    private readonly Queue<double> _recentAverages = new();

    public double? MinDelta { get; private set; }
    public double? MaxDelta { get; private set; }
    public int TotalSentTime { get; private set; }

    public double DeltaAverageInRecent => _recentAverages.DefaultIfEmpty().Average();

    public int GetRemainingPairs() => _polling.Count;

    public void Push(long sentTime, int count)
    {
        var (expected, arrivals) = _polling.GetValueOrDefault(sentTime, (0, []));
        _polling[sentTime] = (expected + count, arrivals);
        TotalSentTime += count;
    }

    public void TryComplete(long sentTime, double uptime)
    {
        if (!_polling.TryGetValue(sentTime, out var burst))
            return;
        burst.Arrivals.Add(uptime);
        if (burst.Arrivals.Count < burst.Expected)
            return;
        _polling.Remove(sentTime);
        var gaps = burst.Arrivals.Zip(burst.Arrivals.Skip(1), (first, second) => second - first).DefaultIfEmpty().ToArray();
        MinDelta = Math.Min(MinDelta ?? double.MaxValue, gaps.Min());
        MaxDelta = Math.Max(MaxDelta ?? 0, gaps.Max());
        _recentAverages.Enqueue(gaps.Average());
        if (_recentAverages.Count > SAMPLE_COUNT)
            _recentAverages.Dequeue();
    }

    public void Clear() => _polling.Clear();
}
