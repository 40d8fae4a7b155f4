using Kiv.Forge.Drawing;
using SkiaSharp;

namespace Kiv.Forge.Match;

/// <summary>One of the sixteen colours of a match: the eight teams' colours, and paler versions with the same shapes.</summary>
readonly record struct TeamLook(int Index)
{
    const int Shapes = 8;

    /// <summary>The look of things that belong to nobody.</summary>
    public static readonly TeamLook Any = new(-1);

    public static IEnumerable<TeamLook> All => Enumerable.Range(0, 2 * Shapes).Select(index => new TeamLook(index));

    public SKColor Color => Index < 0 ? Palette.Rgb(0xB6B9BE) : Palette.Lit(((Team)(Index % Shapes)).Color(), Index < Shapes ? 0 : .42f);

    /// <summary>The water in this side's bubbles. The blue team's is like any other water.</summary>
    public Tone Water => Index == (int)Team.Blue ? Palette.Blue : new(Palette.Lit(Color, .45f), Color, Palette.Shaded(Color));

    public static implicit operator TeamLook(Team team) => new((int)team);

    public SKPath Sign(float x, float y, float radius) => Index < 0 ? Drawing.Shapes.Circle(x, y, radius * .7f) : ((Team)(Index % Shapes)).Sign(x, y, radius);

    public override string ToString() => Index < 0 ? "any" : $"{Index}";
}
