using System.Globalization;

namespace Kiv.Common;

/// <summary>Reads colours from the hexadecimal texts of the tables. They can begin with "#".</summary>
public static class ColorUtility
{
    public static Color GetRGBColor(string text, float alpha = 1) =>
        TryGetRGBColor(text, out var color, alpha) ? color : throw Unreadable(text);

    public static Color GetARGBColor(string text) => TryGetARGBColor(text, out var color) ? color : throw Unreadable(text);

    public static Color GetRGBAColor(string text) => TryGetRGBAColor(text, out var color) ? color : throw Unreadable(text);

    public static bool TryGetRGBColor(string? text, out Color color, float alpha = 1)
    {
        var isRead = TryParse(text, 6, out color);
        color = color with { A = isRead ? Math.Clamp(alpha, 0, 1) : 0 };
        return isRead;
    }

    public static bool TryGetRGBAColor(string? text, out Color color) => TryParse(text, 8, out color);

    public static bool TryGetARGBColor(string? text, out Color color)
    {
        var isRead = TryParse(text, 8, out color);
        color = new Color(color.G, color.B, color.A, color.R);
        return isRead;
    }

    /// <summary>Reads eight digits without "#", with red first. Returns white for anything else.</summary>
    public static Color FromHex(string? text) =>
        text is { Length: 8 } && uint.TryParse(text, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out _)
            ? Color.Parse(text)
            : Color.White;

    // In the following methods a colour is a number with eight bits for each channel. The channel that comes first in the
    // method's name has the highest bits.

    public static uint RGBHex2ARGBUInt(string text, float alpha = 1) => ReadNumber(text, 6) | (uint)(Math.Clamp(alpha, 0, 1) * 255) << 24;

    /// <summary>Reads eight digits and doesn't change their order.</summary>
    public static uint WebColorHex2Uint(string text) => ReadNumber(text, 8);

    public static Color ARGB2Color(uint packed) => RGBA2Color(uint.RotateLeft(packed, 8));

    public static Color RGBA2Color(uint packed) => Color.Parse($"{packed:X8}");

    /// <summary>Puts the text into a tag that colours it.</summary>
    public static string ConvertHTMLColorString(string text, Color color) => $"<color={color}>{text}</color>";

    private static bool TryParse(string? text, int digits, out Color color)
    {
        color = default;
        return text != null && text.Trim().TrimStart('#').Length == digits && Color.TryParse(text, out color);
    }

    private static uint ReadNumber(string text, int digits) =>
        TryParse(text, digits, out _) ? uint.Parse(text.Trim().TrimStart('#'), NumberStyles.AllowHexSpecifier) : throw Unreadable(text);

    private static ArgumentException Unreadable(string text) => new($"'{text}' is no colour", nameof(text));
}
