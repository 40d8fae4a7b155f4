/*
 * Draws small particle sprites and the icons of effects, and hands them to SpriteWriter in one
 * list. The particles are drawn around the origin, so the same method serves as a sprite and,
 * through Strew, as decoration around a character. Surround and Trail compose the icons: both get
 * a picture of a character from Portray, which they own and dispose of, and paint it in layers
 * where later calls cover earlier ones.
 */
using Kiv.Forge.Characters.Cast;
using Kiv.Forge.Characters.Faces;
using Kiv.Forge.Characters.Motion;
using Kiv.Forge.Characters.Pictures;
using Kiv.Forge.Drawing;
using Kiv.Forge.Wardrobe.Tailoring;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Wardrobe.Auras;

/// <summary>
/// The particles of clothes and effects. For effects without a mesh, it also makes icons, which show a character with the effect.
/// </summary>
internal static class AuraForge
{
    private const string Folder = "models/accessories/sprites/";

    /// <summary>
    /// Places around a portrait, measured from the middle of the icon: x, y, scale and turn in
    /// degrees. They keep to the sides, above and below, so that the face in the middle stays
    /// visible.
    /// </summary>
    private static readonly (float X, float Y, float Size, float Turn)[] Around =
        [(-62, -48, 1.1f, -16), (62, -56, .9f, 14), (68, 14, 1.2f, 10), (-66, 26, .85f, -10), (44, 68, .7f, 20), (-40, 70, .6f, -24)];

    [Forge("auras", "tools/Forge/Characters", "tools/Forge/Wardrobe/Tailoring/ItemIcon.cs", "tools/Forge/Drawing")]
    private static void Make(ForgeContext context) => SpriteWriter.Write(context,
    [
        new(Folder + "heart", Heart), new(Folder + "note", Note), new(Folder + "petal", Petal), new(Folder + "snowflake", Snowflake),
        new(Folder + "drop", Drop), new(Folder + "flame", Flame), new(Folder + "soap", Soap),
        ItemIcon.Of(123003, canvas => Surround(canvas, 2, Poses.Shy, Expression.Love, Heart)),
        ItemIcon.Of(123004, canvas => Surround(canvas, 8, Poses.Cheer, Expression.Joy, Note)),
        ItemIcon.Of(123005, canvas => Surround(canvas, 5, Poses.Stand, Expression.Joy, Petal)),
        ItemIcon.Of(123006, canvas => Trail(canvas, 0, Grape, Blue, Leaf, Sun, Coral)),
        ItemIcon.Of(123007, canvas =>
        {
            // The snowflakes come after the trail, or the figure and its copies would cover them.
            Trail(canvas, 9, Rgb(0xDDF6FF), Rgb(0xA8E6FF), Rgb(0x6CCBF8));
            Strew(canvas, Snowflake, [(-62, -58, 1, 0), (-60, 58, .8f, 20), (-18, 72, .55f, 10)]);
        }),
    ]);

    /// <summary>
    /// Renders one member of the cast in its own cloth and team to a bitmap of 160 by 190. Surround
    /// and Trail place that bitmap by fixed offsets, so a change of its size means a change of
    /// theirs. The caller has to dispose of it.
    /// </summary>
    private static SKBitmap Portray(int character, Pose pose, Expression expression, float yaw)
    {
        var who = Character.All[character];
        return new FigurePainter(who.Build(who.Cloth), new FaceImage(who.Face, 256), who.Team).Draw(pose, expression,
            new() { Width = 160, Height = 190, Scale = 128, Centre = new(0, 0.6f), Yaw = yaw, Pitch = 8, LiveLight = true, Outline = 0.03f, Samples = 2 });
    }

    private static void Surround(SKCanvas canvas, int character, Pose pose, Expression expression, Action<SKCanvas> particle)
    {
        using var figure = Portray(character, pose, expression, -10);
        // Half of 160 by 190, so the middle of the portrait lands on the origin that the places in
        // Around are measured from.
        canvas.DrawBitmap(figure, -80, -95, SKSamplingOptions.Default);
        Strew(canvas, particle, Around);
    }

    /// <summary>
    /// Draws flat coloured copies of a running figure behind the figure itself. The first colour
    /// lies farthest back, and each later copy covers part of the one before.
    /// </summary>
    private static void Trail(SKCanvas canvas, int character, params SKColor[] colors)
    {
        using var figure = Portray(character, Poses.Run, Expression.Joy, 45);
        foreach (var (i, color) in colors.Index())
        {
            // SrcIn keeps the opacity of the figure but replaces its colours, which turns the
            // portrait into a plain silhouette.
            using var paint = new SKPaint { ColorFilter = SKColorFilter.CreateBlendMode(color, SKBlendMode.SrcIn) };
            // The copies share the 78 units between -120 and the figure at -42. Three colours give
            // -120, -94 and -68; five give steps of 15.6. More colours make the trail denser, not
            // longer.
            canvas.DrawBitmap(figure, -120 + 78f * i / colors.Length, -92, SKSamplingOptions.Default, paint);
        }
        canvas.DrawBitmap(figure, -42, -92, SKSamplingOptions.Default);
    }

    private static void Strew(SKCanvas canvas, Action<SKCanvas> particle, (float X, float Y, float Size, float Turn)[] places)
    {
        // Each place has its own scope, so its shift, scale and turn end before the next particle
        // is drawn.
        foreach (var (x, y, size, turn) in places)
            using (canvas.At(x, y, size, turn))
                particle(canvas);
    }

    private static void Heart(SKCanvas canvas)
    {
        canvas.Plump(Svg("M0 16 C-26 0 -18 -20 -6 -15 Q-2 -13 0 -9 Q2 -13 6 -15 C18 -20 26 0 0 16Z"), Pink, .7f, 2.6f);
        canvas.Shine(-9, -8, 4, 2.4f);
    }

    private static void Note(SKCanvas canvas) =>
        canvas.Plump(Union(Oval(-9, 12, 7.5f, 6, -20), Oval(10, 8, 7.5f, 6, -20), Tube("M-4 11 V-12 L15 -16 V7", 5), Tube("M-4 -8 L15 -12", 6)), Sun, .5f,
            2.4f);

    private static void Petal(SKCanvas canvas) =>
        canvas.Plump(Svg("M0 18 C-20 2 -14 -16 -5 -17 L0 -11 L5 -17 C14 -16 20 2 0 18Z"), Rgb(0xFFC4DE), .6f, 2.2f, Pink.Dark);

    private static void Snowflake(SKCanvas canvas)
    {
        // One arm with its two barbs, repeated every 60 degrees around the origin.
        var arms = Enumerable.Range(0, 6).Select(i => Svg("M0 0 V-17 M-5 -14 L0 -9 L5 -14").Turned(i * 60, 0, 0)).ToList();
        // All the dark outlines go down before any white. Drawn arm by arm, the outline of a later
        // arm would cut through the white of the earlier ones where they meet in the middle.
        arms.ForEach(arm => canvas.Stroke(arm, Blue.Dark, 6.5f));
        arms.ForEach(arm => canvas.Stroke(arm, White, 3.2f));
    }

    private static void Drop(SKCanvas canvas) => canvas.Plump(Svg("M0 -16 C14 2 11 14 0 14 C-11 14 -14 2 0 -16Z"), Blue, .5f, 2.4f, Blue.Dark);

    private static void Flame(SKCanvas canvas) => canvas.Fill(Circle(0, 0, 16), White, 1.2f);

    private static void Soap(SKCanvas canvas)
    {
        var ball = Circle(0, 0, 18);
        canvas.Fill(ball, Radial(-3, -4, 22, White.Alpha(.2f), Blue.Light.Alpha(.4f), Pink.Light.Alpha(.9f)));
        canvas.Stroke(ball, Grape.Base.Alpha(.75f), 2.2f);
        canvas.Shine(-7, -8, 5, 3, -40);
    }
}
