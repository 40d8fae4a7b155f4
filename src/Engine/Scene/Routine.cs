using System.Collections;

namespace Kiv.Engine.Scene;

/// <summary>
/// A method that runs over several frames, written as an iterator. It can yield null to continue in the next frame, a <see cref="Wait"/> to
/// wait for a condition, another routine to wait for its end, or an <see cref="IEnumerator"/> to run its steps first.
/// </summary>
public sealed class Routine
{
    private readonly Stack<IEnumerator> _steps = new();
    private readonly Host _host;
    private Wait? _wait;
    private Routine? _awaited;
    private bool _isStepping;

    internal Routine(Host host, IEnumerator steps)
    {
        _host = host;
        _steps.Push(steps);
    }

    public bool IsDone { get; private set; }

    /// <summary>The error that ended the routine, or null.</summary>
    public Exception? Error { get; private set; }

    internal bool WaitsForFrameEnd => !IsDone && _wait == Wait.FrameEnd;

    /// <summary>Ends the routine. Its `using` blocks are closed, the innermost one first.</summary>
    public void Stop()
    {
        if (IsDone)
            return;
        IsDone = true;
        // An iterator can't be disposed during its own step. In that case Step disposes it afterwards.
        if (!_isStepping)
            Close();
    }

    internal void Step()
    {
        if (IsDone || _awaited is { IsDone: false } || _wait is { } wait && !wait.IsOver(_host.Clock))
            return;
        _awaited = null;
        _wait = null;
        _isStepping = true;
        try
        {
            Advance();
        }
        catch (Exception error)
        {
            Error = error;
            IsDone = true;
            _host.Report(error);
        }
        _isStepping = false;
        if (IsDone)
            Close();
    }

    private void Advance()
    {
        while (!IsDone)
        {
            if (!_steps.Peek().MoveNext())
            {
                // When a nested part ends, the outer one continues in the same frame.
                (_steps.Pop() as IDisposable)?.Dispose();
                IsDone |= _steps.Count == 0;
                continue;
            }
            switch (_steps.Peek().Current)
            {
                case null:
                    return;
                case Wait wait:
                    _wait = wait.Begin(_host.Clock);
                    return;
                case Routine { IsDone: true }:
                    continue;
                case Routine routine:
                    _awaited = routine;
                    return;
                case IEnumerator nested:
                    _steps.Push(nested);
                    continue;
                case var other:
                    throw new InvalidOperationException($"A routine can't wait for a {other.GetType().Name}.");
            }
        }
    }

    private void Close()
    {
        while (_steps.TryPop(out var steps))
        {
            try
            {
                (steps as IDisposable)?.Dispose();
            }
            catch (Exception error)
            {
                _host.Report(error);
            }
        }
    }
}

/// <summary>A condition for which a routine can wait.</summary>
public abstract class Wait
{
    /// <summary>Continues after drawing, before destroyed objects are removed.</summary>
    public static Wait FrameEnd { get; } = new FrameEndWait();

    public static Wait Frames(int count) => new FrameWait(count);

    /// <summary>Waits for seconds of scaled time, which doesn't advance during a pause.</summary>
    public static Wait Seconds(float seconds) => new TimeWait(seconds, isScaled: true);

    public static Wait RealSeconds(float seconds) => new TimeWait(seconds, isScaled: false);

    /// <summary>Checks the condition once per frame, beginning with the next one.</summary>
    public static Wait Until(Func<bool> condition) => new ConditionWait(condition);

    /// <summary>Called when a routine yields this object. From then on, the routine checks the condition of the returned object.</summary>
    protected internal virtual Wait Begin(Clock clock) => this;

    protected internal abstract bool IsOver(Clock clock);

    private sealed class FrameEndWait : Wait
    {
        protected internal override bool IsOver(Clock clock) => true;
    }

    private sealed class FrameWait(int count) : Wait
    {
        private long _end;

        protected internal override Wait Begin(Clock clock)
        {
            _end = clock.Frame + count;
            return this;
        }

        protected internal override bool IsOver(Clock clock) => clock.Frame >= _end;
    }

    private sealed class TimeWait(float seconds, bool isScaled) : Wait
    {
        private double _end;

        protected internal override Wait Begin(Clock clock)
        {
            _end = Now(clock) + seconds;
            return this;
        }

        protected internal override bool IsOver(Clock clock) => Now(clock) >= _end;

        private double Now(Clock clock) => isScaled ? clock.Time : clock.UnscaledTime;
    }

    private sealed class ConditionWait(Func<bool> condition) : Wait
    {
        protected internal override bool IsOver(Clock clock) => condition();
    }
}

/// <summary>Runs all routines. Those that are started here don't depend on any object in the scene.</summary>
public sealed class RoutineRunner
{
    private readonly Host _host;
    private readonly List<Routine> _routines = [];

    internal RoutineRunner(Host host) => _host = host;

    /// <summary>Runs the first step at once, and then one step per frame.</summary>
    public Routine Start(IEnumerator steps)
    {
        var routine = new Routine(_host, steps);
        routine.Step();
        if (!routine.IsDone)
            _routines.Add(routine);
        return routine;
    }

    internal void Step()
    {
        // Routines that are added during this loop have already run their first step.
        var count = _routines.Count;
        for (var i = 0; i < count; i++)
            if (!_routines[i].WaitsForFrameEnd)
                _routines[i].Step();
        _routines.RemoveAll(static routine => routine.IsDone);
    }

    internal void StepFrameEnd()
    {
        var count = _routines.Count;
        for (var i = 0; i < count; i++)
            if (_routines[i].WaitsForFrameEnd)
                _routines[i].Step();
    }

    internal void StopAll()
    {
        foreach (var routine in _routines.ToArray())
            routine.Stop();
        _routines.Clear();
    }
}
