namespace Kiv.Client.Match;

/// <summary>
/// Returns how fast the picture of a player follows the real player. It is faster if the distance is large, and slower if the reported
/// player keeps stopping and turning.
/// </summary>
internal sealed class PursuitPace
{
    private const float FarFrom = 2;
    private const float SlowsFrom = 0.5f;
    private const float Fastest = 1.5f;
    private const float Stalled = 0.75f;
    private const float ChangeSeconds = 0.5f;

    // If a player starts or turns this often within this many seconds, the movement counts as stalled.
    private const int StallTurns = 6;
    private const float StallSeconds = 0.5f;

    private readonly Queue<float> _turns = [];
    private Gear _gear;
    private float _time;
    private float _changed;
    private float _from = 1;
    private float _ratio = 1;

    private enum Gear { Initial, Near, Far, Approaching, Stalling }

    public void Start() => (_gear, _ratio) = (Gear.Initial, 1);

    public void NoteTurn() => _turns.Enqueue(_time);

    public float Update(float delta, float behind, bool hasStopped)
    {
        while (_turns.TryPeek(out var turn) && turn + StallSeconds < _time)
            _turns.Dequeue();
        var gear = behind > FarFrom ? Gear.Far
            : behind < SlowsFrom && hasStopped ? Gear.Approaching
            : _turns.Count < StallTurns ? Gear.Near : Gear.Stalling;
        if (gear != _gear)
            (_gear, _from, _changed) = (gear, _ratio, _time);
        _time += delta;
        var wanted = gear switch { Gear.Far => Fastest, Gear.Approaching => 1, Gear.Stalling => Stalled, _ => 1 + (Fastest - 1) * behind / FarFrom };
        return _ratio = float.Lerp(_from, wanted, MathF.Min(1, (_time - _changed) / ChangeSeconds));
    }
}
