using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Match;

/// <summary>The theme Beach town, with kiosks, sandcastles, blossoming bushes and parasols.</summary>
sealed class BeachTiles : Tiles
{
    public override string Name => "beach";

    protected override SKColor Shade => Rgb(0x84408A);

    protected override SceneryColors SceneryColors => new([Rgb(0x9DE9F2), Rgb(0x6FD6EE), Rgb(0x55C3E8)], Rgb(0xB9F3F4, .667f), Rgb(0xE0FBF8, .785f),
        White, Rgb(0xEFD29A), Sand, Rgb(0xE3BC7C, .471f), Rgb(0xF6C98B), Rgb(0xFFEBC4, .902f), Rgb(0xCF8F52), Rgb(0xE2AC6B), Wood,
        [Rgb(0xFFFEF2, .45f), Rgb(0xFFF9E6, .12f), Rgb(0xFFB98A, .06f)]);

    protected override (SKColor First, SKColor Second) FloorColors => (Rgb(0xFFFAEC), Rgb(0xFBF1D9));

    /// <summary>All kiosks have the same dark cloth. Since they never change, they should be the calmest things on the board.</summary>
    static readonly Tone Cloth = new(Rgb(0x3FB0C0), Rgb(0x137C98), Rgb(0x0F5A7C));
    static readonly SKColor Stripe = Rgb(0x35A3B6);

    protected override void DrawSolid(SKCanvas canvas, int seed)
    {
        var house = Edges(6, 18, 58, 62, 8);
        canvas.Plump(house, Rgb(0x5878AA), 1, 3);
        using (canvas.Inside(house))
        {
            canvas.Fill(Edges(0, 18, 64, 43), GroundShade.Alpha(.2f), 2);
            canvas.Plump(Edges(14, 44, 29, 66, 6), Rgb(0x385388), .6f, 2); // door
        }
        canvas.Fill(Circle(25.5f, 54, 1.5f), Sun);
        canvas.Plump(Edges(36, 44, 51, 55, 5), seed == 1 ? Sun.Light : Rgb(0xBFE9FA), .5f, 2); // window
        canvas.Fill(Oval(40.5f, 47.5f, 3, 1.6f, -25), White);
        Awning(canvas, Cloth);
    }

    static void Awning(SKCanvas canvas, Tone cloth)
    {
        const float left = 1.2f, width = 10.3f;
        for (int i = 0; i < 6; i++)
            canvas.Plump(Edges(left + i * width, 24, left + width + i * width, 43, 5),
                i % 2 == 0 ? cloth : Stripe, .5f, 2.6f, Outline(cloth));

        var roof = Blob(1, 31, 6, 2, 13, -10, 32, -13, 51, -10, 58, 2, 63, 31, 60, 34, 32, 34, 4, 34);
        canvas.Fill(roof, Linear(10, -12, 40, 38, Mix(cloth.Base, cloth.Light, .55f), cloth));
        using (canvas.Inside(roof))
            for (int i = 1; i < 6; i += 2) // the stripes lean towards the ridge
                canvas.Fill(Polygon(13 + i * 6.3f, -16, 19.3f + i * 6.3f, -16, left + width + i * width, 36, left + i * width, 36), Stripe);
        canvas.Rim(roof, -3, -4, 3, GroundShade.Alpha(.35f));
        canvas.Rim(roof, 2, 3, 1.5f, White.Alpha(.7f));
        using (canvas.Inside(roof)) canvas.Fill(Oval(22, -3, 12, 4, -8), White.Alpha(.55f), 1);
        canvas.Stroke(roof, Outline(cloth), 3);
    }

    protected override void DrawBreakable(SKCanvas canvas, int seed)
    {
        // The castle is of wet sand, which is much darker than the dry sand of the floor.
        var sand = seed == 0 ? Rgb(0xF4A548) : Rgb(0xF29C4E);
        var keep = Union(Edges(5, 1, 59, 61, 9), Edges(5, -8, 19, 14, 4.5f), Edges(25, -8, 39, 14, 4.5f), Edges(45, -8, 59, 14, 4.5f));
        canvas.Plump(keep, Lit(sand, .12f), 1.2f);
        using (canvas.Inside(keep))
        {
            canvas.Fill(Edges(0, 42, 64, 66), Shaded(sand, .2f));
            canvas.Stroke(Line(0, 42, 64, 42), Lit(sand, .45f), 2);
            canvas.Fill(Edges(26, 47, 38, 70, 6), Shaded(sand, .55f)); // gate
        }
        canvas.Stroke(keep, Outline(sand), 3);
        DropMark(canvas, 22, 11, Rgb(0xFFF6DE));
        canvas.Shine(13, 3, 3.6f, 2, -20, .8f);
    }

    protected override void DrawBush(SKCanvas canvas, int seed)
    {
        LeafyBush(canvas, Rgb(0x4FCB7E));
        var petal = (seed % 3) switch { 0 => Rgb(0xFF7EB0), 1 => Rgb(0xFFFDF2), _ => Rgb(0xFFA24D) };
        foreach (var (x, y, size) in new[] { (18, 8, 5), (42, 6, 4.4f), (30, 24, 5.4f), (51, 30, 4.4f), (12, 36, 4.6f), (37, 45, 5) })
        {
            for (int i = 0; i < 5; i++)
            {
                var (sin, cos) = SinCos(i * 72.02f - 17.19f);
                canvas.Fill(Circle(x + size * .72f * cos, y + size * .72f * sin, size * .58f), i < 3 ? petal : Lit(petal, .25f));
            }
            canvas.Fill(Circle(x, y, size * .36f), Sun);
        }
    }

    protected override SKColor Slick => Rgb(0xFFE98A);

    protected override void DrawCrate(SKCanvas canvas) => Crates.CoolBox(canvas);

    protected override void DrawRoller(SKCanvas canvas) => Rollers.Barrel(canvas);

    protected override void DrawRoof(SKCanvas canvas) => Roofs.Cloth(canvas);

    protected override void DrawPipe(SKCanvas canvas, Way way) => Pipes.Draw(canvas, way, Rgb(0x6FA9D8), Rgb(0xA9D6F2), Rgb(0xFF8A7D));

    public override void Decoration(SKCanvas canvas, int seed = 0)
    {
        var cloth = Rgb(0x26C3BA);
        canvas.Fill(Oval(42, 52, 32, 13), GroundShade.Alpha(.28f), 3.5f);
        canvas.Stroke(Curve(33, 12, 34, 34, 35, 58), Outline(Wood), 6);
        canvas.Stroke(Curve(33, 12, 34, 34, 35, 57), Rgb(0xFFF0D0), 3);

        var parasol = Oval(32, 10, 33, 25, -8);
        canvas.Fill(parasol, Paper);
        using (canvas.Inside(parasol))
            for (int i = 0; i < 8; i += 2)
            {
                var (start, end) = (SinCos(i * 45 - 8), SinCos(i * 45 + 37));
                canvas.Fill(Polygon(30, 4, 30 + 80 * start.Cos, 4 + 70 * start.Sin, 30 + 80 * end.Cos, 4 + 70 * end.Sin), cloth);
            }
        canvas.Rim(parasol, -3, -5, 3.5f, GroundShade.Alpha(.4f));
        canvas.Rim(parasol, 2.5f, 3, 1.6f, White.Alpha(.7f));
        canvas.Shine(19, -2, 9, 4.5f, -25, .7f, 1);
        canvas.Stroke(parasol, Outline(cloth), 3);
        canvas.Plump(Circle(30, 3, 4.5f), Sun, .5f, 2.2f);
    }

    /// <summary>Draws a shell or some pebbles.</summary>
    protected override void DrawMotif(SKCanvas canvas, float x, float y, int variant, SKColor floor)
    {
        if (variant <= 4)
        {
            canvas.Fill(Blob(x - 7, y + 3, x - 5, y - 4, x, y - 6, x + 5, y - 4, x + 7, y + 3, x, y + 5), Mix(Tangerine, floor, .75f));
            for (int i = -1; i < 2; i++) canvas.Stroke(Curve(x, y + 4, x + i * 2, y, x + i * 4, y - 4), White.Alpha(.7f), 1.3f);
        }
        else
        {
            var pebble = Shaded(Mix(floor, Tangerine, .35f), .06f);
            canvas.Fill(Circle(x, y, 1.7f), pebble.Alpha(.7f));
            canvas.Fill(Circle(x + 8, y + 4, 1.3f), pebble.Alpha(.6f));
            canvas.Fill(Circle(x + 2, y + 9, 1.2f), pebble.Alpha(.6f));
        }
    }
}
