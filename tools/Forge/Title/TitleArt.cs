/*
 * Writes the logo sprites and the beach picture, and lends its scenery and figures to the film in
 * Opening. A character goes through three steps: PainterOf builds its painter, Paint renders it
 * into a square bitmap, and Put places that bitmap on the canvas with its shadow or bubble. Paint
 * and Put both take their sizes from the actor's height and have to agree on them.
 */
using Kiv.Forge.Characters.Cast;
using Kiv.Forge.Characters.Faces;
using Kiv.Forge.Characters.Motion;
using Kiv.Forge.Characters.Pictures;
using Kiv.Forge.Drawing;
using Kiv.Forge.Interface;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Title;

/// <summary>The pictures before the lobby: the logo, the window's icon, and the characters on the beach.</summary>
static class TitleArt
{
    const float PictureScale = 1.25f;

    /// <summary>The characters from the back to the front. Their places are those of the feet, on a canvas of 1280 x 720 units.</summary>
    static readonly Actor[] Cast =
    [
        new("fenn", Poses.Wave, Expression.Joy, 205, 560, 200, 24),
        new("marlo", Poses.Run, Expression.Laugh, 1090, 566, 205, -42),
        new("twirla", Poses.HandsOnHips, Expression.Smug, 410, 580, 232, 18),
        new("pebble", Poses.Cheer, Expression.Laugh, 872, 574, 236, -16),
        new("tiko", Poses.Wave, Expression.Wink, 640, 604, 262, -6),
        new("olo", Poses.Trapped, Expression.Surprise, 1090, 268, 150, -20) { IsAfloat = true },
    ];

    [Forge("title", "tools/Forge/Drawing", "tools/Forge/Interface/Landscape.cs", "tools/Forge/Interface/Props.cs", "tools/Forge/Characters/Cast")]
    static void Make(ForgeContext context)
    {
        SpriteWriter.Write(context,
        [
            new("ui/title/logo", Logo.Draw) { Reach = 320 },
            new("ui/title/splash", Logo.Draw) { Frame = new(-320, -180, 320, 180) },
            new("ui/title/icon", Logo.DrawIcon) { Frame = new(-64, -64, 64, 64) },
        ]);
        // This is the first picture that players see, and this format loads the fastest.
        using var picture = SpriteWriter.Render(new("beach", DrawBeach) { Frame = new(-260, -160, 1540, 880), Scale = PictureScale }, out _);
        using var file = context.Create("ui/title/beach.jpg");
        picture.Encode(file, SKEncodedImageFormat.Jpeg, 92);
    }

    /// <summary>
    /// Draws from far to near. The shore comes after the islets and before the last palm and the
    /// parasol, which stand on its sand.
    /// </summary>
    public static void DrawScenery(SKCanvas canvas)
    {
        Landscape.DrawSky(canvas);
        Landscape.DrawSea(canvas);
        Landscape.DrawIslet(canvas, 170, 352, 130, 20);
        Landscape.DrawSlide(canvas, 150, 350, .86f, 2.3f);
        Landscape.DrawPalm(canvas, 258, 354, .42f, 1.8f);
        Landscape.DrawIslet(canvas, 1330, 362, 110, 18);
        Landscape.DrawPalm(canvas, 1320, 362, .7f, 2.2f);
        DrawShore(canvas);
        Landscape.DrawPalm(canvas, -10, 580, 1.5f, 3);
        Landscape.DrawParasol(canvas, 1236, 570, .9f, 3, -10);
    }

    static void DrawBeach(SKCanvas canvas)
    {
        DrawScenery(canvas);
        // Figures are painted in parallel, but AsOrdered hands them over in the order of Cast, so
        // those in front cover those behind. Each actor gets a painter of its own, so no lock is
        // needed, and each bitmap is disposed once it is drawn.
        foreach (var (actor, figure) in Cast.AsParallel().AsOrdered().Select(actor => (actor, Paint(PainterOf(actor.Name), actor, PictureScale))))
            using (figure)
                Put(canvas, actor, figure);
        Props.Bubble(canvas, 292, 590, 34, Blue, 3);
        Props.Bubble(canvas, 990, 596, 30, Coral, 3);
        Goods.Draw(canvas, Good.Crab, 96, 640, .62f);
        Goods.Draw(canvas, Good.Ball, 1180, 622, .7f, 3);
    }

    static void DrawShore(SKCanvas canvas)
    {
        // Four ovals lie on top of each other, each a little smaller, so that only strips of the
        // lower ones remain. In the middle their upper edges are at 468, 488, 500 and 512: shallow
        // water, foam, wet sand and dry sand.
        canvas.Fill(Oval(640, 900, 1330, 432), Rgb(0x79E4F4, .9f), 6);
        canvas.Fill(Union(Enumerable.Range(0, 26).Select(Surf)).With(Oval(640, 900, 1290, 412)), FoamWhite);
        canvas.Fill(Oval(640, 900, 1270, 400), Rgb(0xF3CF8E));
        canvas.Fill(Oval(640, 906, 1256, 394), Down(510, 880, Rgb(0xFFF6DC), Rgb(0xFFE6B0), Rgb(0xFFD795)));
        // The offsets of 200 and 400 are larger than the count of 90, so no input to Scatter is
        // used twice, and a grain's size is not tied to its place.
        for (var i = 0; i < 90; i++)
            canvas.Fill(Oval(-260 + 1800 * Scatter(i), 620 + 260 * Scatter(i + 200), 3 + 4 * Scatter(i + 400), 2), Sand.Dark.Alpha(.45f));

        static SKPath Surf(int i)
        {
            // Runs from -135 to -45 degrees along the upper edge of the foam, which spans x from
            // about -272 to 1552 and so covers the whole beach picture. Steps of at most about 81
            // units are less than an oval's width of 116, so the surf has no gaps.
            var (sin, cos) = SinCos(-135 + i * 3.6f);
            return Oval(640 + cos * 1290, 900 + sin * 410, 58, 9 + 5 * Scatter(i));
        }
    }

    /// <summary>
    /// Throws if no character has the name. Each call builds the model and the face anew, so a
    /// caller that paints often should keep the painter, as Opening does.
    /// </summary>
    public static FigurePainter PainterOf(string name)
    {
        var character = Character.All.First(known => known.Name == name);
        return new FigurePainter(character.Build(character.Cloth), new FaceImage(character.Face, 512), character.Team);
    }

    public static SKBitmap Paint(FigurePainter painter, Actor actor, float scale)
    {
        // The square is 1.8 heights wide, which leaves room around the body for limbs and turns.
        // With height 262 and scale 1.25, the character is 327.5 pixels tall in a bitmap of 589.
        var pixels = actor.Height * scale;
        return painter.Draw(actor.Pose, actor.Face,
            new() { Width = (int)(pixels * 1.8f), Height = (int)(pixels * 1.8f), Scale = pixels, Yaw = actor.Yaw, Pitch = 8, LiveLight = true, Samples = 2 });
    }

    public static void Put(SKCanvas canvas, Actor actor, SKBitmap figure)
    {
        // The half of .9 heights matches the 1.8 in Paint; if only one of them changed, the
        // character would have the wrong size. X and Y belong to the feet, so the middle is half a
        // height above them, plus the lift.
        var (x, middle, half) = (actor.X, actor.Y - actor.Lift - actor.Height / 2, actor.Height * .9f);
        var bubble = Circle(x, middle - 4, actor.Height * .7f);
        if (actor.IsAfloat)
            canvas.Fill(bubble, Blue.Light.Alpha(.45f));
        else
            canvas.Fill(Oval(x + 6, actor.Y - 2, actor.Height * .3f, actor.Height * .06f), Shade.Alpha(.3f), 5);
        using (canvas.Turned(actor.IsAfloat ? 14 : 0, x, middle))
            canvas.DrawBitmap(figure, new SKRect(x - half, middle - half, x + half, middle + half), new SKSamplingOptions(SKFilterMode.Linear));
        // The bubble's fill went behind the figure, and its rims, outline and gloss go in front,
        // so that the character appears to be inside.
        if (!actor.IsAfloat)
            return;
        canvas.Rim(bubble, -5, -7, 8, Blue.Base.Alpha(.75f));
        canvas.Rim(bubble, 4, 5, 4, White.Alpha(.85f));
        canvas.Stroke(bubble, Mix(Blue.Dark, Ink, .25f), 3.5f);
        canvas.Gloss(x - actor.Height * .36f, middle - actor.Height * .48f, 19);
    }

    public sealed record Actor(string Name, Pose Pose, Expression Face, float X, float Y, float Height, float Yaw)
    {
        public bool IsAfloat { get; init; }

        /// <summary>How far the character is above its shadow.</summary>
        public float Lift { get; init; }
    }
}
