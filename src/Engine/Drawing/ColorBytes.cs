using Kiv.Engine.Platform;

namespace Kiv.Engine.Drawing;

/// <summary>Converts colours to the format of vertices, with red in the lowest byte.</summary>
internal static class ColorBytes
{
    /// <summary>
    /// Returns the colour for <see cref="Vertex.Color"/>. With <paramref name="additive"/> the colour adds light instead of covering what
    /// is behind it.
    /// </summary>
    public static uint Premultiplied(this Color color, bool additive = false) =>
        Byte(color.R * color.A) | Byte(color.G * color.A) << 8 | Byte(color.B * color.A) << 16 | (additive ? 0 : Byte(color.A) << 24);

    public static uint Plain(this Color color) => Byte(color.R) | Byte(color.G) << 8 | Byte(color.B) << 16 | Byte(color.A) << 24;

    private static uint Byte(float value) => (uint)(Math.Clamp(value, 0, 1) * 255 + 0.5f);
}
