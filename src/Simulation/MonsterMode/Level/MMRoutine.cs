namespace Kiv.Simulation.MonsterMode;

/// <summary>A coroutine that spans several steps. It yields the seconds to wait; 0 continues at once. It ends with its owner.</summary>
internal sealed class MMRoutine(MMGameLevel level, IEnumerable<float> waits, MMThing? owner)
{
    public const float NextStep = MMRun.StepTime;

    private readonly IEnumerator<float> _waits = waits.GetEnumerator();
    private int _dueTick;

    public bool IsDone { get; private set; }

    public void Stop() => IsDone = true;

    public void Advance()
    {
        IsDone |= owner is { IsGone: true };
        while (!IsDone && level.Tick >= _dueTick)
        {
            if (_waits.MoveNext())
                _dueTick = level.Tick + MMRun.ToSteps(_waits.Current);
            else
                IsDone = true;
        }
    }
}
