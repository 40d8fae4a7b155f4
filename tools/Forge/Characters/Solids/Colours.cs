using System.Globalization;
using System.Numerics;

namespace Kiv.Forge.Characters.Solids;

/// <summary>Colours as red, green and blue from 0 to 1.</summary>
public static class Colours
{
    public static Vector3 Hex(string text)
    {
        var value = int.Parse(text.AsSpan(1), NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture);
        return new Vector3((value >> 16) & 255, (value >> 8) & 255, value & 255) / 255;
    }

    public static Vector3 Mix(Vector3 from, Vector3 to, float share) => Vector3.Lerp(from, to, share);

    public static float Mix(float from, float to, float share) => from + (to - from) * share;

    /// <summary>Rises smoothly from 0 at the first value to 1 at the second.</summary>
    public static float Step(float from, float to, float value)
    {
        var share = Math.Clamp((value - from) / (to - from), 0, 1);
        return share * share * (3 - 2 * share);
    }

    /// <summary>Draws stripes around the upright axis. The value is 0 in the middle of each stripe and 0.5 at its borders.</summary>
    public static float Stripe(float x, float z, float pairs, float shift)
    {
        var turn = MathF.Atan2(x, z) / MathF.PI * pairs + shift;
        return MathF.Abs(turn - MathF.Floor(turn) - 0.5f);
    }
}
