/*
 * Makes the stickers in three forms: small pictures for text, shop icons, and animated emoji. Make
 * collects them as sprites whose callbacks draw on demand, and SpriteWriter writes them. The faces
 * come from one sheet that is drawn first and shared, and Smiley copies a cell of it onto a
 * bubble. The other pictures come from the Things table, where one routine serves all three forms
 * and only swing and frame differ.
 */
using Kiv.Engine.Meshes;
using Kiv.Forge.Characters.Faces;
using Kiv.Forge.Drawing;
using Kiv.Forge.Wardrobe.Tailoring;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Wardrobe.Stickers;

/// <summary>
/// The small pictures in chat lines, and the emoji that appear automatically in a match. All are drawn in a square of 100 units.
/// </summary>
internal static partial class StickerForge
{
    /// <summary>
    /// Four frames make one full sine wave, a quarter turn apart. Another count would also change
    /// the swing values.
    /// </summary>
    private const int Frames = 4;

    private static readonly SKRect Square = new(-50, -50, 50, 50);

    private static readonly FaceStyle Face = new()
    {
        Eye = new(25, 33), EyePlace = new(50, 112), Iris = "#7A4A26", PaleIris = "#FFB14A", Brow = "#7A4A26", BrowWidth = 9, Cheek = "#FF7EB6",
        Mouth = 164, MouthSize = 1.4f,
    };

    /// <summary>Each picture is drawn for several frames, with a swing of 0, 1, 0 or -1.</summary>
    private static readonly (int Item, string Name, Action<SKCanvas, float> Draw)[] Things =
    [
        (124001, "splash", Splash), (124002, "fishbone", Fishbone), (124003, "lifebuoy", Lifebuoy), (124004, "heart", Heart),
        (124005, "sun", Sunrise), (124006, "popper", Popper), (124007, "trophy", Trophy), (124008, "crown", Crown),
        (124009, "mallet", Mallet), (124010, "ghost", Ghost), (124011, "umbrella", Umbrella), (124012, "shield", Shield),
        (124013, "rocket", Rocket), (124014, "bell", Bell), (124015, "medal", Medal), (124016, "star", CoolStar),
    ];

    [Forge("stickers", "tools/Forge/Characters/Faces", "tools/Forge/Drawing", "tools/Forge/Wardrobe/Tailoring/ItemIcon.cs")]
    private static void Make(ForgeContext context)
    {
        // The callbacks below read this image, so it has to live until Write has returned.
        using var sheet = FaceSheet.Draw(Face, 160);
        using var faces = SKImage.FromBitmap(sheet);
        // File names come from the Expression names and from Things, so renaming either renames
        // the pictures. Icons show 104 units, which leaves a margin of 2 around the square. Emoji
        // frames are numbered from 1.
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

    /// <summary>
    /// At this scale the square of 100 units becomes 96 pixels, against 160 for the emoji.
    /// </summary>
    private static Sprite InText(string name, Action<SKCanvas> draw) => new($"ui/icons/emoticons/image/slice/{name}", draw) { Frame = Square, Scale = 0.96f };

    /// <summary>
    /// Keeps the same finish on the main parts of all stickers; small details call Toy directly
    /// with finer values.
    /// </summary>
    private static void Thing(SKCanvas canvas, SKPath shape, Tone tone) => canvas.Toy(shape, tone, 3, 3.4f);

    /// <summary>Draws a bubble with a face.</summary>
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
        // The number of the mood counts cells row by row: the remainder gives the column and the
        // quotient the row. The order of Expression must therefore match the sheet. The height
        // stops 2 pixels short of the part where the signs begin.
        var face = SKRect.Create((int)mood % PictureSheet.Cells * cell, (int)mood / PictureSheet.Cells * cell, cell, cell * PictureSheet.SignsTop - 2);
        // The target is wider than the frame by 4 units on either side, so the outermost edges of
        // the cell are cut off.
        canvas.DrawImage(faces, face, SKRect.Create(-54, -50, 108, 94), new SKSamplingOptions(SKFilterMode.Linear));
    }
}
