/*
 * Draws the building pieces for rooms around the centre of a cell of 64 units. Sprites first
 * yields a full set for each theme, in a folder named after its letter, and then the pieces that
 * all themes share. The draw methods take their colours from the Theme record and often choose
 * different shapes by its letter. ChapterPictures looks pieces up by these names, so a new name
 * must be changed there as well.
 */
using Kiv.Forge.Drawing;
using Kiv.Forge.Skills;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.MonsterMode;

/// <summary>Pieces for rooms of any size, in the themes of the three chapters. Each piece fills one cell.</summary>
static class Rooms
{
    /// <summary>
    /// The frame for pieces that must fill the cell exactly. Pieces that reach beyond it, such as
    /// the wall that starts at y -36, are made without this frame.
    /// </summary>
    static readonly SKRect Cell = new(-32, -32, 32, 32);

    /// <summary>
    /// Letter is both the folder name and the switch for shapes in the draw methods. A new letter
    /// falls into their last branches, so DrawTall would give it a palm.
    /// </summary>
    sealed record Theme(char Letter, SKColor Dark, SKColor Bright, SKColor Pool, SKColor Wall, SKColor Rock, SKColor Coral);

    static readonly Theme[] Themes =
    [
        new('f', Rgb(0xFBE9C2), Rgb(0xFFF5DA), Rgb(0x5CD3EA), Rgb(0xF4B262), Rgb(0x8FA0CC), Rgb(0xFF8FB4)),
        new('v', Rgb(0xE8C9A0), Rgb(0xF2DAB6), Rgb(0x3FA5DC), Rgb(0xA56F48), Rgb(0x5F86B8), Rgb(0xB98AF0)),
        new('c', Rgb(0xE9DDFA), Rgb(0xF8EEFF), Rgb(0x62C4F0), Rgb(0xB58AF0), Rgb(0x6E7FD8), Rgb(0xFF9F6B)),
    ];

    public static IEnumerable<Sprite> Sprites()
    {
        foreach (var theme in Themes)
        {
            // The callbacks run later and hold on to theme. That works because foreach gives each
            // round its own variable.
            Sprite Piece(string name, Action<SKCanvas, Theme> draw) => new($"monstermode/rooms/{theme.Letter}/{name}", canvas => draw(canvas, theme));
            foreach (var variant in new[] { 0, 1, 2 })
            {
                // The callback keeps variant, so the loop is a foreach over an array; the counter
                // of a for loop would be shared by all callbacks. The floor colour is passed on
                // its own because one theme has a dark and a bright floor.
                yield return Piece($"dark_{variant}", (canvas, _) => DrawFloor(canvas, theme, theme.Dark, variant)) with { Frame = Cell };
                yield return Piece($"bright_{variant}", (canvas, _) => DrawFloor(canvas, theme, theme.Bright, variant)) with { Frame = Cell };
            }
            yield return Piece("pool", DrawPool) with { Frame = Cell };
            yield return Piece("wall", DrawWall);
            yield return Piece("rock", DrawRock);
            yield return Piece("coral", (canvas, _) => DrawCoral(canvas, theme.Coral, 1));
            yield return Piece("post", DrawPost);
            yield return Piece("tall", DrawTall);
        }
        // Pieces without a theme. The key becomes the name of the sprite, and none of them sets a
        // frame.
        foreach (var (name, draw) in new Dictionary<string, Action<SKCanvas>>
        {
            ["current"] = canvas => canvas.Stroke(Svg("M-15,8 L0,-7 L15,8"), White, 7),
            ["ripple"] = canvas => canvas.Stroke(Curve(-18, 0, -9, -6, 0, 0, 9, 6, 18, 0), White, 3),
            ["foam"] = canvas => canvas.Fill(Circle(0, 0, 48), White),
            ["jetty"] = DrawJetty, ["stairs"] = DrawStairs, ["gate"] = DrawGate, ["sign"] = DrawSign,
            ["boss"] = canvas => DrawBossSign(canvas, Tangerine, false), ["last_boss"] = canvas => DrawBossSign(canvas, Coral, true),
            ["way_out"] = canvas => canvas.Toy(Svg("M-18,-8 L2,-8 L2,-19 L22,0 L2,19 L2,8 L-18,8 Z").Puffed(4), Sun, 2.6f, 3),
        })
            yield return new($"monstermode/rooms/{name}", draw);
        // The shade is strongest at the top edge of the cell and has faded out at y -8.
        yield return new("monstermode/rooms/edge_shadow", canvas =>
            canvas.Fill(Edges(-32, -32, 32, 32), Down(-32, -8, GroundShade.Alpha(.3f), GroundShade.Alpha(0))))
            { Frame = Cell };
        yield return new("monstermode/rooms/bank", canvas =>
        {
            canvas.Fill(Edges(-32, -32, 32, -23), White.Alpha(.8f));
            canvas.Fill(Edges(-32, -32, 32, -29), Outline(Blue).Alpha(.75f));
        }) { Frame = Cell };
        // Fills only the corner, with the same widths of 9 and 3 units and the same colours as the
        // strips of the bank. Change both together, or the strips will no longer meet cleanly.
        yield return new("monstermode/rooms/bank_corner", canvas =>
        {
            canvas.Fill(Edges(-32, -32, -23, -23), White.Alpha(.8f));
            canvas.Fill(Edges(-32, -32, -29, -29), Outline(Blue).Alpha(.75f));
        }) { Frame = Cell };
    }

    /// <summary>
    /// Theme v gets planks in every variant. In the other themes variant 0 stays plain, 1 gets thin
    /// lines and 2 a star.
    /// </summary>
    static void DrawFloor(SKCanvas canvas, Theme theme, SKColor color, int variant)
    {
        canvas.Fill(Cell, color);
        var line = Shaded(color, .13f);
        if (theme.Letter == 'v')
        {
            // The variant shifts the joints between planks: the upper one stands at x -20, -6 or 8
            // and the lower one at 22, 5 or -12, so neighbouring cells look different.
            canvas.Stroke(Svg($"M-32,-31 H32 M-32,0 H32 M{variant * 14 - 20},-31 V0 M{22 - variant * 17},0 V32"), line, 1.6f);
            // The grain is stroked each time, but its alpha is 0 except in variant 1.
            canvas.Stroke(Curve(-14, 14, -4, 11, 8, 15), line.Alpha(variant == 1 ? .7f : 0), 1.3f);
        }
        else if (variant == 1)
            canvas.Stroke(theme.Letter == 'f' ? Svg("M-18,6 q6,-5 12,0 t12,0 M-4,16 q6,-5 12,0 t12,0") : Union(Circle(-8, 6, 6), Circle(6, -7, 3)),
                line.Alpha(.6f), 1.8f);
        else if (variant == 2)
            canvas.Fill(Star(10, -8, 8, 4, 5, -70, 2), Mix(theme.Letter == 'f' ? Tangerine : Pink, color, .68f));
    }

    static void DrawPool(SKCanvas canvas, Theme theme)
    {
        canvas.Fill(Cell, theme.Pool);
        canvas.Stroke(Svg("M-20,-6 q5,-4 10,0 t10,0 M0,14 q5,-4 10,0 t10,0"), White.Alpha(.55f), 2.4f);
    }

    static void DrawWall(SKCanvas canvas, Theme theme)
    {
        if (theme.Letter == 'c')
        {
            // This theme builds its wall from four balls instead of a block. They overlap each
            // other and reach about 3 units past the cell, so that walls side by side leave no
            // gaps.
            foreach (var (x, y, size, color) in new[] { (-14, -14, 21, theme.Wall), (15, -12, 20, Pink.Base), (-13, 13, 20, Pink.Light),
                (14, 14, 21, theme.Wall) })
            {
                canvas.Plump(Circle(x, y, size), color, 1, 2.6f);
                canvas.Stroke(Circle(x, y - 2, 5), Shaded(color, .25f), 2.2f);
            }
            return;
        }
        var block = Edges(-32, -36, 32, 32, theme.Letter == 'f' ? 13 : 6);
        canvas.Plump(block, Lit(theme.Wall, .15f), 1.1f);
        // The darker foot runs to y 34, below the block, and is cut to the block's rounded
        // corners. The outline is stroked last to cover its edge.
        using (canvas.Inside(block))
            canvas.Fill(Edges(-32, 14, 32, 34), Shaded(theme.Wall, .22f));
        canvas.Stroke(theme.Letter == 'f' ? Svg("M-12,16 V30 M14,16 V30 M-12,-12 q6,-5 12,0 t12,0") : Svg("M-30,-19 H30 M-30,-3 H30 M-22,23 h.1 M22,23 h.1"),
            Shaded(theme.Wall, .4f).Alpha(.7f), 2.4f);
        canvas.Stroke(block, Outline(theme.Wall), 3);
    }

    /// <summary>
    /// The shared shadow reaches further to the right and down than to the left and up. It must be
    /// drawn before the piece that stands on it.
    /// </summary>
    static void Shadow(SKCanvas canvas) => canvas.Fill(Edges(-26, -16, 37, 36, 18), GroundShade.Alpha(.3f), 3);

    static void DrawRock(SKCanvas canvas, Theme theme)
    {
        Shadow(canvas);
        canvas.Plump(Blob(-30, 20, -28, -20, -12, -39, 16, -37, 29, -14, 30, 21, 16, 30, -16, 30), theme.Rock, 1.3f);
        canvas.Stroke(Svg("M-18,8 L-8,12 L-6,22 M14,-18 L19,-8"), Shaded(theme.Rock, .3f), 2.2f);
        canvas.Plump(Star(13, 12, 10, 5, 5, -70, 3), Sun, .5f, 2);
        canvas.Shine(-13, -26, 7, 3.4f);
    }

    /// <summary>
    /// Height stretches the branches upwards from y 14, so the foot stays in place. The colour is a
    /// parameter because DrawTall asks for pink.
    /// </summary>
    static void DrawCoral(SKCanvas canvas, SKColor color, float height)
    {
        Shadow(canvas);
        canvas.Plump(Edges(-29, 6, 29, 30, 12), Shaded(color, .3f));
        canvas.Plump(Tube("M0,14 V-32 M0,10 Q-22,8 -22,-20 M0,6 Q22,4 22,-24 M0,-12 L-9,-20", 15).Scaled(1, height, 0, 14), color);
        // The dots follow the stretched branches by the same rule but stay round, as only their
        // centres move. At height 1.7 the dot at y -29 goes to 14 - 43 * 1.7 = -59.1.
        foreach (var (x, y) in new[] { (-22, -18), (0, -29), (22, -21), (3, -4) })
            canvas.Fill(Circle(x, 14 + (y - 14) * height, 2.6f), White.Alpha(.8f));
    }

    static void DrawPost(SKCanvas canvas, Theme theme)
    {
        Shadow(canvas);
        canvas.Plump(Edges(-26, -30, 26, 30, 15), Wood, 1.1f);
        canvas.Plump(Oval(0, -27, 26, 13), Wood.Light, .5f);
        canvas.Stroke(Oval(0, -27, 12, 5.5f), Wood, 2);
        canvas.Lines(Cream, 4.4f, Curve(-26, 0, 0, 12, 26, 0), Curve(-26, 8, 0, 20, 26, 8));
    }

    /// <summary>Draws a tall thing that stands in the sea around a room.</summary>
    static void DrawTall(SKCanvas canvas, Theme theme)
    {
        canvas.Fill(Oval(0, 24, 54, 24), White.Alpha(.6f));
        if (theme.Letter == 'c')
            DrawCoral(canvas, Pink, 1.7f);
        else if (theme.Letter == 'v')
        {
            // The mast and sails come before the hull, which hides the foot of the mast.
            canvas.Lines(Wood, 5, Line(0, 14, 0, -70));
            canvas.Plump(Svg("M5,-68 Q44,-36 42,0 L5,0 Z"), Paper);
            canvas.Plump(Svg("M-5,-52 L-34,0 L-5,0 Z"), Sun);
            canvas.Plump(Svg("M-46,8 L48,8 Q40,34 22,34 L-24,34 Q-40,34 -46,8 Z"), Coral);
        }
        else
        {
            canvas.Plump(Oval(0, 22, 44, 17), Sand);
            canvas.Plump(Tube("M-2,20 Q-8,-14 6,-44", 12), Wood);
            // Each leaf turns around (6, -46), near the top of the trunk. Its inner end lies at x
            // 5 before the turn, so all leaves seem to grow from that point.
            foreach (var turn in new[] { -160, -20, -115, -65, 160, 20 })
                canvas.Plump(Oval(30, -46, 25, 10).Turned(turn, 6, -46), Leaf, .7f, 2.6f);
        }
    }

    static void DrawJetty(SKCanvas canvas)
    {
        // Three planks of 21.3 units fill the width of 64. Their length of 68 reaches 2 units past
        // the cell at both ends, to overlap what lies there.
        for (int i = 0; i < 3; i++)
            canvas.Plump(Rect(-32 + i * 21.3f, -34, 21.3f, 68, 4), Wood.Light, .6f, 2.4f);
    }

    static void DrawStairs(SKCanvas canvas)
    {
        canvas.Plump(Edges(-32, -40, 50, 40, 14), Wood);
        // Each step starts 2 units lower and is 2 units shorter, so all end at y 31. They are 19
        // wide but 18 apart, which hides the seams, and they turn bluer to the right.
        for (int i = 0; i < 4; i++)
            canvas.Plump(Rect(-30 + i * 18, -31 + i * 2, 19, 62 - i * 2, 3), Mix(Sand, Blue.Dark, i * .3f), .5f, 2);
    }

    static void DrawGate(SKCanvas canvas)
    {
        // The stakes go from top to bottom, so each covers the lower part of the one behind it.
        // The lock is drawn last and sits on the middle stake.
        foreach (var y in new[] { -22, 0, 22 })
        {
            var stake = Edges(-12, y - 30, 12, y + 12, 10);
            canvas.Plump(stake, y == 0 ? Paper : Coral, .8f);
        }
        canvas.Lines(Sun, 3, Svg("M-5,-6 V-11 a5,5 0 0 1 10,0 V-6"));
        canvas.Plump(Edges(-9, -7, 9, 8, 4), Sun, .5f, 2.4f);
    }

    static void DrawSign(SKCanvas canvas)
    {
        canvas.Plump(Edges(-5, 0, 5, 46, 4), Wood);
        canvas.Plump(Edges(-34, -27, 34, 25, 12), Cream, 1, 3.4f);
    }

    /// <summary>Draws the head on the sign before a boss. No boss looks like it, because the same sign stands before many of them.</summary>
    static void DrawBossSign(SKCanvas canvas, Tone tone, bool isLast)
    {
        // The horns go under the head, which hides their roots.
        var horn = Svg("M-13,0 C-21,-6 -22,-15 -17,-22 C-14,-15 -9,-11 -3,-9 Z");
        canvas.Part(Cream, horn, horn.Mirrored());
        canvas.Part(tone, Oval(0, 4, 17, 14));
        canvas.Eyes(0, 3, 7, 2.6f);
        canvas.Stroke(Svg("M-11,-5 L-4,-2 M11,-5 L4,-2"), Ink, 2.2f);
        if (isLast)
            canvas.Fill(Svg("M-8,10 H8 L5,15 L2,10 H-2 L-5,15 Z"), White);
    }
}
