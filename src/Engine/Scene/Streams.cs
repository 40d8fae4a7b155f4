/*
 * Connects R3's streams to the frames of a host. HostFrames has the host call Run in one phase,
 * which steps the registered items and drops those that have ended. HostTime keeps timers in a
 * list and compares them with the clock's uptime, so they fire only during a call of Fire. Both
 * loops stop at the count taken at their start, so entries added by callbacks wait for the next
 * run.
 */
using R3;

namespace Kiv.Engine.Scene;

/// <summary>Frame streams that emit in one phase of the host's frame, in the order in which they were subscribed.</summary>
public sealed class HostFrames : FrameProvider
{
    private readonly Host _host;
    private readonly List<IFrameRunnerWorkItem> _items = [];

    public HostFrames(Host host, FramePhase phase)
    {
        _host = host;
        host.On(phase, Run);
    }

    public override long GetFrameCount() => _host.Clock.Frame;

    public override void Register(IFrameRunnerWorkItem callback) => _items.Add(callback);

    private void Run()
    {
        var count = _items.Count;
        var kept = 0;
        for (var i = 0; i < count; i++)
        {
            var item = _items[i];
            if (Step(item))
                _items[kept++] = item;
        }
        // Closes the gap before items registered during the loop. If 2 of 5 items end and 1 is
        // added, indices 3 and 4 go, and the new item moves from 5 to 3.
        _items.RemoveRange(kept, count - kept);
    }

    private bool Step(IFrameRunnerWorkItem item)
    {
        try
        {
            return item.MoveNext(_host.Clock.Frame);
        }
        catch (Exception error)
        {
            _host.Report(error);
            // An item that throws is dropped, and the others still run.
            return false;
        }
    }
}

/// <summary>The time source for streams. Their timers run on the main thread, once per frame, by the unscaled time.</summary>
internal sealed class HostTime(Host host) : TimeProvider
{
    private readonly List<HostTimer> _timers = [];

    public override long TimestampFrequency => TimeSpan.TicksPerSecond;

    public override long GetTimestamp() => host.Clock.Uptime.Ticks;

    public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period)
    {
        var timer = new HostTimer(this, () => callback(state));
        timer.Change(dueTime, period);
        return timer;
    }

    public void Fire()
    {
        var now = host.Clock.Uptime;
        var count = _timers.Count;
        for (var i = 0; i < count; i++)
            if (_timers[i].TakeDue(now))
                host.Guard(_timers[i], static timer => timer.Callback());
        _timers.RemoveAll(static timer => timer.IsOver);
    }

    private sealed class HostTimer(HostTime owner, Action callback) : ITimer
    {
        private TimeSpan? _due;
        private TimeSpan _period;

        public Action Callback { get; } = callback;
        public bool IsOver => _due == null;

        public bool Change(TimeSpan dueTime, TimeSpan period)
        {
            _due = dueTime == Timeout.InfiniteTimeSpan ? null : TimeSpan.FromTicks(owner.GetTimestamp()) + dueTime;
            _period = period;
            if (_due != null && !owner._timers.Contains(this))
                owner._timers.Add(this);
            return true;
        }

        public bool TakeDue(TimeSpan now)
        {
            if (_due == null || now < _due)
                return false;
            // Set before the callback runs, so that the callback can still change or dispose the
            // timer. Periods count from the due time, not from now: due at 1.0 s with a period of
            // 0.5 s, a timer taken at 1.2 s is next due at 1.5 s. Without a positive period it
            // ends.
            _due = _period > TimeSpan.Zero ? _due + _period : null;
            return true;
        }

        /// <summary>
        /// The timer stays listed until Fire's final cleanup, which keeps the indices of a running
        /// loop valid.
        /// </summary>
        public void Dispose() => _due = null;

        public ValueTask DisposeAsync()
        {
            Dispose();
            return ValueTask.CompletedTask;
        }
    }
}
