using SkiaSharp;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Drawing;

enum Team { Red, Blue, Green, Yellow, Purple, Orange, Teal, Pink }

/// <summary>Every team has its own colour and shape, so that players needn't distinguish colours.</summary>
static class Teams
{
    public static SKColor Color(this Team team) => team switch
    {
        Team.Red => Rgb(0xFF5A5F),
        Team.Blue => Rgb(0x3D8BFF),
        Team.Green => Rgb(0x35C46B),
        Team.Yellow => Rgb(0xFFC52E),
        Team.Purple => Rgb(0x9B6BFF),
        Team.Orange => Rgb(0xFF8A3D),
        Team.Teal => Rgb(0x1EC8C0),
        _ => Rgb(0xFF7EB6),
    };

    /// <summary>The radii differ a little, so that all shapes look equally large.</summary>
    public static SKPath Sign(this Team team, float x, float y, float radius) => team switch
    {
        Team.Red => RegularPolygon(x, y + radius * .12f, radius * 1.02f, 3, -90, radius * .42f),
        Team.Blue => Drop(x, y, radius),
        Team.Green => Clover(x, y, radius),
        Team.Yellow => Star(x, y, radius * 1.08f, radius * .58f, 5),
        Team.Purple => Circle(x, y, radius * .95f).Without(Circle(x + radius * .48f, y - radius * .3f, radius * .72f)),
        Team.Orange => RegularPolygon(x, y, radius, 6, 0, radius * .3f),
        Team.Teal => RegularPolygon(x, y, radius * 1.05f, 4, 0, radius * .3f),
        _ => Heart(x, y, radius),
    };

    public static SKPath Drop(float x, float y, float radius) => Build(path =>
    {
        path.MoveTo(x, y - radius * 1.08f);
        path.CubicTo(x + radius * .35f, y - radius * .45f, x + radius * .82f, y - radius * .1f, x + radius * .82f, y + radius * .28f);
        path.ArcTo(new SKRect(x - radius * .82f, y - radius * .54f, x + radius * .82f, y + radius * 1.1f), 0, 180, false);
        path.CubicTo(x - radius * .82f, y - radius * .1f, x - radius * .35f, y - radius * .45f, x, y - radius * 1.08f);
        path.Close();
    });

    static SKPath Clover(float x, float y, float radius) => Union(
        Circle(x, y - radius * .45f, radius * .5f),
        Circle(x - radius * .5f, y + radius * .22f, radius * .5f),
        Circle(x + radius * .5f, y + radius * .22f, radius * .5f),
        Edges(x - radius * .15f, y, x + radius * .15f, y + radius, radius * .1f),
        Circle(x, y, radius * .35f));

    public static SKPath Heart(float x, float y, float radius) => Build(path =>
    {
        path.MoveTo(x, y + radius * .95f);
        path.CubicTo(x - radius * 1.5f, y - radius * .1f, x - radius * .8f, y - radius * 1.25f, x, y - radius * .42f);
        path.CubicTo(x + radius * .8f, y - radius * 1.25f, x + radius * 1.5f, y - radius * .1f, x, y + radius * .95f);
        path.Close();
    });
}
