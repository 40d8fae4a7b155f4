namespace Kiv.Engine.Scene;

/// <summary>The time of a frame. It is read once when the frame begins and stands still until the next.</summary>
public sealed class Clock
{
    /// <summary>A frame never counts for more than this, so that nothing jumps after the process was held up.</summary>
    private const float LongestFrame = 0.1f;

    public const float FixedStep = 0.02f;

    private readonly TimeProvider _source;
    private readonly long _start;
    private readonly List<PauseHandle> _pauses = [];
    private TimeSpan _lastUptime;
    private float _unsteppedTime;

    internal Clock(TimeProvider source)
    {
        _source = source;
        _start = source.GetTimestamp();
    }

    /// <summary>Scaled seconds since the last frame; 0 while somebody holds a pause.</summary>
    public float Delta { get; private set; }

    public float UnscaledDelta { get; private set; }

    /// <summary>Scaled seconds since the start.</summary>
    public double Time { get; private set; }

    public double UnscaledTime { get; private set; }
    public long Frame { get; private set; }

    /// <summary>How fast scaled time runs: 1 is real time.</summary>
    public float Scale { get; set; } = 1;

    public bool IsPaused => _pauses.Count > 0;

    /// <summary>Exact time since the start of the host, now and not at the start of the frame. It never runs backwards.</summary>
    public TimeSpan Uptime => _source.GetElapsedTime(_start);

    /// <summary>The calendar's time, which also runs while the machine sleeps.</summary>
    public DateTime UtcNow => _source.GetUtcNow().UtcDateTime;

    /// <summary>Stops scaled time until the handle is disposed. Several holders may pause at once.</summary>
    public IDisposable Pause()
    {
        var handle = new PauseHandle(this);
        _pauses.Add(handle);
        return handle;
    }

    internal void BeginFrame()
    {
        var uptime = Uptime;
        UnscaledDelta = Math.Min((float)(uptime - _lastUptime).TotalSeconds, LongestFrame);
        _lastUptime = uptime;
        Delta = IsPaused ? 0 : UnscaledDelta * Math.Max(Scale, 0);
        Time += Delta;
        UnscaledTime += UnscaledDelta;
        _unsteppedTime += Delta;
        Frame++;
    }

    internal bool TakeFixedStep()
    {
        if (_unsteppedTime < FixedStep)
            return false;
        _unsteppedTime -= FixedStep;
        return true;
    }

    private sealed class PauseHandle(Clock clock) : IDisposable
    {
        public void Dispose() => clock._pauses.Remove(this);
    }
}

/// <summary>A time source that tests and recordings step by hand.</summary>
public sealed class SteppedTime : TimeProvider
{
    private long _ticks;

    public override long TimestampFrequency => TimeSpan.TicksPerSecond;
    public override long GetTimestamp() => _ticks;
    public override DateTimeOffset GetUtcNow() => DateTimeOffset.UnixEpoch.AddTicks(_ticks);
    public void Advance(TimeSpan time) => _ticks += time.Ticks;
}
