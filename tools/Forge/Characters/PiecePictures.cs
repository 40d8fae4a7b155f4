/*
 * Lays a finished portrait on a coloured shape and writes the result as a sprite. Both public
 * methods only choose paths, shapes and sizes, and share Draw for the picture itself. The sprites
 * read the portrait when they are drawn, so the caller must keep the bitmap alive until then.
 */
using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Palette;

namespace Kiv.Forge.Characters;

/// <summary>
/// Draws a character's portrait on things that belong to this character: the pieces, and the tag on items that nobody else can use.
/// </summary>
internal static class PiecePictures
{
    /// <summary>
    /// The numbers added to these count from 0, so the character with Id 1 gets 140001.
    /// </summary>
    private const int FirstCharacterPiece = 140001, FirstPetPiece = 110001;

    private static readonly SKRect Frame = new(-64, -64, 64, 64);

    public static void WriteCharacter(ForgeContext context, int number, string name, SKBitmap head) => SpriteWriter.Write(context,
    [
        Piece($"ui/icons/characterpieces/image/slice/{FirstCharacterPiece + number}", Sun, head, 47),
        new($"ui/commons/characters/image/slice/common_item_tag_{name}", canvas => Draw(canvas, Shapes.Circle(0, 0, 56), Foam, head, new(-60, -60, 60, 60)))
            { Frame = Frame, Scale = .75f },
    ]);

    public static void WritePet(ForgeContext context, int number, SKBitmap pet) =>
        SpriteWriter.Write(context, [Piece($"ui/icons/petpieces/image/slice/{FirstPetPiece + number}", Leaf, pet, 50)]);

    /// <summary>
    /// The portrait's middle lies at (-4, -1), not at the origin: a half of 47 gives a square from
    /// (-51, -48) to (43, 46).
    /// </summary>
    private static Sprite Piece(string path, Tone tone, SKBitmap portrait, float half) =>
        new(path, canvas => Draw(canvas, PieceShape.Of(52), tone, portrait, SKRect.Create(-4 - half, -1 - half, half * 2, half * 2))) { Frame = Frame };

    /// <summary>
    /// The shape is painted first, then the portrait over it, clipped to the shape so that its
    /// corners don't stick out.
    /// </summary>
    private static void Draw(SKCanvas canvas, SKPath shape, Tone tone, SKBitmap portrait, SKRect place)
    {
        canvas.Toy(shape, tone, 4, 6);
        using var image = SKImage.FromBitmap(portrait);
        using (canvas.Inside(shape))
            canvas.DrawImage(image, place, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
    }
}
