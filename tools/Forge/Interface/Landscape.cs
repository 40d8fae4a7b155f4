using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Interface;

/// <summary>The landscape behind the lobby: the player's island in a sunny sea. It is drawn on a canvas of 1280 x 720 units.</summary>
static class Landscape
{
    const float Width = 1280, Height = 720, Horizon = 318;

    /// <summary>How far the sky and the sea continue beyond the picture, for wider and higher screens.</summary>
    const float MoreAside = 260, MoreBelow = 160;

    /// <summary>
    /// Two sprites: sky and sea with the pivot in the middle of the canvas, and the island with
    /// the pivot below the feet of the figure on it.
    /// </summary>
    public static IEnumerable<Sprite> Sprites(string folder) =>
    [
        new(folder + "/lobby", canvas =>
        {
            canvas.Translate(-Width / 2, -Height / 2);
            DrawFar(canvas);
        })
        { Frame = SKRect.Inflate(new(-Width / 2, -Height / 2, Width / 2, Height / 2), MoreAside, MoreBelow), Scale = 1.25f },
        new(folder + "/island", canvas =>
        {
            canvas.Translate(0, -8);
            DrawIsland(canvas);
        })
        { Reach = 380 },
        new(folder + "/stage", DrawStage) { Frame = new(-146, -260, 146, 40) },
    ];

    /// <summary>Draws a sandbank in a spotlight, on which a character is shown. The pivot is below the character's feet.</summary>
    static void DrawStage(SKCanvas canvas)
    {
        canvas.Fill(Rect(-146, -260, 292, 300), Radial(0, -130, 220, Rgb(0xFFFDF0), Rgb(0xBDF1FF), Rgb(0x4CC4F4)));
        for (int i = 0; i < 12; i++)
            using (canvas.At(0, -120, 1, i * 30 + 8))
                canvas.Fill(Polygon(0, 0, 300, -34, 300, 34), White.Alpha(.22f));
        canvas.Fill(Wave(-186, -20, 372, 8, 120, 100), Rgb(0x2FB7F0, .8f));
        canvas.Fill(Wave(-226, -4, 392, 7, 140, 100), Rgb(0x1C8FDB, .85f));
        canvas.Fill(Oval(0, 8, 98, 25), Sand.Line);
        canvas.Fill(Oval(0, 6, 95, 23), Sand.Dark);
        canvas.Fill(Oval(0, 0, 95, 21), Rgb(0xFFF1CC));
        canvas.Fill(Oval(5, 2, 56, 9), Shade.Alpha(.35f), 4);
    }

    static void DrawFar(SKCanvas canvas)
    {
        DrawSky(canvas);
        DrawSea(canvas);
        DrawIslet(canvas, 748, 356, 112, 19);
        DrawSlide(canvas, 716, 354, .8f, 2.3f);
        DrawPalm(canvas, 828, 358, .42f, 1.8f);
        DrawIslet(canvas, 92, 366, 96, 18);
        DrawPalm(canvas, 62, 366, .78f, 2.3f);
        DrawPalm(canvas, 128, 368, .5f, 2);
        var haze = Rgb(0xDDF6FF); // over all that is far away
        canvas.Fill(Rect(-MoreAside, 120, 1800, 280),
            Linear(0, 120, 0, 400, [haze.Alpha(0), haze.Alpha(.3f), haze.Alpha(0)], [0, .75f, 1]));
    }

    // ---- sky

    public static void DrawSky(SKCanvas canvas)
    {
        var sky = Rect(-MoreAside, -MoreBelow, Width + 2 * MoreAside, 330 + MoreBelow);
        canvas.Fill(sky, Linear(0, 0, 0, 330, [Rgb(0x4DBDFB), Rgb(0x97E0FF), Rgb(0xFFF3D6)], [0, .6f, 1]));
        // the sun is warm white: yellow light on a blue sky would turn green
        canvas.Fill(sky, Radial(60, 0, 640,
            [Rgb(0xFFFFFF, .95f), Rgb(0xFFFAF2, .55f), Rgb(0xFFF6EA, .16f), Rgb(0xFFF6EA, 0)], [0, .3f, .65f, 1]));
        for (int i = 0; i < 9; i++)
            using (canvas.At(90, 20, 1, i * 17 - 22))
                canvas.Fill(Polygon(0, 0, 820, -34, 820, 34), Linear(0, 0, 780, 0, White.Alpha(.2f), White.Alpha(0)));

        DrawCloud(canvas, 770, 150, 1.05f, .95f);
        DrawCloud(canvas, 170, 205, .85f, .95f);
        DrawCloud(canvas, 1120, 120, .9f, .9f);
        DrawCloud(canvas, 560, 262, .45f, .8f);
        DrawCloud(canvas, 30, 285, .6f, .7f);
    }

    static void DrawCloud(SKCanvas canvas, float x, float y, float scale, float alpha)
    {
        var cloud = Oval(0, 0, 60, 34);
        foreach (var (right, down, radius) in new[]
            { (-52, 8, 30), (-22, -20, 36), (24, -26, 42), (58, 4, 34), (92, 14, 20), (-86, 17, 18) })
            cloud = cloud.With(Oval(right, down, radius * 1.12f, radius));
        cloud = cloud.Without(Edges(-200, 30, 200, 120)).With(Rect(-104, 8, 216, 26, 13)); // flat below

        using (canvas.At(x, y, scale))
        using (canvas.Faded(alpha))
        {
            canvas.Fill(cloud, Linear(0, -60, 0, 36, [White, Rgb(0xFCFEFF), Rgb(0xE6F0FF, .85f), Rgb(0xDDEBFF, 0)], [0, .5f, .78f, 1]));
            canvas.Rim(cloud, 5, 6, 3, Rgb(0xFFF6DD, .95f));
            using (canvas.Inside(cloud))
                foreach (var (right, down, radius) in new[] { (-30, 6, 26), (30, 2, 34), (70, 14, 18) })
                    canvas.Fill(Oval(right + 6, down + 8, radius, radius * .45f), Rgb(0xB7C9F8, .4f), 7);
        }
    }

    // ---- sea

    public static void DrawSea(SKCanvas canvas)
    {
        canvas.Fill(Rect(-MoreAside, Horizon, Width + 2 * MoreAside, Height - Horizon + MoreBelow),
            Linear(0, Horizon, 0, Height, [Rgb(0xB5F1FF), Rgb(0x5FD2F8), Rgb(0x2FB7F0), Rgb(0x1A86D6)], [0, .16f, .45f, 1]));

        var random = new Random(11); // a fixed seed: the same sea in every run
        float Chance() => (float)random.NextDouble();

        // waves become higher and stand farther apart the nearer they are
        for (float y = 326, near; y < Height + MoreBelow; y += 13 + 30 * near)
        {
            near = (y - 320) / (Height - 320);
            float scale = .22f + near * 1.2f, step = 150 * scale + 26;
            for (float x = -MoreAside - 40 + Chance() * step; x < Width + MoreAside; x += step * (.8f + .5f * Chance()))
            {
                float length = 62 * scale * (.7f + .6f * Chance()), crestY = y + (Chance() - .5f) * 14 * scale;
                var color = random.Next(3) == 0 ? White : Rgb(0xC5F4FF);
                canvas.Fill(Crest(x, crestY, length, 9 * scale), color.Alpha(.38f + .2f * Chance()));
                if (random.Next(3) == 0) // its shadow
                    canvas.Fill(Oval(x + length * .5f, crestY + 9 * scale, length * .55f, 3.4f * scale), Rgb(0x1471C4, .16f));
            }
        }

        for (int i = 0; i < 90; i++) // sunlight on the water
        {
            float near = Chance();
            canvas.Fill(Oval(150 + (Chance() - .5f) * (170 + near * 260), 322 + near * 110, 3 + near * 9, 1 + near * 1.3f),
                Rgb(0xFFF9DC, .7f * (1 - near * .75f)));
        }
    }

    static SKPath Crest(float x, float y, float length, float height) => Build(path =>
    {
        path.MoveTo(x, y);
        path.CubicTo(x + length * .3f, y - height, x + length * .7f, y - height, x + length, y);
        path.CubicTo(x + length * .7f, y - height * .38f, x + length * .3f, y - height * .38f, x, y);
        path.Close();
    });

    public static void DrawIslet(SKCanvas canvas, float x, float y, float radiusX, float radiusY)
    {
        canvas.Fill(Oval(x, y + radiusY * .75f, radiusX * 1.13f, radiusY * 1.15f), Rgb(0xE9FCFF, .75f));
        canvas.Fill(Oval(x, y + radiusY * .65f, radiusX * 1.08f, radiusY * 1.02f), Rgb(0x7FE3F5, .85f));
        canvas.Fill(Oval(x, y + radiusY * .45f, radiusX, radiusY), Mix(Sand.Dark, Wood, .35f));
        canvas.Fill(Oval(x, y, radiusX, radiusY), Linear(x - radiusX, 0, x + radiusX, 0, Rgb(0xFFF4D4), Rgb(0xFFE2A6)));
        canvas.Fill(Oval(x, y - radiusY * .18f, radiusX * .76f, radiusY * .62f),
            Linear(x - radiusX, y - radiusY, x + radiusX, y + radiusY, Rgb(0x9EEB86), Rgb(0x4FCB70)));
    }

    // ---- the player's island

    static void DrawIsland(SKCanvas canvas)
    {
        canvas.Fill(Oval(0, 26, 352, 88), FoamWhite.Alpha(.9f));
        canvas.Fill(Oval(0, 24, 338, 79), Rgb(0x79E4F4));
        canvas.Fill(Oval(0, 22, 316, 68), FoamWhite);

        var line = Mix(Sand.Line, Wood.Dark, .4f);
        canvas.Fill(Oval(0, 17, 308, 65), line);
        canvas.Fill(Oval(0, 15, 305, 62), Linear(-300, 0, 300, 0, Rgb(0xF0C07A), Rgb(0xD99A55)));
        canvas.Fill(Oval(0, 0, 308, 60), line);
        canvas.Fill(Oval(0, 0, 305, 57), Linear(-300, -60, 300, 60, Rgb(0xFFF8E0), Rgb(0xFFE9B8), Rgb(0xFFDB9C)));
        DrawGrass(canvas);

        DrawParasol(canvas, 196, -10, .86f, 3, 13);
        canvas.Fill(Oval(215, 2, 62, 12), Rgb(0x2B3F8C, .3f), 5);
        Goods.Draw(canvas, Good.Ball, 216, -18, .84f, 3);
        Goods.Draw(canvas, Good.Crab, -258, -18, .6f);
        Goods.Draw(canvas, Good.Flower, -130, 22, .26f, 1.8f);
        Goods.Draw(canvas, Good.Flower, 118, 34, .24f, 1.8f);
        Goods.Draw(canvas, Good.Flower, -168, -18, .2f, 1.6f);

        canvas.Fill(Oval(18, 2, 150, 19), Rgb(0x2A3A8F, .42f), 7);
    }

    static void DrawGrass(SKCanvas canvas)
    {
        var grass = Svg("M-236,-10 C-244,-40 -140,-48 -60,-47 C60,-50 226,-44 238,-8 C240,10 196,8 172,18 C140,34 100,20 62,32 "
            + "C20,44 -30,30 -74,36 C-120,40 -140,18 -176,18 C-212,18 -232,10 -236,-10 Z");
        canvas.Fill(grass.Moved(0, 4), Rgb(0x1FA06C, .75f));
        canvas.Fill(grass, Radial(-90, -30, 340, Rgb(0xB6F29A), Rgb(0x74DE7C), Rgb(0x45C577)));
        var tuft = Svg("M-7,-6 L-3,0 L0,-9 L4,0 L8,-5");
        foreach (var (x, y) in new[] { (-190, -6), (-150, -26), (-120, 12), (150, -24), (196, -10), (120, 6), (60, 22) })
            canvas.Stroke(tuft.Moved(x, y), Rgb(0x2FB06C, .55f), 3);
    }

    // ---- things on islands; outlines in pixels of the picture

    public static void DrawPalm(SKCanvas canvas, float x, float y, float scale, float outline)
    {
        outline /= scale;
        using var place = canvas.At(x, y, scale);
        canvas.Toy(Tube("M0,0 C2,-40 -6,-80 14,-124", 17), Wood, outline, 4);
        foreach (var (right, down) in new[] { (0, -24), (-1, -48), (0, -72), (5, -96) })
            canvas.Stroke(Svg("M-8,0 Q0,6 8,-2").Moved(right, down), Wood.Dark.Alpha(.8f), 3);
        foreach (var leaf in new[]
        {
            "M14,-126 C40,-168 84,-158 104,-122 C80,-136 50,-134 14,-126 Z",
            "M14,-126 C-8,-170 -56,-164 -76,-126 C-50,-138 -20,-138 14,-126 Z",
            "M14,-126 C54,-142 88,-112 88,-74 C70,-100 46,-118 14,-126 Z",
            "M14,-126 C-20,-142 -60,-112 -58,-72 C-42,-100 -14,-118 14,-126 Z",
            "M14,-126 C8,-168 34,-186 54,-188 C44,-170 34,-146 14,-126 Z",
        })
            canvas.Toy(Svg(leaf), Leaf, outline, 6);
        canvas.Toy(Circle(6, -118, 10), Tangerine, outline, 3);
        canvas.Toy(Circle(24, -114, 10), Tangerine, outline, 3);
    }

    public static void DrawParasol(SKCanvas canvas, float x, float y, float scale, float outline, float turn)
    {
        outline /= scale;
        using var place = canvas.At(x, y, scale, turn);
        canvas.Toy(Rect(-5, -170, 10, 172, 5), Cream, outline, 2, Wood.Line);
        var cloth = Svg("M-100,-142 C-96,-206 -50,-232 0,-232 C50,-232 96,-206 100,-142 C86,-128 74,-130 60,-142 C46,-128 34,-128 20,-142 "
            + "C8,-130 -8,-130 -20,-142 C-34,-128 -46,-128 -60,-142 C-74,-130 -86,-128 -100,-142 Z");
        canvas.Toy(cloth, new(White, Rgb(0xFFFDF8), Rgb(0xCDC2F0)), outline, 10, Coral.Line);
        using (canvas.Inside(cloth))
            foreach (var stripe in new[]
            {
                "M0,-234 C-60,-214 -96,-180 -104,-130 L-60,-136 C-54,-180 -30,-214 0,-234 Z",
                "M0,-234 C-12,-210 -20,-180 -20,-130 L20,-130 C20,-180 12,-210 0,-234 Z",
                "M0,-234 C60,-214 96,-180 104,-130 L60,-136 C54,-180 30,-214 0,-234 Z",
            })
                canvas.Fill(Svg(stripe), Linear(-60, -230, 60, -130, Coral.Light, Coral.Base, Coral.Dark));
        canvas.Rim(cloth, -9, -12, 9, Shade.Alpha(.3f));
        canvas.Toy(Circle(0, -234, 8), Sun, outline, 2);
        canvas.Gloss(-46, -204, 11, .85f);
    }

    public static void DrawSlide(SKCanvas canvas, float x, float y, float scale, float outline)
    {
        outline /= scale;
        using var place = canvas.At(x, y, scale);
        canvas.Toy(Tube("M-30,0 L-24,-150", 11), Wood, outline, 3);
        canvas.Toy(Tube("M30,0 L24,-150", 11), Wood, outline, 3);
        canvas.Toy(Tube("M-26,-60 L26,-60", 8), Wood, outline, 2);
        canvas.Toy(Rect(-40, -156, 80, 15, 7), Wood, outline, 3);

        const string run = "M24,-146 C70,-146 104,-128 92,-104 C78,-80 10,-92 4,-66 C0,-42 70,-46 118,-14";
        canvas.Toy(Tube(run, 30), Sun, outline, 7);
        canvas.Stroke(Svg(run), Blue.Light, 12.6f);
        canvas.Dashes(Svg(run), White.Alpha(.9f), 3.6f, 18, 26, SKStrokeCap.Round);

        canvas.Toy(Rect(-30, -198, 7, 48, 3), Cream, outline, 2, Wood.Line);
        canvas.Toy(Rect(23, -198, 7, 48, 3), Cream, outline, 2, Wood.Line);
        canvas.Toy(Svg("M0,-236 C12,-214 32,-204 46,-194 C50,-188 44,-184 38,-184 L-38,-184 C-44,-184 -50,-188 -46,-194 "
            + "C-32,-204 -12,-214 0,-236 Z"), Grape, outline, 5);
        canvas.Stroke(Line(0, -234, 0, -262), Grape.Line, outline);
        canvas.Toy(Svg("M2,-262 C12,-268 20,-256 32,-260 L30,-242 C20,-238 12,-250 2,-244 Z"), Coral, outline * .8f, 2);
    }
}
