using System.Numerics;

namespace Kiv.Engine.Text;

/// <summary>The look of letters. Lengths are in the units in which the text is drawn.</summary>
public sealed record TextStyle
{
    public static readonly TextStyle Default = new();

    /// <summary>The height of the em. Capital letters have about 0.73 of this height.</summary>
    public float Size { get; init; } = 20;
    public FontWeight Weight { get; init; } = FontWeight.SemiBold;

    /// <summary>The font for all letters that it has. The game's usual fonts show the rest, or everything if there is none.</summary>
    public FontFile? Font { get; init; }
    public bool Italic { get; init; }
    public Color Color { get; init; } = Color.White;

    /// <summary>The colour at the bottom of the text, for a gradient from <see cref="Color"/>.</summary>
    public Color? LowerColor { get; init; }

    /// <summary>Whether the gradient runs across the whole text, from <see cref="LowerColor"/> on the left side to <see cref="Color"/>.</summary>
    public bool IsGradientAcross { get; init; }

    /// <summary>How much of the text has <see cref="LowerColor"/> before the gradient begins: 0.5 is half of it.</summary>
    public float GradientOffset { get; init; }

    /// <summary>The width of the outline around the letters. It can be up to a fifth of their size.</summary>
    public float Outline { get; init; }
    public Color OutlineColor { get; init; } = Color.Black;

    /// <summary>The position of the shadow relative to the letters. The y axis points upwards.</summary>
    public Vector2 Shadow { get; init; }
    public Color ShadowColor { get; init; } = Color.Clear;

    /// <summary>Makes the letters thicker on all sides.</summary>
    public float Stroke { get; init; }

    /// <summary>Additional space after each letter, in hundredths of <see cref="Size"/>.</summary>
    public float LetterSpacing { get; init; }

    /// <summary>The distance between lines, as a factor of the usual one.</summary>
    public float LineSpacing { get; init; } = 1;
}

public enum TextAlign { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight }
