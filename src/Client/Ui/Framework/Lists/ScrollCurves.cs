namespace Kiv.Client.Ui;

/// <summary>
/// The curves by which a scroll position can change over time. After the first three they come in groups of three: in, out and both.
/// </summary>
public enum ETweenType
{
    kImmediate,
    kLinear,
    kSpring,
    kEaseInQuad,
    kEaseOutQuad,
    kEaseInOutQuad,
    kEaseInCubic,
    kEaseOutCubic,
    kEaseInOutCubic,
    kEaseInQuart,
    kEaseOutQuart,
    kEaseInOutQuart,
    kEaseInQuint,
    kEaseOutQuint,
    kEaseInOutQuint,
    kEaseInSine,
    kEaseOutSine,
    kEaseInOutSine,
    kEaseInExpo,
    kEaseOutExpo,
    kEaseInOutExpo,
    kEaseInCirc,
    kEaseOutCirc,
    kEaseInOutCirc,
    kEaseInBounce,
    kEaseOutBounce,
    kEaseInOutBounce,
    kEaseInBack,
    kEaseOutBack,
    kEaseInOutBack,
    kEaseInElastic,
    kEaseOutElastic,
    kEaseInOutElastic,
}

public static class ScrollCurves
{
    /// <summary>Returns the value between start and end at a progress from 0 to 1.</summary>
    public static float Evaluate(ETweenType type, float start, float end, float progress) =>
        start + (end - start) * Evaluate(type, progress);

    private static float Evaluate(ETweenType type, float t)
    {
        switch (type)
        {
            case <= ETweenType.kLinear:
                return Math.Clamp(t, 0, 1);
            case ETweenType.kSpring:
                t = Math.Clamp(t, 0, 1);
                return (MathF.Sin(t * MathF.PI * (0.2f + 2.5f * t * t * t)) * MathF.Pow(1 - t, 2.2f) + t) * (1 + 1.2f * (1 - t));
        }
        var (family, side) = Math.DivRem(type - ETweenType.kEaseInQuad, 3);
        if (side == 0)
            return In(family, t, 1);
        if (side == 1)
            return 1 - In(family, 1 - t, 1);
        // The first half is the "in" curve, and the second half is the same curve reversed.
        return t < 0.5f ? In(family, 2 * t, 1.525f) / 2 : 1 - In(family, 2 - 2 * t, 1.525f) / 2;
    }

    private static float In(int family, float t, float swing) => family switch
    {
        0 => t * t,
        1 => t * t * t,
        2 => t * t * t * t,
        3 => t * t * t * t * t,
        4 => 1 - MathF.Cos(t * MathF.PI / 2),
        5 => MathF.Pow(2, 10 * (t - 1)),
        6 => 1 - MathF.Sqrt(1 - t * t),
        7 => 1 - Bounce(1 - t),
        8 => t * t * ((1.70158f * swing + 1) * t - 1.70158f * swing),
        _ => t is 0 or 1 ? t : -MathF.Pow(2, 10 * (t - 1)) * MathF.Sin((t - 1.075f) * MathF.Tau / 0.3f),
    };

    private static float Bounce(float t) => t switch
    {
        < 1 / 2.75f => 7.5625f * t * t,
        < 2 / 2.75f => 7.5625f * (t - 1.5f / 2.75f) * (t - 1.5f / 2.75f) + 0.75f,
        < 2.5f / 2.75f => 7.5625f * (t - 2.25f / 2.75f) * (t - 2.25f / 2.75f) + 0.9375f,
        _ => 7.5625f * (t - 2.625f / 2.75f) * (t - 2.625f / 2.75f) + 0.984375f,
    };
}
