using SkiaSharp;
using static Kiv.Forge.Drawing.Palette;

namespace Kiv.Forge.Drawing;

/// <summary>A colour with a lighter and a darker version. Where only one colour is needed, this is the base.</summary>
record Tone(SKColor Light, SKColor Base, SKColor Dark)
{
    /// <summary>The colour for outlines of things in this tone: ink with a little of the colour.</summary>
    public SKColor Line => Mix(Dark, Ink, .7f);

    public static implicit operator SKColor(Tone tone) => tone.Base;
}

static class Palette
{
    public static readonly SKColor White = SKColors.White;
    public static readonly SKColor Ink = Rgb(0x22304D);
    public static readonly SKColor FoamWhite = Rgb(0xF2FCFF);

    /// <summary>The colour of shadows. They are violet instead of grey, which looks friendly on every ground.</summary>
    public static readonly SKColor Shade = Rgb(0x3B2E83);
    /// <summary>The colour of shadows on the sunny ground of a match.</summary>
    public static readonly SKColor GroundShade = Rgb(0x4A3AA0);

    public static readonly Tone Sun = new(Rgb(0xFFEE9C), Rgb(0xFFD23F), Rgb(0xF2A11E));
    public static readonly Tone Tangerine = new(Rgb(0xFFC787), Rgb(0xFF9F45), Rgb(0xE36A2A));
    public static readonly Tone Coral = new(Rgb(0xFF9A94), Rgb(0xFF6B6B), Rgb(0xCC3B66));
    public static readonly Tone Salmon = new(Rgb(0xFFA79F), Rgb(0xFF7F7A), Rgb(0xD9436A));
    public static readonly Tone Pink = new(Rgb(0xFFBEDB), Rgb(0xFF7EB6), Rgb(0xCF4A93));
    public static readonly Tone Grape = new(Rgb(0xBDA8FF), Rgb(0x8E6BFF), Rgb(0x5A40C4));
    /// <summary>The blue of bursts, bubbles and the frames of all windows.</summary>
    public static readonly Tone Blue = new(Rgb(0x8FE3FF), Rgb(0x2FB7F0), Rgb(0x1577C9));
    public static readonly Tone Teal = new(Rgb(0x8CF0E6), Rgb(0x1EC8C0), Rgb(0x118C9C));
    public static readonly Tone Leaf = new(Rgb(0xA9F09B), Rgb(0x5BD66B), Rgb(0x1FA06C));
    public static readonly Tone Foam = new(Rgb(0xFFFFFF), Rgb(0xEAF8FF), Rgb(0x9CCDF0));
    public static readonly Tone Paper = new(Rgb(0xFFFFFF), Rgb(0xFFF9EC), Rgb(0xE6CFA6));
    public static readonly Tone Cream = new(Rgb(0xFFFFFF), Rgb(0xFFF1D6), Rgb(0xEBC79A));
    public static readonly Tone Sand = new(Rgb(0xFFF6DC), Rgb(0xFFE8B8), Rgb(0xE5B56E));
    public static readonly Tone Wood = new(Rgb(0xE6B47C), Rgb(0xC98A4B), Rgb(0x8E5430));
    public static readonly Tone Fur = new(Rgb(0xFFD49A), Rgb(0xFFB05C), Rgb(0xE07A35));

    public static SKColor Rgb(uint rgb, float alpha = 1) =>
        new((byte)(rgb >> 16), (byte)(rgb >> 8), (byte)rgb, (byte)(alpha * 255));

    public static SKColor Alpha(this SKColor color, float alpha) =>
        color.WithAlpha((byte)Math.Clamp(alpha * 255, 0, 255));

    public static SKColor Mix(SKColor from, SKColor to, float amount)
    {
        byte Between(byte a, byte b) => (byte)(a + (b - a) * amount);
        return new(Between(from.Red, to.Red), Between(from.Green, to.Green),
            Between(from.Blue, to.Blue), Between(from.Alpha, to.Alpha));
    }

    // Creates the lit and shaded side for colours without a tone of their own, which many things in a match have. Light
    // makes a colour warmer, and shade makes it plum.
    public static SKColor Lit(SKColor color, float amount = .4f) => Mix(color, Rgb(0xFFFBE6), amount);
    public static SKColor Shaded(SKColor color, float amount = .35f) => Mix(color, Rgb(0x4B2C86), amount);
    public static SKColor Outline(SKColor color) => Mix(Shaded(color, .45f), Ink, .7f);
}
