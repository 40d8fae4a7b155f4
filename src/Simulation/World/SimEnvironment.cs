namespace Kiv.Simulation.World;

/// <summary>
/// The clock, random numbers, delayed calls and log of a match. The clock advances only with the ticks, so a match without a window
/// goes exactly like one on screen.
/// </summary>
public sealed class SimEnvironment(ulong seed = 1)
{
    private readonly List<DelayedCall> _delayedCalls = [];

    public SimRandom Random { get; } = new(seed);

    /// <summary>Gets the errors of callbacks. They don't end the match.</summary>
    public Action<string, Exception?>? Log { get; set; }

    /// <summary>How many seconds the match has run since it was created. Unlike the match time, it always starts at 0.</summary>
    public float Uptime { get; private set; }

    /// <summary>The length of the present tick in seconds.</summary>
    public float FrameDelta { get; private set; }

    /// <summary>Runs the action after this many seconds, between two ticks.</summary>
    public void Delay(float seconds, Action action) => _delayedCalls.Add(new DelayedCall(Uptime + seconds, action));

    public void LogError(string message, Exception? error = null) => Log?.Invoke(message, error);

    internal void Advance(float timeDelta)
    {
        FrameDelta = timeDelta;
        Uptime += timeDelta;
        for (int i = 0; i < _delayedCalls.Count;)
        {
            if (_delayedCalls[i].DueAt > Uptime)
            {
                i++;
                continue;
            }
            var call = _delayedCalls[i];
            _delayedCalls.RemoveAt(i);
            call.Action();
        }
    }

    /// <summary>Called when the match ends, since delayed calls must not outlive it.</summary>
    internal void CancelDelayedCalls() => _delayedCalls.Clear();

    private readonly record struct DelayedCall(float DueAt, Action Action);
}
