using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Match;

/// <summary>The theme Forest island, with lilac rock, wooden boxes, green bushes and fruit trees.</summary>
sealed class ForestTiles : Tiles
{
    public override string Name => "forest";

    protected override SKColor Shade => Rgb(0x2B5A78);

    protected override SceneryColors SceneryColors => new([Rgb(0xA6EBE6), Rgb(0x86DFE3), Rgb(0x74D3E0)], Rgb(0xC2F4EA, .667f), Rgb(0xE4FCF2, .785f),
        White, Rgb(0xEFD29A), Sand, Rgb(0xE3BC7C, .471f), Rgb(0x93E07A), Rgb(0xDDFCB0, .902f), Rgb(0x57B45B), Rgb(0x6CC266), Leaf,
        // The far part of the floor is tinted with mint, since violet over green would look grey.
        [Rgb(0xFFFBCB, .53f), Rgb(0xFFF8C4, .157f), Rgb(0x58D9C0, .181f)]);

    protected override (SKColor First, SKColor Second) FloorColors => (Rgb(0xDDF5BC), Rgb(0xCFEDA9));

    protected override void DrawSolid(SKCanvas canvas, int seed)
    {
        var color = Rgb(0xADA2EC);
        var stone = Boulder(canvas, color, Rgb(0xEAE6FF), Rgb(0xD0C8FC));
        bool mushroom = seed % 3 == 2;
        if (mushroom)
        {
            canvas.Plump(Edges(39, 2, 45, 13, 3), Paper, .5f, 2.2f, Outline(Sand));
            MushroomCap(canvas);
        }
        else Moss(canvas, stone);
        if (seed % 3 == 1) Daisy(canvas, 21, 6, 4, 3.6f, 2.9f, 2.3f);

        canvas.Stroke(stone, Outline(color), 3);
        if (mushroom) MushroomCap(canvas); // again, as it hangs over the stone's outline
    }

    static void Moss(SKCanvas canvas, SKPath stone)
    {
        var moss = Union(Circle(15, 1, 10), Circle(26, -3, 9.5f), Circle(36, -5, 6.5f), Circle(9, 12, 8),
            Circle(19, 11, 8), Circle(7, 22, 4.6f), Circle(28, 6, 6));
        moss = moss.Within(stone.Scaled(1.03f, 1.03f, 32, 26)); // hangs a little over the stone's edge
        canvas.Fill(moss.Moved(1.4f, 2.6f), GroundShade.Alpha(.3f), 1);
        canvas.Plump(moss, Rgb(0x97E07A), .8f, 2.2f, Outline(Leaf));
        canvas.Shine(20, -4, 6, 2.5f, -18, .8f);
    }

    static void MushroomCap(SKCanvas canvas)
    {
        canvas.Plump(Blob(32, 4, 35, -5, 42, -8.5f, 49, -5, 52, 4, 42, 6.5f), Tangerine, .7f, 2.4f);
        canvas.Fill(Circle(39, -2.5f, 2), Paper);
        canvas.Fill(Circle(46, .4f, 1.7f), Paper);
    }

    static void Daisy(SKCanvas canvas, float x, float y, float reachX, float reachY, float petal, float heart, float alpha = 1)
    {
        for (int i = 0; i < 5; i++)
        {
            var (sin, cos) = SinCos(i * 72.02f);
            canvas.Fill(Circle(x + reachX * cos, y + reachY * sin, petal), White.Alpha(alpha));
        }
        canvas.Fill(Circle(x, y, heart), Sun);
    }

    protected override void DrawBreakable(SKCanvas canvas, int seed)
    {
        var side = Rgb(0xD9934A);
        var box = Edges(5, 20, 59, 61, 9);
        canvas.Plump(box, side);
        using (canvas.Inside(box))
        {
            canvas.Fill(Edges(0, 18, 64, 40), GroundShade.Alpha(.22f), 2);
            canvas.Stroke(Curve(5, 51, 32, 52, 59, 51), Outline(side).Alpha(.55f), 1.8f);
        }

        canvas.Plump(Edges(3, -7, 61, 41, 11), Rgb(0xF6B765), 1.1f);
        var lid = Edges(10, -1, 54, 34, 7);
        canvas.Fill(lid, Rgb(0xEDA553));
        canvas.Rim(lid, 2, 2.5f, 1.2f, Shaded(side, .3f).Alpha(.55f));
        canvas.Rim(lid, -1.5f, -1.5f, .8f, White.Alpha(.35f));
        canvas.Stroke(Curve(11, 16, 32, 16.5f, 53, 16), Shaded(side, .25f).Alpha(.35f), 1.8f);
        DropMark(canvas, 17, 12.5f, Rgb(0xFFF3D2));
        canvas.Fill(Oval(27.5f, 21, 2.6f, 4, 25), Rgb(0xF6B765, .589f));
        foreach (var (x, y) in new[] { (8.3f, -1.5f), (55.7f, -1.5f), (8.3f, 35.5f), (55.7f, 35.5f) })
        {
            canvas.Fill(Circle(x, y, 2.5f), Rgb(0xFFE08A));
            canvas.Fill(Circle(x + .6f, y + .7f, 1.7f), Rgb(0xE09A3A));
        }
        canvas.Shine(15, -3, 7, 1.9f, 0, .8f);

        if (seed % 4 != 1) return;
        canvas.Plump(Oval(47, 3, 7, 4.4f, -35), Leaf, .5f, 2.2f);
        canvas.Stroke(Curve(42, 6.5f, 47, 3, 51, 0), Outline(Leaf).Alpha(.6f), 1.2f);
    }

    protected override void DrawBush(SKCanvas canvas, int seed)
    {
        LeafyBush(canvas, Rgb(0x63D45C));
        switch (seed % 3)
        {
            case 0:
                foreach (var (x, y) in new[] { (22, 16), (45, 24), (17, 38), (40, 42) }) Berry(canvas, x, y, 2.7f, 1, Coral);
                break;
            case 1:
                foreach (var (x, y) in new[] { (42, 13), (20, 27), (47, 40) }) Daisy(canvas, x, y, 4, 3.7f, 3, 2.3f);
                break;
            default:
                foreach (var (x, y) in new[] { (18, 12), (43, 18), (24, 34), (46, 44) }) Berry(canvas, x, y, 2.7f, 1, Tangerine);
                break;
        }
    }

    protected override SKColor Slick => Rgb(0xC4F0EE);

    protected override void DrawCrate(SKCanvas canvas) => Crates.IronBound(canvas);

    protected override void DrawRoller(SKCanvas canvas) => Rollers.Log(canvas);

    protected override void DrawRoof(SKCanvas canvas) => Roofs.Leaves(canvas);

    protected override void DrawPipe(SKCanvas canvas, Way way) => Pipes.Draw(canvas, way, Rgb(0xB07846), Rgb(0xD9A066), Rgb(0xFFD79C));

    public override void Decoration(SKCanvas canvas, int seed = 0)
    {
        canvas.Fill(Oval(42, 56, 30, 11), GroundShade.Alpha(.28f), 3.5f);
        canvas.Plump(Blob(26, 60, 27, 40, 37, 40, 38, 60, 32, 62), Wood, .8f);

        var color = seed % 2 == 0 ? Rgb(0x3FC58C) : Rgb(0x63CF62);
        var crown = Union(Circle(8, 18, 15), Circle(56, 18, 15), Circle(18, -4, 16), Circle(46, -4, 16),
            Circle(32, -14, 16), Circle(32, 12, 24), Circle(18, 32, 14), Circle(46, 32, 14));
        canvas.Plump(crown, color, 1.8f);
        using (canvas.Inside(crown))
        {
            var light = Rgb(0xF4FFC8);
            canvas.Fill(Oval(22, -4, 17, 12, -25), light.Alpha(.353f), 4);
            canvas.Fill(Oval(14, 20, 9, 6, -25), light.Alpha(.275f), 3);
            canvas.Fill(Oval(44, 26, 10, 5, -20), light.Alpha(.197f), 3);
        }
        canvas.Stroke(crown, Outline(color), 3);
        foreach (var (x, y) in new[] { (18, 4), (42, -4), (50, 18), (30, 22), (12, 24) })
        {
            canvas.Plump(Circle(x, y, 5.2f), Tangerine, .5f, 2);
            canvas.Fill(Circle(x - 1.6f, y - 1.8f, 1.4f), White);
        }
    }

    /// <summary>Draws grass, a daisy or two fallen leaves.</summary>
    protected override void DrawMotif(SKCanvas canvas, float x, float y, int variant, SKColor floor)
    {
        var green = Mix(floor, Leaf, .38f);
        if (variant <= 4)
            for (int i = -1; i < 2; i++)
                canvas.Stroke(Curve(x + i * 4, y + 6, x + i * 5, y, x + i * 6, y - (i == 0 ? 6 : 3)), green, 2.6f);
        else if (variant == 5)
            Daisy(canvas, x, y, 3.4f, 3.4f, 2.5f, 2.1f, .95f);
        else
        {
            canvas.Fill(Oval(x, y, 4, 2.6f, 20), green.Alpha(.7f));
            canvas.Fill(Oval(x + 9, y + 5, 3, 2, -20), green.Alpha(.6f));
        }
    }
}
