using Kiv.Engine.Platform;

namespace Kiv.Engine.Drawing;

/// <summary>Colours as vertices hold them: red in the lowest byte.</summary>
internal static class ColorBytes
{
    /// <summary>As <see cref="Vertex.Color"/> wants it. With <paramref name="additive"/> it adds light in place of covering.</summary>
    public static uint Premultiplied(this Color color, bool additive = false) =>
        Byte(color.R * color.A) | Byte(color.G * color.A) << 8 | Byte(color.B * color.A) << 16 | (additive ? 0 : Byte(color.A) << 24);

    public static uint Plain(this Color color) => Byte(color.R) | Byte(color.G) << 8 | Byte(color.B) << 16 | Byte(color.A) << 24;

    private static uint Byte(float value) => (uint)(Math.Clamp(value, 0, 1) * 255 + 0.5f);
}
