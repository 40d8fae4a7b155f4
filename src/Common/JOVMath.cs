using System.Globalization;
using System.Numerics;

namespace Kiv.Common;

public static class JOVMath
{
    public static int FloorToSec(int milliseconds) => milliseconds / 1000;

    public static float ToSec(int milliseconds) => milliseconds * 0.001f;

    /// <summary>Converts thousandths to percent.</summary>
    public static int FloorToPercentile(int perMille) => perMille / 10;

    public static float ToRatio(int perMille) => perMille * 0.001f;

    /// <summary>Writes a value into some of the bits. They have to be 0 before, and the value has to fit.</summary>
    public static void BitSet(ref ulong packed, uint value, int bitCount, int shift) => packed |= (ulong)value << shift;

    public static uint BitGet(ulong packed, int bitCount, int shift) => (uint)((packed >> shift) & ((1UL << bitCount) - 1));
}

/// <summary>Compares numbers. If they are almost equal, they count as equal.</summary>
public static class FloatUtil
{
    public static bool EQ(float a, float b) =>
        MathF.Abs(b - a) < MathF.Max(0.000001f * MathF.Max(MathF.Abs(a), MathF.Abs(b)), 8 * float.Epsilon);

    public static bool GTE(float a, float b) => a > b || EQ(a, b);

    public static bool LTE(float a, float b) => a < b || EQ(a, b);

    public static bool GT(float a, float b) => !LTE(a, b);

    public static bool LT(float a, float b) => !GTE(a, b);
}

public static class VectorUtil
{
    public static bool Approximate(Vector2 a, Vector2 b) => FloatUtil.EQ(a.X, b.X) && FloatUtil.EQ(a.Y, b.Y);

    public static bool Approximate2D(Vector3 a, Vector3 b) => Approximate(a.ToVector2(), b.ToVector2());

    /// <summary>Whether a position is on a board of this size.</summary>
    public static bool InArea(Vector2 position, int width, int height) =>
        position.X >= 0 && position.X < width && position.Y >= 0 && position.Y < height;

    /// <summary>Returns the angle in degrees, clockwise from up, from 0 to below 360. For a zero vector it is 90.</summary>
    public static float AngleFromUp(Vector2 vector)
    {
        var length = vector.Length();
        var cosine = length > 0.00001f ? vector.Y / length : 0;
        var angle = MathF.Acos(Math.Clamp(cosine, -1, 1)) * (180 / MathF.PI);
        return vector.X < 0 ? 360 - angle : angle;
    }

    public static Vector2 ToVector2(this Vector3 vector) => new(vector.X, vector.Y);

    /// <summary>Writes the vector for a log, such as "(1.5000,-2.0000)".</summary>
    public static string ToDetailString4(this Vector2 vector) => string.Create(CultureInfo.InvariantCulture, $"({vector.X:0.0000},{vector.Y:0.0000})");

    /// <inheritdoc cref="ToDetailString4"/>
    public static string ToDetailString8(this Vector2 vector) => string.Create(CultureInfo.InvariantCulture, $"({vector.X:0.00000000},{vector.Y:0.00000000})");

    /// <summary>
    /// Reads three numbers with commas between them. A part that isn't a number counts as 0. If there aren't exactly
    /// three parts, returns (0, 0, 0).
    /// </summary>
    public static Vector3 Parse(string? text)
    {
        var parts = text?.Split(',');
        return parts is { Length: 3 } ? new Vector3(Number(parts[0]), Number(parts[1]), Number(parts[2])) : default;
    }

    private static float Number(string text) =>
        float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var number) ? number : 0;
}

public static class NumericExtensions
{
    /// <summary>
    /// Shortens large numbers: 1234 becomes "1.2K", or "1,2K" in some languages. Millions and billions have their own letters.
    /// </summary>
    public static string FormatWithUnit(this long number, CultureInfo culture)
    {
        var unit = 1L;
        while (number / unit >= 10_000)
            unit *= 10;
        var leading = number / unit * unit;
        return leading switch
        {
            >= 1_000_000_000 => string.Create(culture, $"{leading / 1e9:0.#}B"),
            >= 1_000_000 => string.Create(culture, $"{leading / 1e6:0.#}M"),
            >= 1000 => string.Create(culture, $"{leading / 1e3:0.#}K"),
            _ => leading.ToString("#,0", culture),
        };
    }
}
