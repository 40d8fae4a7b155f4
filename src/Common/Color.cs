/*
 * Holds a colour as four floats and converts it to and from hexadecimal text and Vector4. Parse
 * wraps TryParse and throws where that returns false. ToString writes eight digits that TryParse
 * can read again, with each channel rounded to one of 256 steps.
 */
using System.Globalization;
using System.Numerics;

namespace Kiv.Common;

/// <summary>A colour as red, green, blue and alpha, each from 0 to 1. The colours aren't multiplied by alpha.</summary>
public readonly record struct Color(float R, float G, float B, float A = 1)
{
    public static readonly Color White = new(1, 1, 1);
    public static readonly Color Black = new(0, 0, 0);
    public static readonly Color Clear = new(0, 0, 0, 0);

    public Color WithAlpha(float alpha) => this with { A = alpha };

    public static Color Lerp(Color from, Color to, float share) => (Color)Vector4.Lerp(from, to, Math.Clamp(share, 0, 1));

    public static Color operator *(Color a, Color b) => new(a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A);

    public static implicit operator Vector4(Color color) => new(color.R, color.G, color.B, color.A);

    public static explicit operator Color(Vector4 value) => new(value.X, value.Y, value.Z, value.W);

    /// <summary>Reads "#RGB", "#RRGGBB" or "#RRGGBBAA". The "#" can be missing.</summary>
    public static bool TryParse(ReadOnlySpan<char> text, out Color color)
    {
        // After a failed read the out value is this opaque white.
        color = White;
        text = text.Trim().TrimStart('#');
        if (text.Length is not (3 or 6 or 8) || !uint.TryParse(text, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out var value))
            return false;
        // Three digits are each divided by 15, so #F80 gives 1, 8/15 and 0, the same as #FF8800,
        // since 136/255 is 8/15. Six digits move up one byte and get FF as alpha.
        color = text.Length switch
        {
            3 => new(((value >> 8) & 15) / 15f, ((value >> 4) & 15) / 15f, (value & 15) / 15f),
            6 => FromBytes(value << 8 | 0xFF),
            _ => FromBytes(value),
        };
        return true;
    }

    public static Color Parse(string text) =>
        TryParse(text, out var color) ? color : throw new FormatException($"\"{text}\" is no colour; write one like #FF8800 or #FF880080");

    public override string ToString() => string.Create(CultureInfo.InvariantCulture, $"#{Byte(R):X2}{Byte(G):X2}{Byte(B):X2}{Byte(A):X2}");

    /// <summary>
    /// Adding 0.5 before the cast rounds to the nearest step: 0.5 gives 127.5 + 0.5 = 128, hex 80.
    /// The clamp keeps the result within two digits.
    /// </summary>
    private static uint Byte(float value) => (uint)(Math.Clamp(value, 0, 1) * 255 + 0.5f);

    private static Color FromBytes(uint value) =>
        new((value >> 24) / 255f, ((value >> 16) & 255) / 255f, ((value >> 8) & 255) / 255f, (value & 255) / 255f);
}
