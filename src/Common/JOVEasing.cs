/*
 * Calculates eased values for animations. A caller picks a function by enum value or by name and
 * calls it with the time so far, the start value, the total change and the duration. "In"
 * functions start slowly, "Out" functions end slowly, and "InOut" functions join both at half the
 * duration. The functions keep no state and don't limit the time, so the caller has to keep it
 * between 0 and the duration. Power curves and elastic curves share the private helpers at the
 * end.
 */
namespace Kiv.Common;

/// <summary>Returns a value that changes over time. It starts at "begin" and has changed by "change" at the end of the duration.</summary>
public delegate float JOVInterpoatorDelegate(float time, float begin, float change, float duration);

/// <summary>
/// The numbers are indexes into the function table of JOVEasing, so a new entry needs its function
/// at the same place there. GetFunctionByName reads these names, so renaming one breaks texts that
/// contain it.
/// </summary>
public enum EJOVEasingType
{
    kLinear,
    kBackIn,
    kBackOut,
    kBackInOut,
    kBounceIn,
    kBounceOut,
    kBounceInOut,
    kCircularIn,
    kCircularOut,
    kCircularInOut,
    kCubicIn,
    kCubicOut,
    kCubicInOut,
    kElasticIn,
    kElasticOut,
    kElasticInOut,
    kElasticPunch,
    kExponentalIn,
    kExponentalOut,
    kExponentalInOut,
    kQuadraticIn,
    kQuadraticOut,
    kQuadraticInOut,
    kQuarticIn,
    kQuarticOut,
    kQuarticInOut,
    kQuinticIn,
    kQuinticOut,
    kQuinticInOut,
    kSinusoidalIn,
    kSinusoidalOut,
    kSinusoidalInOut,
}

/// <summary>Functions by which a value can speed up and slow down while it changes.</summary>
public static class JOVEasing
{
    // In the same order as in <see cref="EJOVEasingType"/>.
    private static readonly JOVInterpoatorDelegate[] Functions =
    [
        Linear, BackIn, BackOut, BackInOut, BounceIn, BounceOut, BounceInOut, CircularIn, CircularOut, CircularInOut,
        CubicIn, CubicOut, CubicInOut, ElasticIn, ElasticOut, ElasticInOut, ElasticPunch,
        ExponentalIn, ExponentalOut, ExponentalInOut, QuadraticIn, QuadraticOut, QuadraticInOut,
        QuarticIn, QuarticOut, QuarticInOut, QuinticIn, QuinticOut, QuinticInOut,
        SinusoidalIn, SinusoidalOut, SinusoidalInOut,
    ];

    /// <summary>
    /// The cast turns negative numbers into huge ones, so one comparison covers both ends: -1
    /// becomes 4294967295.
    /// </summary>
    public static JOVInterpoatorDelegate GetFunctionByType(EJOVEasingType type) =>
        (uint)type < (uint)Functions.Length
            ? Functions[(int)type]
            : throw new ArgumentException($"{(int)type} is unexpected pType");

    /// <summary>
    /// The name needs its "k" and exact case. Parse also accepts digits, so "2" gives BackOut, and
    /// a number out of range is rejected by GetFunctionByType.
    /// </summary>
    public static JOVInterpoatorDelegate GetFunctionByName(string typeName) =>
        GetFunctionByType(Enum.Parse<EJOVEasingType>(typeName));

    /// <summary>Returns the eased value of a number between 0 and 1.</summary>
    public static float Filter01(EJOVEasingType type, float factor) => GetFunctionByType(type)(factor, 0, 1, 1);

    public static float Linear(float t, float b, float c, float d) => c * t / d + b;

    /// <summary>
    /// First moves backwards: at half time the value is about b - 0.088c. The two factors differ by
    /// exactly 1, so the curve ends at b + c.
    /// </summary>
    public static float BackIn(float t, float b, float c, float d)
    {
        var x = t / d;
        return c * x * x * (2.70158f * x - 1.70158f) + b;
    }

    /// <summary>
    /// BackIn reversed. It overshoots the target, with about b + 1.088c at half time, and then
    /// returns.
    /// </summary>
    public static float BackOut(float t, float b, float c, float d)
    {
        var y = t / d - 1;
        return c * (y * y * (2.70158f * y + 1.70158f) + 1) + b;
    }

    public static float BackInOut(float t, float b, float c, float d)
    {
        // h runs from 0 to 2, with 1 at half time. The other InOut functions with an h split the
        // time in the same way.
        var h = t / (d / 2);
        if (h < 1)
            return c / 2 * (h * h * (3.5949094f * h - 2.5949094f)) + b;
        // Now h runs from -1 to 0, so the second half ends at b + c.
        h -= 2;
        return c / 2 * (h * h * (3.5949094f * h + 2.5949094f) + 2) + b;
    }

    /// <summary>
    /// Plays BounceOut backwards. It passes 0 as the start, because b is added here and would
    /// otherwise be subtracted, too.
    /// </summary>
    public static float BounceIn(float t, float b, float c, float d) => c - BounceOut(d - t, 0, c, d) + b;

    public static float BounceOut(float t, float b, float c, float d)
    {
        var x = t / d;
        // Four parabolas, which meet at the full change. Each case tests only its upper limit, so
        // their order matters. The low points between the bounces are 0.75, 0.9375 and 0.984375 of
        // the change.
        return c * (x switch
        {
            _ when x < 1 / 2.75 => 7.5625f * x * x,
            _ when x < 2 / 2.75 => 7.5625f * (x - 0.54545456f) * (x - 0.54545456f) + 0.75f,
            _ when x < 2.5 / 2.75 => 7.5625f * (x - 0.8181818f) * (x - 0.8181818f) + 0.9375f,
            _ => 7.5625f * (x - 0.95454544f) * (x - 0.95454544f) + 0.984375f,
        }) + b;
    }

    /// <summary>
    /// Each half runs a whole bounce at double speed and half height. At t = 0.75d, BounceOut gets
    /// d / 2 and returns 0.765625c, so the result is b + 0.8828125c.
    /// </summary>
    public static float BounceInOut(float t, float b, float c, float d) =>
        t < d / 2
            ? BounceIn(t * 2, 0, c, d) * 0.5f + b
            : BounceOut(t * 2 - d, 0, c, d) * 0.5f + c * 0.5f + b;

    /// <summary>
    /// Follows a quarter circle: x = 0.6 gives 1 - 0.8 = 0.2 of the change. If the time exceeds the
    /// duration, the root is NaN.
    /// </summary>
    public static float CircularIn(float t, float b, float c, float d)
    {
        var x = t / d;
        return -c * (MathF.Sqrt(1 - x * x) - 1) + b;
    }

    public static float CircularOut(float t, float b, float c, float d)
    {
        var y = t / d - 1;
        return c * MathF.Sqrt(1 - y * y) + b;
    }

    public static float CircularInOut(float t, float b, float c, float d)
    {
        var h = t / (d / 2);
        if (h < 1)
            return -c / 2 * (MathF.Sqrt(1 - h * h) - 1) + b;
        h -= 2;
        return c / 2 * (MathF.Sqrt(1 - h * h) + 1) + b;
    }

    public static float CubicIn(float t, float b, float c, float d) => PowerIn(t, b, c, d, 3);

    public static float CubicOut(float t, float b, float c, float d) => PowerOut(t, b, c, d, 3);

    public static float CubicInOut(float t, float b, float c, float d) => PowerInOut(t, b, c, d, 3);

    public static float ElasticIn(float t, float b, float c, float d)
    {
        // The formula alone would start at about b - 0.0005c, so the exact start is returned here.
        if (t == 0)
            return b;
        var x = t / d;
        if (x == 1)
            return b + c;
        return b - (float)Swing(x - 1, 10 * (x - 1), c, d, d * 0.3f);
    }

    public static float ElasticOut(float t, float b, float c, float d)
    {
        if (t == 0)
            return b;
        var x = t / d;
        // Here the end needs the exact value, because the swing has not quite died down and would
        // leave about 0.0005c.
        if (x == 1)
            return b + c;
        return (float)(Swing(x, -10 * x, c, d, d * 0.3f) + c + b);
    }

    public static float ElasticInOut(float t, float b, float c, float d)
    {
        if (t == 0)
            return b;
        var h = t / (d / 2);
        if (h == 2)
            return b + c;
        // At h = 1, Swing returns -c, so both branches give b + c / 2 and join without a jump.
        var period = d * 0.45000002f;
        return h < 1
            ? (float)(-0.5 * Swing(h - 1, 10 * (h - 1), c, d, period)) + b
            : (float)(0.5 * Swing(h - 1, -10 * (h - 1), c, d, period) + c + b);
    }

    /// <summary>Returns a value that swings round 0, less and less. The start value is not added.</summary>
    public static float ElasticPunch(float t, float b, float c, float d)
    {
        // One swing takes 0.3 of the duration, so there are a little more than three. The first
        // peak is near 0.6c. At x = 1 the formula would leave about 0.0008c, hence the exact 0.
        var x = t / d;
        return t == 0 || x == 1 ? 0 : c * MathF.Pow(2, -10 * x) * MathF.Sin(x * MathF.Tau / 0.3f);
    }

    /// <summary>
    /// Without the test for 0, the curve would start at b + c / 1024.
    /// </summary>
    public static float ExponentalIn(float t, float b, float c, float d) =>
        t == 0 ? b : c * (float)Math.Pow(2, 10 * (t / d - 1)) + b;

    /// <summary>
    /// The power never reaches 0, so without the test the end would miss the target by c / 1024.
    /// </summary>
    public static float ExponentalOut(float t, float b, float c, float d) =>
        t == d ? b + c : c * (float)(1 - Math.Pow(2, -10 * t / d)) + b;

    public static float ExponentalInOut(float t, float b, float c, float d)
    {
        if (t == 0)
            return b;
        if (t == d)
            return b + c;
        var h = t / (d / 2);
        return h < 1
            ? c / 2 * (float)Math.Pow(2, 10 * (h - 1)) + b
            : c / 2 * (float)(2 - Math.Pow(2, -10 * (h - 1))) + b;
    }

    public static float QuadraticIn(float t, float b, float c, float d) => PowerIn(t, b, c, d, 2);

    public static float QuadraticOut(float t, float b, float c, float d)
    {
        var x = t / d;
        return -c * x * (x - 2) + b;
    }

    public static float QuadraticInOut(float t, float b, float c, float d)
    {
        var h = t / (d / 2);
        if (h < 1)
            return c / 2 * h * h + b;
        // Only 1 is subtracted here, so h runs from 0 to 1 and the bracket from -1 to -2. That
        // leads from c / 2 to c.
        h--;
        return -c / 2 * (h * (h - 2) - 1) + b;
    }

    public static float QuarticIn(float t, float b, float c, float d) => PowerIn(t, b, c, d, 4);

    public static float QuarticOut(float t, float b, float c, float d) => PowerOut(t, b, c, d, 4);

    public static float QuarticInOut(float t, float b, float c, float d) => PowerInOut(t, b, c, d, 4);

    public static float QuinticIn(float t, float b, float c, float d) => PowerIn(t, b, c, d, 5);

    public static float QuinticOut(float t, float b, float c, float d) => PowerOut(t, b, c, d, 5);

    public static float QuinticInOut(float t, float b, float c, float d) => PowerInOut(t, b, c, d, 5);

    public static float SinusoidalIn(float t, float b, float c, float d) =>
        c - c * (float)Math.Cos(t / d * (Math.PI / 2)) + b;

    public static float SinusoidalOut(float t, float b, float c, float d) =>
        c * (float)Math.Sin(t / d * (Math.PI / 2)) + b;

    public static float SinusoidalInOut(float t, float b, float c, float d) =>
        -c / 2 * ((float)Math.Cos(Math.PI * t / d) - 1) + b;

    /// <summary>
    /// "at" is a time in units of the duration. The shift by a quarter period makes the sine -1 at
    /// time 0, so with exponent 0 the result is -c. The elastic functions rely on this to meet
    /// their start, middle or end value.
    /// </summary>
    private static double Swing(float at, float exponent, float c, float d, float period) =>
        c * Math.Pow(2, exponent) * Math.Sin((at * d - period / 4) * Math.Tau / period);

    private static float PowerIn(float t, float b, float c, float d, int power) => c * Power(t / d, power) + b;

    /// <summary>
    /// The base runs from -1 to 0. An even power loses the minus sign, so that branch flips the
    /// curve. At half time, power 3 gives 1 - 0.125 = 0.875 of the change, and power 4 gives 1 -
    /// 0.0625 = 0.9375.
    /// </summary>
    private static float PowerOut(float t, float b, float c, float d, int power) =>
        power % 2 == 0 ? -c * (Power(t / d - 1, power) - 1) + b : c * (Power(t / d - 1, power) + 1) + b;

    private static float PowerInOut(float t, float b, float c, float d, int power)
    {
        var h = t / (d / 2);
        if (h < 1)
            return c / 2 * Power(h, power) + b;
        // The sign matters as in PowerOut. At t = 0.75d, h - 2 is -0.5, so power 3 gives (2 -
        // 0.125) / 2 = 0.9375 of the change.
        return power % 2 == 0 ? -c / 2 * (Power(h - 2, power) - 2) + b : c / 2 * (Power(h - 2, power) + 2) + b;
    }

    /// <summary>
    /// Multiplies power - 1 times, so the power must be at least 1. For 0 it would return x and not
    /// 1.
    /// </summary>
    private static float Power(float x, int power)
    {
        var result = x;
        for (var i = 1; i < power; i++)
            result *= x;
        return result;
    }
}
