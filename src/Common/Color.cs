using System.Numerics;

namespace Kiv.Common;

/// <summary>A colour of four channels between 0 and 1, alpha not multiplied in.</summary>
public readonly record struct Color(float R, float G, float B, float A = 1)
{
    public static readonly Color White = new(1, 1, 1);
    public static readonly Color Black = new(0, 0, 0);
    public static readonly Color Clear = new(0, 0, 0, 0);

    public static Color Lerp(Color from, Color to, float ratio) => FromVector(Vector4.Lerp(from, to, Math.Clamp(ratio, 0, 1)));

    public static Color operator *(Color left, Color right) => new(left.R * right.R, left.G * right.G, left.B * right.B, left.A * right.A);

    public static implicit operator Vector4(Color color) => new(color.R, color.G, color.B, color.A);

    public static Color FromVector(Vector4 value) => new(value.X, value.Y, value.Z, value.W);
}
