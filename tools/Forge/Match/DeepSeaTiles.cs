using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Match;

/// <summary>The theme Deep sea, with blue rock and coral, clay jars, thick sea grass and coral fans.</summary>
sealed class DeepSeaTiles : Tiles
{
    public override string Name => "sea";

    protected override SKColor Shade => Rgb(0x2A2B93);

    protected override SceneryColors SceneryColors => new([Rgb(0x8FA0F5), Rgb(0x7485EA), Rgb(0x5F6CDB)], Rgb(0xA3B2FB, .667f), Rgb(0xBBC4FD, .785f),
        Rgb(0xD9DDFF), Rgb(0xA99FE6), Rgb(0xCBC3F6), Rgb(0x9D92DF, .471f), Rgb(0x9B8CEB), Rgb(0xD8CFFF, .902f), Rgb(0x6C5BC8), Rgb(0x8374DA), Grape,
        [Rgb(0xFAFFFD, .45f), Rgb(0xEFFBFA, .12f), Rgb(0x5FB8D0, .08f)]);

    protected override (SKColor First, SKColor Second) FloorColors => (Rgb(0xF1FBF6), Rgb(0xE2F4EE));

    protected override void DrawSolid(SKCanvas canvas, int seed)
    {
        var stone = Boulder(canvas, Rgb(0x5563C4), Rgb(0x97A6F0), Rgb(0x7585DE));
        using (canvas.Inside(stone))
            for (int i = 0; i < 5; i++)
                canvas.Fill(Circle(9 + i * 11.5f, 54 + i % 2 * 3 - (i == 2 ? 2 : 0), 2.1f), Rgb(0xC9FBF6, .4f));
        (float X, float Y, float Radius, SKColor Color)[] cups = (seed % 3) switch
        {
            0 => [(20, 5, 8, Rgb(0xE99BD0))],
            1 => [(44, 8, 7.5f, Rgb(0xC3A6FF))],
            _ => [],
        };
        foreach (var (x, y, radius, color) in cups)
            CoralCup(canvas, x, y, radius, color);
    }

    static void CoralCup(SKCanvas canvas, float x, float y, float radius, SKColor color)
    {
        canvas.Plump(Oval(x, y, radius, radius * .86f), color, .7f, 2.2f);
        canvas.Fill(Oval(x, y - .5f, radius * .55f, radius * .42f), Shaded(color, .4f));
        canvas.Fill(Oval(x + .5f, y + .8f, radius * .42f, radius * .26f), Rgb(0xFFE38A));
        canvas.Fill(Oval(x - radius * .45f, y - radius * .5f, radius * .26f, radius * .16f, -30), White.Alpha(.9f));
    }

    protected override void DrawBreakable(SKCanvas canvas, int seed)
    {
        var clay = seed == 0 ? Rgb(0xF5A54E) : Rgb(0xF09A52);
        var jar = Blob(4, 28, 9, 8, 22, 0, 42, 0, 55, 8, 60, 28, 56, 48, 44, 60, 32, 62, 20, 60, 8, 48);
        canvas.Plump(jar, clay, 1.4f);
        using (canvas.Inside(jar))
        {
            canvas.Stroke(Curve(0, 45, 32, 56, 64, 45), Shaded(clay, .22f), 4);
            canvas.Fill(Oval(17, 16, 6, 3.6f, -40), White.Alpha(.65f), .8f);
        }
        DropMark(canvas, 29, 11.5f, Rgb(0xFFF3DC));
        canvas.Stroke(jar, Outline(clay), 3);
        canvas.Plump(Oval(32, 1, 18, 8), Lit(clay, .2f), .7f, 3, Outline(clay));
        canvas.Fill(Oval(32, 1, 11.5f, 4), Shaded(clay, .35f));
    }

    protected override void DrawBush(SKCanvas canvas, int seed)
    {
        SKColor dark = Rgb(0x16BBA8), middle = Rgb(0x1FC8B4), light = Rgb(0x34D6B4);
        // from the back to the front: tall pieces first, stumps last
        foreach (var (x, y, lean, height, width, color) in new[]
        {
            (19, 50, -5, 42, 14, dark), (46, 50, 6, 40, 14, middle), (32, 50, 2, 52, 15, light),
            (10, 54, -5, 26, 14, middle), (54, 54, 5, 26, 14, dark), (24, 56, -2, 31, 15, light), (42, 56, 3, 30, 15, middle),
            (9, 55, 0, 6, 13, light), (55, 55, 0, 6, 13, light), (32, 55, 1, 15, 16, dark),
            (20, 56, -1, 9, 14, middle), (45, 56, 1, 9, 14, light),
        })
            Frond(canvas, x, y, lean, height, width, color);
        foreach (var (x, y) in new[] { (14, 36), (50, 34), (33, 24) }) Berry(canvas, x, y, 2.5f, 1.1f,
            (seed % 3) switch { 0 => Rgb(0xFF9FC0), 1 => Sun, _ => White });
    }

    static void Frond(SKCanvas canvas, float x, float y, float lean, float height, float width, SKColor color)
    {
        var stalk = Build(path =>
        {
            path.MoveTo(x, y);
            path.CubicTo(x - lean * .8f, y - height * .35f, x + lean * 1.5f, y - height * .55f, x + lean, y - height);
        });
        canvas.Stroke(stalk, Outline(color), width + 5.6f);
        canvas.Stroke(stalk, color, width);

        using var pen = new SKPaint { Style = SKPaintStyle.Stroke, StrokeWidth = width };
        var body = pen.GetFillPath(stalk);
        float tipX = x + lean, tipY = y - height;
        using (canvas.Inside(Union(body, Circle(tipX, tipY, width / 2))))
        {
            canvas.Fill(Oval(tipX, tipY, width * .9f, height * .34f), Lit(color, .5f).Alpha(.75f), 3);
            canvas.Fill(body.Moved(width * .62f, 2), Shaded(color, .3f).Alpha(.4f), 1.2f);
        }
        canvas.Fill(Oval(tipX - width * .16f, tipY - width * .12f, width * .17f, width * .26f, 18), White.Alpha(.9f));
    }

    protected override SKColor Slick => Rgb(0xFFC4E4);

    protected override void DrawCrate(SKCanvas canvas) => Crates.Chest(canvas);

    protected override void DrawRoller(SKCanvas canvas) => Rollers.Float(canvas);

    protected override void DrawRoof(SKCanvas canvas) => Roofs.Shells(canvas);

    protected override void DrawPipe(SKCanvas canvas, Way way) => Pipes.Draw(canvas, way, Rgb(0xE8739F), Rgb(0xFF9DBF), Rgb(0xFFD59A));

    public override void Decoration(SKCanvas canvas, int seed = 0)
    {
        canvas.Fill(Oval(40, 54, 28, 10), GroundShade.Alpha(.28f), 3.5f);
        var color = Rgb(0xFF6F91);
        (float[] Line, float Radius)[] branches =
        [
            ([32, 60, 30, 40, 32, 4], 6), ([31, 46, 14, 40, 12, 16], 5), ([32, 40, 50, 36, 52, 10], 5), ([14, 32, 4, 28, 3, 20], 4),
            ([51, 28, 60, 26, 61, 18], 4), ([32, 24, 22, 16, 22, 4], 4), ([32, 26, 42, 16, 42, 2], 4),
        ];
        // each layer is drawn for all branches before the next one, or their outlines would cross
        foreach (var (line, radius) in branches) canvas.Stroke(Curve(line), Outline(color), radius * 2 + 5.5f);
        foreach (var (line, radius) in branches) canvas.Stroke(Curve(line), color, radius * 2);
        foreach (var (line, radius) in branches)
        {
            var light = Curve(line[0] - 1.5f, line[1] - 2, line[2] - 1.5f, line[3] - 1.5f, line[4] - 1.5f, line[5] - .5f);
            canvas.Stroke(light, Rgb(0xFFB0C2), radius * .7f);
        }
        foreach (var (line, _) in branches) canvas.Fill(Circle(line[4] - 1, line[5] - 2, 2.2f), White.Alpha(.9f));
    }

    /// <summary>Draws ripples, a starfish or two bubbles.</summary>
    protected override void DrawMotif(SKCanvas canvas, float x, float y, int variant, SKColor floor)
    {
        if (variant <= 4)
            foreach (float ripple in new[] { y - 5, y + 1, y + 7 })
                canvas.Stroke(Curve(x - 9, ripple, x - 4, ripple - 4, x, ripple, x + 4, ripple + 4, x + 9, ripple),
                    Mix(floor, Teal, .2f).Alpha(.65f), 2.2f);
        else if (variant == 5)
            canvas.Fill(Star(x, y, 7, 3.6f, 5, -70), Mix(Rgb(0xFF9EC6), floor, .6f));
        else
        {
            canvas.Fill(Circle(x, y, 3), White.Alpha(.75f));
            canvas.Fill(Circle(x + 7, y - 4, 2), White.Alpha(.6f));
        }
    }
}
