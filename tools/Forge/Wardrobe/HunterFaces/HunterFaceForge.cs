/*
 * Draws each character's sheet of faces, adds the same stripes to every cell and writes the sheet
 * under the character's name in lower case. The characters run in parallel, which works because
 * each has its own sheet and canvas.
 */
using Kiv.Engine.Meshes;
using Kiv.Forge.Characters.Cast;
using Kiv.Forge.Characters.Faces;
using SkiaSharp;

namespace Kiv.Forge.Wardrobe.HunterFaces;

/// <summary>Draws the faces of the hunters in tag: those of the characters, with two red stripes on each cheek.</summary>
internal static class HunterFaceForge
{
    /// <summary>
    /// DrawStripes uses 128 as the middle of a cell, so a new size must change there too.
    /// </summary>
    private const int Cell = 256;
    private const string Paint = "#E0283C";

    [Forge("hunterfaces", "tools/Forge/Characters/Faces", "tools/Forge/Characters/Cast", "src/Engine/Meshes/PictureSheet.cs")]
    private static void Make(ForgeContext context) => Parallel.ForEach(Character.All, character =>
    {
        using var sheet = FaceSheet.Draw(character.Face, Cell);
        using var canvas = new SKCanvas(sheet);
        // The remainder gives the column and the division the row. Each move is undone by Restore,
        // or the moves would add up from cell to cell.
        for (var cell = 0; cell < PictureSheet.Cells * PictureSheet.Cells; cell++)
        {
            canvas.Save();
            canvas.Translate(cell % PictureSheet.Cells * Cell, cell / PictureSheet.Cells * Cell);
            DrawStripes(new FacePen(canvas), character.Face);
            canvas.Restore();
        }
        context.WritePng($"models/characters/hunters/{character.Name}.png".ToLowerInvariant(), sheet);
    });

    private static void DrawStripes(FacePen pen, FaceStyle style)
    {
        // The stripes start from the eye's place and height, so they stay below the eyes of each
        // face. On both sides of 128 they rise by 6 towards the outside. The second is 14 lower
        // and starts 3 further out, but ends at the same distance, so it is shorter.
        var (inner, top) = (style.EyePlace.X + 11, style.EyePlace.Y + style.Eye.Height + 6);
        foreach (var side in new[] { -1, 1 })
            foreach (var row in new[] { 0, 1 })
                pen.Line($"M{128 + side * (inner + 3 * row)},{top + 14 * row} L{128 + side * (inner + 29)},{top + 14 * row - 6}", 8.5f, Paint);
    }
}
