/*
 * Eases a number towards a target: To stores a change, and each Update advances it until its time
 * is up.
 */
namespace Kiv.Client.Match;

/// <summary>A size that changes smoothly.</summary>
public sealed class GrowingScale
{
    private (float From, float To, float Seconds, float Age, EJOVEasingType Easing)? _change;

    public float Value { get; private set; } = 1;

    /// <summary>
    /// Starts from the current value, so a call during a change causes no jump.
    /// </summary>
    public void To(float scale, float seconds, EJOVEasingType easing) => _change = (Value, scale, seconds, 0, easing);

    public void Update(float delta)
    {
        if (_change is not { } change)
            return;
        change.Age += delta;
        var isOver = change.Age >= change.Seconds;
        Value = isOver ? change.To : change.From + (change.To - change.From) * JOVEasing.Filter01(change.Easing, change.Age / change.Seconds);
        // The pattern copied the tuple, so the new age must be stored back.
        _change = isOver ? null : change;
    }
}
