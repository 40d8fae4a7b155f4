using System.Globalization;

namespace Kiv.Common;

/// <summary>Colours from hexadecimal texts, with or without a leading '#'.</summary>
public static class ColorUtility
{
    public static Color GetRGBColor(string text, float alpha = 1) =>
        TryGetRGBColor(text, out var color, alpha) ? color : throw Unreadable(text);

    public static Color GetARGBColor(string text) => TryGetARGBColor(text, out var color) ? color : throw Unreadable(text);

    public static Color GetRGBAColor(string text) => TryGetRGBAColor(text, out var color) ? color : throw Unreadable(text);

    public static bool TryGetRGBColor(string? text, out Color color, float alpha = 1)
    {
        var isRead = TryParse(text, 6, out var value);
        color = isRead ? ARGB2Color(value) with { A = Math.Clamp(alpha, 0, 1) } : default;
        return isRead;
    }

    public static bool TryGetARGBColor(string? text, out Color color)
    {
        var isRead = TryParse(text, 8, out var value);
        color = isRead ? ARGB2Color(value) : default;
        return isRead;
    }

    public static bool TryGetRGBAColor(string? text, out Color color)
    {
        var isRead = TryParse(text, 8, out var value);
        color = isRead ? RGBA2Color(value) : default;
        return isRead;
    }

    public static Color ARGB2Color(uint value) => RGBA2Color(value << 8 | value >> 24);

    public static Color RGBA2Color(uint value) =>
        new((value >> 24) / 255f, (value >> 16 & 255) / 255f, (value >> 8 & 255) / 255f, (value & 255) / 255f);

    /// <summary>Eight digits without '#', red first; white for anything else.</summary>
    public static Color FromHex(string? text) =>
        text is { Length: 8 } && uint.TryParse(text, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out var value)
            ? RGBA2Color(value)
            : Color.White;

    /// <summary>"RRGGBBAA", as colour tags in texts write it.</summary>
    public static string ToHex(this Color color) =>
        $"{Channel(color.R):X2}{Channel(color.G):X2}{Channel(color.B):X2}{Channel(color.A):X2}";

    private static int Channel(float value) => (int)MathF.Round(Math.Clamp(value, 0, 1) * 255);

    private static bool TryParse(string? text, int digits, out uint value)
    {
        var hex = text.AsSpan().Trim();
        if (hex.StartsWith("#"))
            hex = hex[1..];
        value = 0;
        return hex.Length == digits && uint.TryParse(hex, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out value);
    }

    private static ArgumentException Unreadable(string text) => new($"'{text}' is no colour", nameof(text));
}
