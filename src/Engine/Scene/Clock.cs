namespace Kiv.Engine.Scene;

/// <summary>The time of the current frame. It is read once at the start of the frame, and doesn't change until the next one.</summary>
public sealed class Clock
{
    /// <summary>The longest time in seconds that a frame can count for. It prevents sudden jumps after the program was blocked.</summary>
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

    /// <summary>The seconds since the last frame, multiplied by <see cref="Scale"/>. It is 0 during a pause.</summary>
    public float Delta { get; private set; }

    public float UnscaledDelta { get; private set; }

    /// <summary>The sum of all <see cref="Delta"/> since the start.</summary>
    public double Time { get; private set; }

    public double UnscaledTime { get; private set; }
    public long Frame { get; private set; }

    /// <summary>The speed of the scaled time. 1 is real time.</summary>
    public float Scale { get; set; } = 1;

    public bool IsPaused => _pauses.Count > 0;

    /// <summary>The exact time since the host started, and not just that of the current frame. It never runs backwards.</summary>
    public TimeSpan Uptime => _source.GetElapsedTime(_start);

    /// <summary>The current date and time, which also advances while the computer sleeps.</summary>
    public DateTime UtcNow => _source.GetUtcNow().UtcDateTime;

    /// <summary>
    /// Stops the scaled time until the returned object is disposed. If there are several pauses at once, the time stops until all have
    /// ended.
    /// </summary>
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

/// <summary>A time source that advances only when a test or recording tells it to.</summary>
public sealed class SteppedTime : TimeProvider
{
    private long _ticks;

    public override long TimestampFrequency => TimeSpan.TicksPerSecond;
    public override long GetTimestamp() => _ticks;
    public override DateTimeOffset GetUtcNow() => DateTimeOffset.UnixEpoch.AddTicks(_ticks);
    public void Advance(TimeSpan time) => _ticks += time.Ticks;
}
