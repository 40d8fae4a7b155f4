using System.Numerics;

namespace Kiv.Engine.Text;

/// <summary>How letters look. Lengths are in the units that the text is drawn in.</summary>
public sealed record TextStyle
{
    public static readonly TextStyle Default = new();

    /// <summary>Height of the em: capital letters are about 0.73 of it.</summary>
    public float Size { get; init; } = 20;
    public FontWeight Weight { get; init; } = FontWeight.SemiBold;
    public bool Italic { get; init; }
    public Color Color { get; init; } = Color.White;

    /// <summary>The colour at the foot of each line, for a gradient from <see cref="Color"/>.</summary>
    public Color? LowerColor { get; init; }

    /// <summary>Thickness of a rim round the letters, up to a fifth of their size.</summary>
    public float Outline { get; init; }
    public Color OutlineColor { get; init; } = Color.Black;

    /// <summary>Where a copy behind the letters lies, y up.</summary>
    public Vector2 Shadow { get; init; }
    public Color ShadowColor { get; init; } = Color.Clear;

    /// <summary>How soft the shadow's edge is, up to a fifth of the size.</summary>
    public float ShadowBlur { get; init; }

    /// <summary>Thickens the letters on all sides.</summary>
    public float Stroke { get; init; }

    /// <summary>Extra room after each letter.</summary>
    public float LetterSpacing { get; init; }

    /// <summary>From line to line, as a share of the usual.</summary>
    public float LineSpacing { get; init; } = 1;
}

public enum TextAlign { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight }
