namespace Kiv.Simulation.World;

/// <summary>
/// What a match gets from outside: clocks, random numbers, delayed calls and log. All clocks advance
/// with the ticks of the match, so a match without a window runs exactly like one on screen.
/// </summary>
public sealed class SimEnvironment(ulong seed = 1)
{
    private readonly List<DelayedCall> _delayedCalls = [];

    public SimRandom Random { get; } = new(seed);

    /// <summary>Receives errors from callbacks; they don't end the match.</summary>
    public Action<string, Exception?>? Log { get; set; }

    /// <summary>Seconds since the match was made. Unlike the match time, no rule moves it.</summary>
    public float Uptime { get; private set; }

    /// <summary>Length of the running tick in seconds.</summary>
    public float FrameDelta { get; private set; }

    /// <summary>Runs the action between two ticks, once the seconds have passed.</summary>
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

    /// <summary>Delayed calls end with their match.</summary>
    internal void CancelDelayedCalls() => _delayedCalls.Clear();

    private readonly record struct DelayedCall(float DueAt, Action Action);
}
