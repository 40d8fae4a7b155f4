namespace Kiv.Simulation.MonsterMode;

/// <summary>
/// Something that happens over several steps. The routine yields how many seconds to wait; with 0 it goes on at once.
/// It ends when its owner is gone.
/// </summary>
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
