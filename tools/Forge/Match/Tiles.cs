using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Match;

/// <summary>
/// Everything that stands on the board, in one theme. A cell has 64 x 64 units with its corner at 0, 0. Things reach up to 13 units above
/// the cell, so that they look tall without hiding what is behind them. Seeds choose between variants.
/// </summary>
abstract class Tiles
{
    /// <summary>The folder of the theme.</summary>
    public abstract string Name { get; }

    protected abstract SceneryColors SceneryColors { get; }

    /// <summary>The colour of the shadows of players and items on this ground.</summary>
    protected abstract SKColor Shade { get; }

    public Scenery Scenery => new(Name, SceneryColors);

    const int FloorVariants = 8;

    public IEnumerable<Sprite> Sprites()
    {
        var folder = $"ingame/map/{Name}";
        for (int i = 0; i < FloorVariants; i++)
        {
            int seed = i;
            yield return new($"{folder}/tile/floor_a{Variant(i)}", canvas => DrawFloor(canvas, FloorColors.First, seed)) { Frame = new(-32, -32, 32, 32) };
            yield return new($"{folder}/tile/floor_b{Variant(i)}", canvas => DrawFloor(canvas, FloorColors.Second, seed)) { Frame = new(-32, -32, 32, 32) };
        }
        for (int i = 0; i < 3; i++)
        {
            int seed = i;
            yield return InCell($"{folder}/object/rock{Variant(i)}", canvas => Solid(canvas, seed));
            yield return InCell($"{folder}/object/bush{Variant(i)}", canvas => Bush(canvas, seed));
        }
        yield return InCell($"{folder}/object/box", canvas => Breakable(canvas, 0));
        yield return InCell($"{folder}/object/box_2", canvas => Breakable(canvas, 1));
        yield return InCell($"{folder}/object/crate", canvas =>
        {
            DrawBlockShadow(canvas, .35f);
            DrawCrate(canvas);
        });
        yield return InCell($"{folder}/object/crate_cracked", canvas =>
        {
            DrawBlockShadow(canvas, .35f);
            DrawCrate(canvas);
            Crates.Crack(canvas);
        });
        yield return new($"{folder}/object/roof", DrawRoof) { Frame = Roofs.Frame };
        yield return new($"{folder}/object/roof_tall", DrawRoof) { Frame = Roofs.Frame };
        yield return new($"{folder}/object/roof_eaves", Roofs.Eaves) { Frame = Roofs.EavesFrame };
        yield return new($"{folder}/object/shrub", canvas =>
        {
            using (canvas.At(-27, -25, .85f))
                Bush(canvas, 1);
        });
        yield return InCell($"{folder}/object/log", canvas =>
        {
            DrawBlockShadow(canvas, .31f);
            DrawRoller(canvas);
        });
        foreach (var way in Enum.GetValues<Way>())
            yield return InCell($"{folder}/object/pipe_{way.ToString().ToLowerInvariant()}", canvas =>
            {
                DrawBlockShadow(canvas, .35f);
                DrawPipe(canvas, way);
            });
        yield return new($"{folder}/object/edge", canvas => DrawOpenWater(canvas, SceneryColors.Sea[1])) { Frame = new(-32, -32, 32, 32) };
        yield return new($"{folder}/object/edge_round", canvas =>
        {
            using (canvas.Inside(Edges(-32, -32, 32, 32, CoastRadius)))
                DrawOpenWater(canvas, SceneryColors.Sea[1]);
        })
        { Frame = new(-32, -32, 32, 32) };
        yield return new($"{folder}/object/edge_cove", canvas => DrawCove(canvas, SceneryColors)) { Frame = new(-32, -32, 32, 32) };
        yield return new($"{folder}/object/edge_shore", canvas => DrawShore(canvas, SceneryColors, 5));
        yield return new($"{folder}/object/edge_shore_round", canvas => DrawShore(canvas, SceneryColors, CoastRadius));
        foreach (var sprite in Grounds.Sprites($"{folder}/tile", FloorColors.First, SceneryColors.Sea[1], Slick))
            yield return sprite;
        yield return InCell($"{folder}/deco/tall", canvas => Decoration(canvas, 0));
        yield return InCell($"{folder}/deco/tall_2", canvas => Decoration(canvas, 1));
        yield return new(folder + "/item/shadow_00", canvas => canvas.Fill(Oval(0, 0, 24, 10.5f), Shade.Alpha(.4f), 2.5f));
        foreach (var sprite in Items.Sprites(folder + "/item").Concat(SkillIcons.PowerSigns(folder + "/item")))
            yield return sprite;
        foreach (var sprite in Scenery.Pieces())
            yield return sprite;
    }

    static string Variant(int index) => index == 0 ? "" : $"_{index + 1}";

    static Sprite InCell(string path, Action<SKCanvas> draw) => new(path, canvas =>
    {
        canvas.Translate(-32, -32);
        draw(canvas);
    });

    public void Solid(SKCanvas canvas, int seed = 0)
    {
        DrawBlockShadow(canvas, .35f);
        DrawSolid(canvas, seed);
    }

    /// <summary>Draws a block that water breaks. It always has the sign of a drop.</summary>
    public void Breakable(SKCanvas canvas, int seed = 0)
    {
        DrawBlockShadow(canvas, .31f);
        DrawBreakable(canvas, seed);
    }

    /// <summary>Draws soft lobes without straight edges, so that players see that they can walk into the bush.</summary>
    public void Bush(SKCanvas canvas, int seed = 0)
    {
        canvas.Fill(Oval(37, 44, 33, 24), GroundShade.Alpha(.26f), 3.5f);
        DrawBush(canvas, seed);
    }

    /// <summary>Draws taller things, which stand only around the board.</summary>
    public abstract void Decoration(SKCanvas canvas, int seed = 0);

    protected abstract void DrawSolid(SKCanvas canvas, int seed);
    protected abstract void DrawBreakable(SKCanvas canvas, int seed);
    protected abstract void DrawBush(SKCanvas canvas, int seed);
    protected abstract void DrawCrate(SKCanvas canvas);
    protected abstract void DrawRoller(SKCanvas canvas);
    protected abstract void DrawRoof(SKCanvas canvas);
    protected abstract void DrawPipe(SKCanvas canvas, Way way);

    /// <summary>The radius of the corners of open water.</summary>
    const float CoastRadius = 26;

    static void DrawBlockShadow(SKCanvas canvas, float alpha) =>
        canvas.Fill(Edges(5, 8, 72, 69, 16), GroundShade.Alpha(alpha), 3);

    static void DrawOpenWater(SKCanvas canvas, SKColor water)
    {
        canvas.Fill(new SKRect(-32, -32, 32, 32), water);
        foreach (var (x, y) in new[] { (-13, -11), (13, 9) })
            canvas.Stroke(Curve(x - 11, y, x - 5.5f, y - 4, x, y, x + 5.5f, y + 4, x + 11, y), White.Alpha(.5f), 2.6f);
    }

    /// <summary>Draws the shore, which lies under all open water. So the foam is visible only around the outermost cells.</summary>
    static void DrawShore(SKCanvas canvas, SceneryColors colors, float corner)
    {
        canvas.Fill(Edges(-44, -44, 44, 44, corner + 12), colors.WetGround.Alpha(.8f), 1.5f);
        canvas.Fill(Edges(-41, -41, 41, 41, corner + 9), colors.Foam);
        canvas.Fill(Edges(-37.5f, -37.5f, 37.5f, 37.5f, corner + 5.5f), Mix(colors.Sea[1], White, .45f));
    }

    /// <summary>
    /// Draws water that rounds off the upper left corner of a piece of land, with the same coast as <see cref="DrawShore"/>.
    /// </summary>
    static void DrawCove(SKCanvas canvas, SceneryColors colors)
    {
        const float Middle = CoastRadius - 32;
        using var area = Edges(-32, -32, Middle, Middle).Op(Circle(Middle, Middle, CoastRadius - 12), SKPathOp.Difference);
        using (canvas.Inside(area))
        {
            canvas.Fill(Edges(-32, -32, Middle, Middle), colors.Sea[1]);
            canvas.Fill(Circle(Middle, Middle, CoastRadius), Mix(colors.Sea[1], White, .45f));
            canvas.Fill(Circle(Middle, Middle, CoastRadius - 5.5f), colors.Foam);
            canvas.Fill(Circle(Middle, Middle, CoastRadius - 9), colors.WetGround);
        }
    }

    // ---- floor

    /// <summary>The colour of slippery cells.</summary>
    protected abstract SKColor Slick { get; }

    /// <summary>Two similar tones. They make it possible to count the cells, but keep the floor calm.</summary>
    protected abstract (SKColor First, SKColor Second) FloorColors { get; }

    /// <summary>Draws something small and pale around this place. The variant chooses between several things.</summary>
    protected abstract void DrawMotif(SKCanvas canvas, float x, float y, int variant, SKColor floor);

    /// <summary>Draws a cell of the floor. The first variant has no motif, and the game uses it for half of the cells.</summary>
    void DrawFloor(SKCanvas canvas, SKColor color, int variant)
    {
        canvas.Translate(-32, -32);
        canvas.Fill(new SKRect(0, 0, 64, 64), color);
        var pad = Edges(2.5f, 2.5f, 61.5f, 61.5f, 11);
        canvas.Fill(pad.Moved(0, 1.2f), Shaded(color, .1f));
        canvas.Fill(pad, Lit(color, .3f));
        canvas.Fill(Edges(3.5f, 4.5f, 60.5f, 60.5f, 10), Mix(color, Lit(color, .3f), .45f));
        if (variant > 0)
            DrawMotif(canvas, 14 + Scatter(variant * 5) * 32, 16 + Scatter(variant * 9) * 30, variant, color);
    }

    // ---- parts shared by several themes

    /// <summary>Draws a stone with a light top and a darker front. With the shading of one round body, it would look like an egg.</summary>
    protected static SKPath Boulder(SKCanvas canvas, SKColor color, SKColor topLight, SKColor topDark)
    {
        var stone = Blob(2, 22, 4, 4, 15, -9, 34, -12, 51, -8, 60, 4, 62, 22, 62.5f, 45, 57, 58, 44, 62, 20, 62, 7, 58, 1.5f, 45);
        canvas.Plump(stone, color, 1.2f);
        using (canvas.Inside(stone))
        {
            var front = Blob(-6, 20, 3, 31, 16, 37, 34, 38.5f, 50, 36, 61, 30, 70, 18, 74, 80, -10, 80);
            canvas.Fill(front, Down(30, 64, Shaded(color, .08f), Shaded(color, .28f)));
            canvas.Fill(Oval(45, 51, 7, 4.2f, -10), Shaded(color, .36f).Alpha(.5f));
            canvas.Fill(Oval(45, 52.4f, 6, 2.6f, -10), Lit(color, .2f).Alpha(.35f));
            canvas.Fill(Oval(19, 49, 4.6f, 3, 8), Shaded(color, .36f).Alpha(.45f));

            var top = Blob(4, 18, 7, 3, 17, -7, 34, -10, 50, -6, 58, 5, 59.5f, 20, 51, 31.5f, 34, 35, 16, 33, 7, 27);
            canvas.Fill(top, Linear(10, -10, 45, 38, topLight, topDark));
            canvas.Rim(top, -1.5f, -2.2f, 1, White.Alpha(.65f));
            canvas.Fill(Oval(42, 17, 7, 4, 12), Shaded(topDark, .16f).Alpha(.6f), .6f);
            canvas.Fill(Oval(33, 26, 3.4f, 2), Shaded(topDark, .16f).Alpha(.6f), .5f);
        }
        canvas.Stroke(stone, Outline(color), 3);
        return stone;
    }

    /// <summary>Draws a bush of nine lobes. The front ones are lighter and lie over the others.</summary>
    protected static void LeafyBush(SKCanvas canvas, SKColor color)
    {
        (float X, float Y, float Radius)[] lobes =
        [
            (15, 9, 14), (33, 2, 15), (50, 11, 13.5f),
            (10, 28, 13), (54, 29, 13), (32, 24, 22),
            (13, 45, 14), (32, 49, 15), (51, 46, 13.5f),
        ];
        var bush = Union(lobes.Select(lobe => Circle(lobe.X, lobe.Y, lobe.Radius)));
        canvas.Plump(bush, color, 1.3f);
        using (canvas.Inside(bush))
        {
            canvas.Fill(Blob(-5, 42, 20, 50, 32, 54, 48, 50, 70, 40, 70, 80, -5, 80), Shaded(color, .35f).Alpha(.35f), 2);
            foreach (var (x, y, radius) in lobes.OrderBy(lobe => lobe.Y))
            {
                var lobe = Circle(x - 1, y - 1, radius * .82f);
                canvas.Fill(lobe.Moved(1.5f, 2.8f), Shaded(color, .3f).Alpha(.28f), .6f);
                canvas.Fill(lobe, Linear(x - radius, y - radius, x + radius * .5f, y + radius,
                    Lit(color, .5f), Lit(color, .08f), color.Alpha(.6f)));
            }
            foreach (var (x, y, radius) in lobes)
                canvas.Fill(Oval(x - radius * .36f, y - radius * .42f, radius * .3f, radius * .17f, -30), Rgb(0xFBFFD8, .667f), .4f);
        }
        canvas.Stroke(bush, Outline(color), 3);
    }

    /// <summary>Draws the cream-coloured drop that marks everything which water breaks.</summary>
    protected static void DropMark(SKCanvas canvas, float y, float radius, SKColor color) =>
        canvas.Fill(Teams.Drop(32, y, radius), color);

    protected static void Berry(SKCanvas canvas, float x, float y, float radius, float edge, SKColor color)
    {
        canvas.Fill(Circle(x, y, radius + edge), Outline(Coral));
        canvas.Fill(Circle(x, y, radius), color);
        canvas.Fill(Circle(x - .8f, y - .9f, .9f), White);
    }
}
