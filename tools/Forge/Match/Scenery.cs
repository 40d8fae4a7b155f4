using System.Globalization;
using System.Text;
using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Match;

/// <summary>The colours around the board: water, its shallow rims, the ground and the hedge.</summary>
sealed record SceneryColors(SKColor[] Sea, SKColor Shallow, SKColor Shallower, SKColor Foam, SKColor WetGround, SKColor Ground, SKColor Grain,
    SKColor Hedge, SKColor HedgeLight, SKColor HedgeSide, SKColor HedgeInside, Tone HedgeLine, SKColor[] Light);

/// <summary>The island, hedge and trees around boards of each size, as templates that consist of sprites.</summary>
sealed class Scenery(string theme, SceneryColors colors)
{
    const float Cell = 64;

    /// <summary>How many cells around the board are visible in the widest and in the highest window.</summary>
    const int Aside = 5, Beyond = 3;

    /// <summary>The width of the hedge's pieces, including their shadow.</summary>
    const float Hedge = 44;

    /// <summary>The sizes of all boards. The last ones belong to boards of lessons and minigames, which have no file.</summary>
    public static readonly (int Columns, int Rows)[] BoardSizes =
    [
        .. MapPictures.ReadMaps().Select(file => (file.Map.GetProperty("cols").GetInt32(), file.Map.GetProperty("rows").GetInt32()))
            .Union([(11, 8), (15, 13), (40, 9)]),
    ];

    string Folder => $"ingame/map/{theme}/deco";

    /// <summary>The ground and the light for each size.</summary>
    public IEnumerable<Sprite> Grounds()
    {
        foreach (var (columns, rows) in BoardSizes)
        {
            var frame = SKRect.Inflate(new(0, 0, columns * Cell, rows * Cell), Aside * Cell, Beyond * Cell);
            frame.Offset(-columns * Cell / 2, -rows * Cell / 2);
            yield return new($"{Folder}/ground_{columns}x{rows}", canvas => DrawGround(canvas, frame, columns, rows))
                { Frame = frame, Scale = columns > 21 ? .625f : .75f };
            yield return new($"{Folder}/light_{columns}x{rows}", canvas => DrawLight(canvas, columns, rows))
                { Frame = SKRect.Create(-columns * Cell / 2, -rows * Cell / 2, columns * Cell, rows * Cell), Scale = .25f };
        }
    }

    /// <summary>The pieces that are the same for all sizes.</summary>
    public IEnumerable<Sprite> Pieces()
    {
        // the pieces are cut out of the hedge around a board of 3 x 3 cells, with pivots in the board's corner or in the middle of its edge
        const float near = Cell, far = 2 * Cell, end = 3 * Cell;
        foreach (var (name, frame, x, y) in new[]
        {
            ("top_left", new SKRect(-Hedge, -Hedge, 0, 0), 0f, 0f), ("top", new SKRect(near, -Hedge, far, 0), near + 32, 0),
            ("top_right", new SKRect(end, -Hedge, end + Hedge, 0), end, 0), ("left", new SKRect(-Hedge, near, 0, far), 0, near + 32),
            ("right", new SKRect(end, near, end + Hedge, far), end, near + 32), ("bottom_left", new SKRect(-Hedge, end, 0, end + Hedge), 0, end),
            ("bottom", new SKRect(near, end, far, end + Hedge), near + 32, end), ("bottom_right", new SKRect(end, end, end + Hedge, end + Hedge), end, end),
        })
            yield return new($"{Folder}/hedge_{name}", canvas =>
            {
                canvas.Translate(-x, -y);
                DrawHedge(canvas);
            })
            { Frame = new(frame.Left - x, frame.Top - y, frame.Right - x, frame.Bottom - y) };

        yield return new($"{Folder}/starfish", canvas => DrawStarfish(canvas, Coral));
        yield return new($"{Folder}/starfish_2", canvas => DrawStarfish(canvas, Tangerine));
        yield return new($"{Folder}/shell", DrawShell);
        Action<SKCanvas, SKColor> drawFloating = theme == "sea" ? DrawJellyfish : DrawSwimRing;
        yield return new($"{Folder}/floating", canvas => drawFloating(canvas, Coral));
        yield return new($"{Folder}/floating_2", canvas => drawFloating(canvas, Sun));
    }

    // ---- the template of one board size

    public string Template(int columns, int rows)
    {
        var text = new StringBuilder("node #Scenery\n");
        int order = 0;
        void Put(string sprite, float x, float y, float scale = 1)
        {
            text.Append(CultureInfo.InvariantCulture, $"  sprite sprite=Ingame/Map/{theme}/deco/{sprite} order={order++}");
            if ((x, y) != (columns / 2f, rows / 2f))
                text.Append(CultureInfo.InvariantCulture, $" at={x - columns / 2f:0.###},{rows / 2f - y:0.###}");
            text.Append(scale == 1 ? "\n" : string.Create(CultureInfo.InvariantCulture, $" scale={scale:0.##}\n"));
        }

        Put($"ground_{columns}x{rows}", columns / 2f, rows / 2f);
        foreach (var (sprite, x, y, scale) in Litter(columns, rows))
            Put(sprite, x, y, scale);
        foreach (var (x, y, scale, seed) in BackTrees(columns))
            Put(seed == 0 ? "tall" : "tall_2", x, y, scale);

        for (int column = 0; column < columns; column++)
            Put("hedge_top", column + .5f, 0);
        for (int row = 0; row < rows; row++)
        {
            Put("hedge_left", 0, row + .5f);
            Put("hedge_right", columns, row + .5f);
        }
        for (int column = 0; column < columns; column++)
            Put("hedge_bottom", column + .5f, rows);
        Put("hedge_top_left", 0, 0);
        Put("hedge_top_right", columns, 0);
        Put("hedge_bottom_left", 0, rows);
        Put("hedge_bottom_right", columns, rows);

        for (float y = 1.9f, side = 0; y < rows - .5f; y += 1.9f, side++)
            Put((int)side % 2 == 0 ? "tall_2" : "tall", (int)side % 2 == 0 ? -.76f - Scatter(y) * .12f
                : columns + .74f + Scatter(y) * .12f, y, .8f + Scatter(side) * .08f);
        return text.ToString();
    }

    /// <summary>The trees above the board. There are none in the middle, since the timer would cover them.</summary>
    static IEnumerable<(float X, float Y, float Scale, int Seed)> BackTrees(int columns)
    {
        const float underTimer = 3.2f;
        int seed = 0;
        for (float x = -.6f; x < columns + .7f; x += 1 + Scatter(x) * .12f, seed++)
            if (Math.Abs(x - columns / 2f) > underTimer)
                yield return (x, -.42f - Scatter(seed + 2) * .1f, .72f + Scatter(seed) * .14f, seed % 2);
    }

    /// <summary>Things on the beach and in the water, far enough from each other.</summary>
    static IEnumerable<(string Sprite, float X, float Y, float Scale)> Litter(int columns, int rows)
    {
        yield return ("shell", -.72f, 3.7f, 1);
        yield return ("starfish", -.88f, 7.5f, 1);
        yield return ("shell", columns + .62f, 1.8f, 1);
        yield return ("starfish_2", columns + .75f, 5.7f, 1);
        yield return ("starfish_2", columns * .22f, rows + .78f, .9f);
        yield return ("shell", columns * .64f, rows + .74f, 1);
        yield return ("floating", -2, rows * .47f, .95f);
        yield return ("floating_2", columns + 2, rows * .42f, .7f);
    }

    // ---- ground

    void DrawGround(SKCanvas canvas, SKRect frame, int columns, int rows)
    {
        canvas.Fill(Rect(frame.Left, frame.Top, frame.Width, frame.Height), Linear(frame.Left, frame.Top, frame.Right, frame.Bottom, colors.Sea));
        // The game continues the edges of the picture as far as needed, so nothing may be drawn on them.
        var open = new SKRect(frame.Left + 24, frame.Top + 10, frame.Right - 24, frame.Bottom - 10);
        int ripples = (int)(frame.Width * frame.Height / 9000);
        for (int i = 0; i < ripples; i++)
            DrawRipple(canvas, open.Left + Scatter(i) * open.Width, open.Top + Scatter(i + .5f) * open.Height, 9 + Scatter(i + 9) * 9,
                i % 3 == 0 ? .55f : .4f);

        SKPath Island(float wider) => IslandShape(columns * Cell / 2, rows * Cell / 2, wider);
        canvas.Fill(Island(30), colors.Shallow);
        canvas.Fill(Island(17), colors.Shallower);
        canvas.Stroke(Island(9), colors.Foam, 5);
        canvas.Fill(Island(6), colors.WetGround);
        var ground = Island(0);
        canvas.Fill(ground, colors.Ground);
        canvas.Rim(ground, 3, 5, 3, Lit(colors.Ground, .6f).Alpha(.863f));
        using (canvas.Inside(ground))
            for (int i = 0; i < ripples * 2; i++)
                canvas.Fill(Circle(frame.Left + Scatter(i + 200) * frame.Width, frame.Top + Scatter(i + 300.5f) * frame.Height, 1.1f + Scatter(i)),
                    colors.Grain);
    }

    static void DrawRipple(SKCanvas canvas, float x, float y, float reach, float alpha) =>
        canvas.Stroke(Curve(x - reach, y, x - reach * .5f, y - 4, x, y, x + reach * .5f, y + 4, x + reach, y), White.Alpha(alpha), 2.4f);

    /// <summary>The island's coast, which winds around the board at a distance of a little more than one cell.</summary>
    static SKPath IslandShape(float halfWidth, float halfHeight, float wider)
    {
        float[] swing = [0, -13, 11, -17, 4, -20, 6, -12, 14, -8, 2, -16];
        List<float> points = [];
        int step = 0;
        void Side(float fromX, float fromY, float toX, float toY, float outX, float outY)
        {
            int count = (int)MathF.Round(MathF.Abs(toX - fromX + toY - fromY) / 100);
            for (int i = 0; i < count; i++, step++)
            {
                float part = (i + .5f) / count, away = (outY == 0 ? 84 : 128) + wider + swing[step % swing.Length];
                points.Add(fromX + (toX - fromX) * part + outX * away);
                points.Add(fromY + (toY - fromY) * part + outY * away);
            }
        }
        Side(-halfWidth, -halfHeight, halfWidth, -halfHeight, 0, -1);
        Side(halfWidth, -halfHeight, halfWidth, halfHeight, 1, 0);
        Side(halfWidth, halfHeight, -halfWidth, halfHeight, 0, 1);
        Side(-halfWidth, halfHeight, -halfWidth, -halfHeight, -1, 0);
        return Blob([.. points]);
    }

    /// <summary>Draws sunlight from the upper left and the shadow of the hedge. This is drawn over the floor.</summary>
    void DrawLight(SKCanvas canvas, int columns, int rows)
    {
        float width = columns * Cell, height = rows * Cell;
        canvas.Translate(-width / 2, -height / 2);
        canvas.Fill(Rect(0, 0, width, height), Radial(120, 40, MathF.Max(width, height) * 1.2f,
            colors.Light, [0, .5f, 1]));
        canvas.Fill(Around(Edges(0, 0, width, height, 6)).Moved(5, 7), GroundShade.Alpha(.16f), 5);
    }

    // ---- hedge

    /// <summary>Draws a hedge around 3 x 3 cells. The pattern of its edge repeats after each cell.</summary>
    void DrawHedge(SKCanvas canvas)
    {
        const float size = 3 * Cell, lobes = 3, pitch = Cell / lobes;
        List<SKPath> parts = [Edges(-12, -14, size + 12, size + 12, 20)];
        float[] radii = [8.2f, 10.6f, 9.3f];
        for (int i = -1; i <= size / pitch; i++)
        {
            float along = (i + .5f) * pitch, radius = radii[(i + radii.Length) % radii.Length];
            parts.Add(Circle(-11, along, radius));
            parts.Add(Circle(size + 11, along, radius));
            parts.Add(Circle(along, -13, radius));
            parts.Add(Circle(along, size + 11, radius));
        }

        var hedge = Union(parts);
        var raised = Union(hedge, hedge.Moved(0, 5));
        canvas.Fill(hedge.Moved(7, 9), GroundShade.Alpha(.25f), 5);
        canvas.Stroke(raised, Outline(colors.HedgeLine), 5.4f);
        canvas.Fill(raised, colors.HedgeSide);
        canvas.Fill(hedge, colors.Hedge);
        canvas.Rim(hedge, 2.5f, 2.5f, 1.4f, colors.HedgeLight);
        canvas.Fill(Edges(-3, -3, size + 3, size + 3, 8), colors.HedgeInside);
    }

    // ---- what lies about

    static void DrawStarfish(SKCanvas canvas, SKColor color)
    {
        var star = Star(0, 0, 11, 5.6f, 5, -70, 3);
        canvas.Fill(star.Moved(2, 3), GroundShade.Alpha(.25f), 1.5f);
        canvas.Plump(star, color, .6f, 2.4f);
        canvas.Fill(Circle(0, 0, 1.6f), White);
    }

    static void DrawShell(SKCanvas canvas)
    {
        var shell = Blob(-8, 4, -6, -4, 0, -7, 6, -4, 8, 4, 0, 6);
        canvas.Fill(shell.Moved(2, 3), GroundShade.Alpha(.22f), 1.5f);
        canvas.Plump(shell, Rgb(0xFFB3C8), .5f, 2.2f);
        for (int i = -1; i < 2; i++)
            canvas.Stroke(Curve(0, 4, i * 2, 0, i * 4, -4), White.Alpha(.85f), 1.3f);
    }

    static void DrawSwimRing(SKCanvas canvas, SKColor color)
    {
        canvas.Fill(Oval(3, 9, 31, 22), Rgb(0x2D8FB8, .353f), 3);
        var ring = Oval(0, 0, 30, 23).Without(Oval(0, -1, 13, 8.5f));
        canvas.Fill(ring, Paper);
        using (canvas.Inside(ring))
            for (int i = 0; i < 4; i++)
            {
                var (start, end) = (SinCos(i * 90 + 11.46f), SinCos(i * 90 + 54.43f));
                canvas.Fill(Polygon(0, 0, 60 * start.Cos, 60 * start.Sin, 60 * end.Cos, 60 * end.Sin), color);
            }
        canvas.Rim(ring, -2, -4, 2.4f, GroundShade.Alpha(.4f));
        canvas.Rim(ring, 2, 2.5f, 1.2f, White.Alpha(.8f));
        canvas.Stroke(ring, Outline(color), 3);
        canvas.Shine(-16, -12, 7, 3, -30);
    }

    static void DrawJellyfish(SKCanvas canvas, SKColor color)
    {
        color = Lit(color, .25f);
        canvas.Fill(Oval(6, 34, 24, 8), GroundShade.Alpha(.25f), 4);
        for (int i = -2; i < 3; i++)
        {
            var arm = Curve(i * 8, 4, i * 9 + 4, 14, i * 8, 20, i * 7 - 4, 25, i * 8.5f, 31 - Math.Abs(i) * 3);
            canvas.Stroke(arm, Outline(color), 7.4f);
            canvas.Stroke(arm, Lit(color, .35f), 3);
        }
        canvas.Plump(Blob(-27, 6, -24, -12, -11, -25, 11, -25, 24, -12, 27, 6, 18, 10, 9, 6, 0, 10, -9, 6, -18, 10), color, 1.2f);
        canvas.Fill(Oval(-8, -3, 2.4f, 3.6f), Ink);
        canvas.Fill(Oval(8, -3, 2.4f, 3.6f), Ink);
        canvas.Stroke(Curve(-3, 2, 0, 5, 3, 2), Ink, 1.9f);
        canvas.Shine(-10, -16, 6, 3);
    }
}
