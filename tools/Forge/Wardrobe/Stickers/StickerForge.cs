using Kiv.Engine.Meshes;
using Kiv.Forge.Characters.Faces;
using Kiv.Forge.Drawing;
using Kiv.Forge.Wardrobe.Tailoring;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Wardrobe.Stickers;

/// <summary>The small pictures of chat lines, and the emoji that show by themselves in a match. All are drawn in a square of 100.</summary>
internal static class StickerForge
{
    private const int Frames = 4;

    private static readonly SKRect Square = new(-50, -50, 50, 50);

    private static readonly FaceStyle Face = new()
    {
        Eye = new(25, 33), EyePlace = new(50, 112), Iris = "#7A4A26", PaleIris = "#FFB14A", Brow = "#7A4A26", BrowWidth = 9, Cheek = "#FF7EB6",
        Mouth = 164, MouthSize = 1.4f,
    };

    /// <summary>Each gets the swing of its frame: 0, 1, 0, -1.</summary>
    private static readonly (int Item, string Name, Action<SKCanvas, float> Draw)[] Things =
    [
        (124001, "splash", Splash), (124002, "fishbone", Fishbone), (124003, "lifebuoy", Lifebuoy), (124004, "heart", Heart),
        (124005, "sun", Sunrise), (124006, "popper", Popper), (124007, "trophy", Trophy), (124008, "crown", Crown),
    ];

    [Forge("stickers", "tools/Forge/Characters/Faces", "tools/Forge/Drawing", "tools/Forge/Wardrobe/Tailoring/ItemIcon.cs")]
    private static void Make(ForgeContext context)
    {
        using var sheet = FaceSheet.Draw(Face, 160);
        using var faces = SKImage.FromBitmap(sheet);
        SpriteWriter.Write(context,
        [
            .. Enum.GetValues<Expression>().Select(mood => InText(mood.ToString(), canvas => Smiley(canvas, faces, mood))),
            .. Things.Select(thing => InText(thing.Name, canvas => thing.Draw(canvas, 0))),
            InText("megaphone", Megaphone),
            .. Things.Select(thing => ItemIcon.Of(thing.Item, canvas => thing.Draw(canvas, 0), width: 104)),
            .. from thing in Things
               from frame in Enumerable.Range(0, Frames)
               select new Sprite($"ingame/emoji/auto/{thing.Name}/{frame + 1}", canvas => thing.Draw(canvas, MathF.Sin(frame * MathF.Tau / Frames)))
               { Frame = Square, Scale = 1.6f },
        ]);
    }

    private static Sprite InText(string name, Action<SKCanvas> draw) => new($"ui/icons/emoticons/image/slice/{name}", draw) { Frame = Square, Scale = 0.96f };

    private static void Thing(SKCanvas canvas, SKPath shape, Tone tone) => canvas.Toy(shape, tone, 3, 3.4f);

    /// <summary>A bubble with a face.</summary>
    private static void Smiley(SKCanvas canvas, SKImage faces, Expression mood)
    {
        var tone = mood switch
        {
            Expression.Angry => Salmon,
            Expression.Love => Pink,
            Expression.Dizzy => Leaf,
            _ => Sun,
        };
        Thing(canvas, Circle(0, 2, 44), tone);
        canvas.Gloss(-19, -29, 7);
        canvas.Toy(Circle(37, -36, 8.5f), tone, 2.4f, 2);
        var cell = faces.Width / PictureSheet.Cells;
        var face = SKRect.Create((int)mood % PictureSheet.Cells * cell, (int)mood / PictureSheet.Cells * cell, cell, cell * PictureSheet.SignsTop - 2);
        canvas.DrawImage(faces, face, SKRect.Create(-54, -50, 108, 94), new SKSamplingOptions(SKFilterMode.Linear));
    }

    private static void Smile(SKCanvas canvas, float x, float y)
    {
        canvas.Fill(Union(Oval(x - 17, y + 6, 5, 3.2f), Oval(x + 17, y + 6, 5, 3.2f)), Coral.Base.Alpha(.6f));
        canvas.Stroke(Svg("M-15 1 Q-11 -6 -7 1 M7 1 Q11 -6 15 1 M-5 7 Q0 13 5 7").Moved(x, y), Ink, 3);
    }

    private static void Twinkle(SKCanvas canvas, float x, float y, float size) => canvas.Toy(Star(x, y, size, size * .33f, 4), Paper, 1.6f, .5f);

    private static void Splash(SKCanvas canvas, float swing)
    {
        var arms = Enumerable.Range(0, 7).Select(i => Oval(0, -27, 8.5f, 14 + 3 * swing * (i % 2 * 2 - 1)).Turned(i * 360f / 7, 0, 0));
        Thing(canvas, Union([Circle(0, 0, 27), .. arms]), Blue);
        canvas.Stroke(Svg("M-16 -9 L-7 -4 L-16 1 M16 -9 L7 -4 L16 1"), Ink, 3.4f);
        canvas.Toy(Svg("M-8 6 H8 Q8 18 0 18 Q-8 18 -8 6Z"), Coral, 2, 1, Ink);
    }

    private static void Fishbone(SKCanvas canvas, float swing)
    {
        using var tilt = canvas.Turned(-18 + 9 * swing, 0, 0);
        Thing(canvas, Union(Tube("M-14 0 H30 M-2 -17 Q4 0 -2 17 M11 -14 Q17 0 11 14", 6), Polygon(24, 0, 43, -17, 38, 0, 43, 17).Rounded(3),
            Svg("M-14 -22 Q-38 -20 -45 0 Q-38 20 -14 22 Q-8 0 -14 -22Z")), Paper);
        canvas.Stroke(Svg("M-31 -10 L-21 0 M-21 -10 L-31 0 M-38 7 Q-30 12 -25 9"), Ink, 3);
    }

    private static void Lifebuoy(SKCanvas canvas, float swing)
    {
        var ring = Circle(0, 0, 42).Without(Circle(0, 0, 19));
        Thing(canvas, ring, Paper);
        using (canvas.Inside(ring))
            for (var angle = 0; angle < 360; angle += 90)
                canvas.Fill(Polygon(0, 0, -22, -54, 22, -54).Turned(angle + 45 + 14 * swing, 0, 0), Coral);
        canvas.Rim(ring, -3, -4, 2, Shade.Alpha(.3f));
        canvas.Gloss(-19, -26, 7);
    }

    private static void Heart(SKCanvas canvas, float swing)
    {
        using var beat = canvas.At(0, 0, 1 + .07f * swing);
        Thing(canvas, Svg("M0 38 C-60 2 -42 -44 -14 -34 Q-5 -30 0 -21 Q5 -30 14 -34 C42 -44 60 2 0 38Z"), Pink);
        Smile(canvas, 0, 0);
        canvas.Toy(Rect(10, -29, 28, 12, 5).Turned(38, 24, -23), Sand, 1.8f, 1);
    }

    private static void Sunrise(SKCanvas canvas, float swing)
    {
        Thing(canvas, Star(0, 0, 48, 30, 10, 9 * swing, 5), Tangerine);
        Thing(canvas, Circle(0, 0, 27), Sun);
        Smile(canvas, 0, -1);
    }

    private static void Popper(SKCanvas canvas, float swing)
    {
        var cone = Polygon(-42, 42, -20, -14, 14, 20).Rounded(5);
        Thing(canvas, cone, Grape);
        using (canvas.Inside(cone))
            canvas.Stroke(Svg("M-36 4 L-4 36 M-46 20 L-20 46"), Sun, 6);
        Thing(canvas, Oval(-3, 3, 24, 7, 45), Pink);
        using var spray = canvas.At(-3, 3, .94f + .08f * swing);
        canvas.Toy(Tube("M2 -10 Q-4 -24 6 -28 Q14 -32 8 -44", 4), Coral, 1.8f, 1);
        canvas.Toy(Tube("M12 -2 Q22 -12 28 -4 Q34 2 44 -6", 4), Blue, 1.8f, 1);
        canvas.Toy(PuffyStar(32, -30, 13, 7, 20 * swing), Sun, 2, 1.5f);
        canvas.Toy(Union(Circle(-14, -34, 4), Circle(34, 18, 4)), Leaf, 1.8f, 1);
    }

    private static void Trophy(SKCanvas canvas, float swing)
    {
        Thing(canvas, Tube("M-24 -28 C-46 -32 -42 -2 -18 0 M24 -28 C46 -32 42 -2 18 0", 5), Sun);
        Thing(canvas, Svg("M-28 -38 H28 C28 -4 18 8 6 12 L9 30 H-9 L-6 12 C-18 8 -28 -4 -28 -38Z").Rounded(4), Sun);
        Thing(canvas, Rect(-21, 29, 42, 14, 5), Grape);
        canvas.Fill(Star(0, -16, 14, 7, 5), Tangerine.Dark);
        Twinkle(canvas, 33, -35, 10 + 4 * swing);
        Twinkle(canvas, -34, 20, 8 - 3 * swing);
    }

    private static void Crown(SKCanvas canvas, float swing)
    {
        using var tilt = canvas.Turned(6 * swing, 0, 20);
        Thing(canvas, Polygon(-30, 32, -39, -16, -17, 2, 0, -28, 17, 2, 39, -16, 30, 32).Rounded(5), Sun);
        Thing(canvas, Rect(-33, 24, 66, 12, 6), Paper);
        foreach (var (x, y, tone) in new[] { (-37, -18, Blue), (0, -31, Coral), (37, -18, Leaf), (0, 9, Grape) })
            canvas.Toy(Circle(x, y, 6.5f), tone, 2.4f, 1.5f);
        Twinkle(canvas, 21, -35, 8 + 3 * swing);
    }

    private static void Megaphone(SKCanvas canvas)
    {
        Thing(canvas, Tube("M-24 10 L-18 34", 11), Blue);
        Thing(canvas, Polygon(-43, -12, -20, -12, 16, -33, 16, 33, -20, 12, -43, 12).Rounded(5), Coral);
        Thing(canvas, Oval(16, 0, 9, 33), Paper);
        canvas.Toy(Tube("M34 -18 L43 -25 M36 0 H45 M34 18 L43 25", 4), Sun, 2, 1);
    }
}
