using System.Collections;

namespace Kiv.Engine.Scene;

/// <summary>
/// Steps over frames, written as an iterator. It may yield null (go on next frame), a <see cref="Wait"/>,
/// another routine (go on when that has ended) or an <see cref="IEnumerator"/> (run it as part of this one).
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

    /// <summary>The error that ended the routine, if one did.</summary>
    public Exception? Error { get; private set; }

    internal bool WaitsForFrameEnd => !IsDone && _wait == Wait.FrameEnd;

    /// <summary>Ends the routine and closes its `using` blocks, the innermost first.</summary>
    public void Stop()
    {
        if (IsDone)
            return;
        IsDone = true;
        // An iterator can't be disposed from inside its own step: Step does it on the way out.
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
                // A nested part that ends lets its parent go on in the same frame.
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

/// <summary>What a routine can wait for.</summary>
public abstract class Wait
{
    /// <summary>Goes on after drawing, before destroyed objects are removed.</summary>
    public static Wait FrameEnd { get; } = new FrameEndWait();

    public static Wait Frames(int count) => new FrameWait(count);

    /// <summary>Seconds of scaled time: they stand still during a pause.</summary>
    public static Wait Seconds(float seconds) => new TimeWait(seconds, isScaled: true);

    public static Wait RealSeconds(float seconds) => new TimeWait(seconds, isScaled: false);

    /// <summary>Asked once a frame, for the first time in the next one.</summary>
    public static Wait Until(Func<bool> condition) => new ConditionWait(condition);

    /// <summary>Called when the routine yields this. Returns what to ask from now on.</summary>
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

/// <summary>Runs routines that no object's deactivation stops; those of components run here too.</summary>
public sealed class RoutineRunner
{
    private readonly Host _host;
    private readonly List<Routine> _routines = [];

    internal RoutineRunner(Host host) => _host = host;

    /// <summary>Runs the first step at once, then one each frame.</summary>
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
        // Routines started meanwhile have made their first step already.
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
