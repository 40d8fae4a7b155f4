/*
 * Draws the sheet that FaceImage reads, a square grid with one cell for each expression. Draw
 * moves and scales the canvas to a cell, then draws the face and the team signs there in units of
 * 256, whatever the cell's size in pixels. DrawFace picks human or creature drawing by the style's
 * mouth, and both turn an expression into calls on Eyes, with Mouth added for humans.
 */
using Kiv.Engine.Meshes;
using Kiv.Forge.Drawing;
using SkiaSharp;

namespace Kiv.Forge.Characters.Faces;

/// <summary>Draws the picture sheet of a figure. It has all expressions of the face, and the signs of all teams below them.</summary>
public static class FaceSheet
{
    private const float Units = 256;

    public static SKBitmap Draw(FaceStyle style, int cell)
    {
        // FaceImage reads four bytes for each pixel as red, green, blue and alpha, with the
        // colours already multiplied by alpha. Its Pixel method depends on this format. The caller
        // owns the bitmap and must dispose it.
        var sheet = new SKBitmap(new SKImageInfo(cell * PictureSheet.Cells, cell * PictureSheet.Cells, SKColorType.Rgba8888, SKAlphaType.Premul));
        using var canvas = new SKCanvas(sheet);
        canvas.Clear(SKColors.Transparent);
        foreach (var expression in Enum.GetValues<Expression>())
        {
            // Without saving and restoring, each cell's shift and scale would add to those of the
            // cells before it.
            canvas.Save();
            // The remainder gives the column and the quotient the row. In a grid of 4, value 6
            // would be in column 2 of row 1. FaceImage.At finds cells by the same rule, so change
            // both together.
            canvas.Translate((int)expression % PictureSheet.Cells * cell, (int)expression / PictureSheet.Cells * cell);
            // The scale comes after the shift, so the shift stays in pixels. A cell of 512 pixels
            // gives a scale of 2.
            canvas.Scale(cell / Units);
            DrawFace(new FacePen(canvas), style, expression);
            // The signs are repeated in every cell, so they can be read whichever expression is
            // showing.
            DrawSigns(canvas);
            canvas.Restore();
        }
        return sheet;
    }

    private static void DrawSigns(SKCanvas canvas)
    {
        using var cream = FacePen.Paint("#FFF9EC");
        var size = Units / PictureSheet.Signs;
        foreach (var team in Enum.GetValues<Team>())
        {
            // Each team has a slot as wide as the others in one row, and its number must be below
            // PictureSheet.Signs to stay in the cell. A radius of 0.34 slots leaves 0.16 free on
            // each side.
            using var sign = team.Sign(((int)team + 0.5f) * size, Units * PictureSheet.SignsTop + size / 2, size * 0.34f);
            canvas.DrawPath(sign, cream);
        }
    }

    private static void DrawFace(FacePen pen, FaceStyle style, Expression expression)
    {
        var eyes = new Eyes(pen, style);
        // A mouth size of 0 or less marks a creature.
        if (style.Mouth > 0)
            DrawHuman(eyes, new Mouth(pen, style.Mouth), style, expression);
        else
            DrawCreature(eyes, style, expression);
    }

    // Draws only the eyes, since creatures have a beak or muzzle that is modelled.
    private static void DrawCreature(Eyes eyes, FaceStyle style, Expression expression)
    {
        // Cheeks come first, so that the eyes are drawn over them where they meet.
        eyes.Cheeks(0.7f);
        // Creatures have fewer looks than humans, so several expressions share one, and a wink
        // closes both eyes. Whatever isn't listed, such as Neutral, Sad and Smug, gets open eyes
        // with the style's own lid.
        switch (expression)
        {
            case Expression.Joy or Expression.Laugh or Expression.Wink or Expression.Love:
                eyes.Both(side => eyes.Arc(side, up: true, 11));
                break;
            case Expression.Blink or Expression.Sleepy or Expression.Cry:
                eyes.Both(side => eyes.Arc(side, up: false, 11));
                break;
            case Expression.Hurt:
                eyes.Squeezed(0.8f);
                break;
            case Expression.Dizzy:
                eyes.Both(eyes.Spiral);
                break;
            case Expression.Scared or Expression.Surprise:
                eyes.Both(eyes.Wide);
                break;
            case Expression.Angry or Expression.Brave:
                eyes.Both(side => eyes.Open(side, lid: 0.25f, tilt: 20));
                break;
            default:
                eyes.Both(side => eyes.Open(side, lid: style.Lid));
                break;
        }
    }

    private static void DrawHuman(Eyes eyes, Mouth mouth, FaceStyle style, Expression expression)
    {
        void Brows(float tilt, float lift = 0, float wider = 1) => eyes.Both(side => eyes.Brow(side, tilt, lift, wider));
        // Only the calm faces respect the style's cat mouth. The other expressions have the same
        // kind of mouth for every human.
        void Calm(float size = 1)
        {
            if (style.HasCatMouth)
                mouth.Cat(size);
            else
                mouth.Smile(size);
        }

        // There is no default here, so an expression without a case would leave its cell with
        // signs but no face. A new one needs a case of its own.
        switch (expression)
        {
            case Expression.Neutral:
                eyes.Cheeks();
                eyes.Both(side => eyes.Open(side, lid: style.Lid));
                Brows(-6);
                Calm(style.MouthSize);
                break;
            case Expression.Blink:
                eyes.Cheeks();
                eyes.Both(side => eyes.Arc(side, up: false, lower: 4));
                Brows(-6);
                Calm();
                break;
            case Expression.Joy:
                eyes.Cheeks(0.7f, 1.12f);
                eyes.Both(side => eyes.Arc(side, up: true, 9.5f));
                Brows(-10, 4);
                mouth.Laugh(1.05f, -2);
                break;
            case Expression.Laugh:
                eyes.Cheeks(0.7f, 1.12f);
                eyes.Squeezed(0.9f);
                mouth.Laugh(1.2f, -4);
                break;
            case Expression.Sad:
                eyes.Cheeks();
                // Y grows downwards, so this look is lowered.
                eyes.Both(side => eyes.Open(side, look: new(0, 2)));
                Brows(-24);
                mouth.Frown(0.9f, 3);
                break;
            case Expression.Cry:
                eyes.Cheeks(0.65f);
                eyes.Both(side => eyes.Arc(side, up: false, 9, lower: 2));
                Brows(-24);
                // Tears are drawn after the closed eyes, so they lie on top of them.
                eyes.Both(eyes.Tear);
                mouth.Wail(0.95f, 3);
                break;
            case Expression.Angry:
                eyes.Cheeks(0.95f, 1.25f);
                eyes.Both(side => eyes.Open(side, lid: 0.30f, tilt: 24));
                // The lift of -11 brings the brows to 2 units above the eyes, and the tilt of 26
                // nearly follows the lids' 24, so brow and lid press together.
                Brows(26, -11, 7);
                mouth.GrittedTeeth();
                break;
            case Expression.Surprise:
                eyes.Cheeks(0.4f);
                eyes.Both(side => eyes.Open(side, size: 1.16f));
                Brows(-4, 9);
                mouth.Round(1.1f, 4);
                break;
            case Expression.Dizzy:
                eyes.Cheeks();
                eyes.Both(eyes.Spiral);
                Brows(-14, 4);
                mouth.Wavy(3);
                break;
            case Expression.Sleepy:
                eyes.Cheeks();
                // A lid of 0.52 lies just below the centre of the eye. The negative tilt makes its
                // outer end hang lower.
                eyes.Both(side => eyes.Open(side, lid: 0.52f, tilt: -6));
                Brows(-12);
                mouth.Round(0.6f, 2);
                break;
            case Expression.Hurt:
                eyes.Cheeks(0.6f);
                eyes.Squeezed(0.8f);
                Brows(-16, 2);
                mouth.Wavy(3);
                break;
            case Expression.Wink:
                eyes.Cheeks(0.65f);
                // The eyes differ, so each is drawn by its own call: the left one of the picture
                // stays open and the right one closes.
                eyes.Open(-1);
                eyes.Arc(1, up: true, 9, lower: 2);
                Brows(-8, 3);
                mouth.TongueOut(-2);
                break;
            case Expression.Brave:
                eyes.Cheeks();
                eyes.Both(side => eyes.Open(side, lid: 0.16f, tilt: 12));
                Brows(15, -4, 3);
                mouth.Grin();
                break;
            case Expression.Love:
                eyes.Cheeks(0.75f, 1.15f);
                eyes.Both(eyes.Heart);
                mouth.Laugh(0.9f, -2);
                break;
            case Expression.Smug:
                eyes.Cheeks(0.6f);
                // The look isn't multiplied by side, so both eyes glance to the right of the
                // picture.
                eyes.Both(side => eyes.Open(side, lid: 0.36f, look: new(5, 0)));
                // Each brow gets its own tilt and lift, which Brows can't give. The left one is 10
                // units above its eye and the right one 18, so one looks raised.
                eyes.Brow(-1, 4, -3);
                eyes.Brow(1, -10, 5);
                mouth.Smug();
                break;
            case Expression.Scared:
                eyes.Cheeks(0.3f);
                eyes.Both(eyes.Wide);
                Brows(-22, 5);
                mouth.Wavy(4);
                break;
        }
    }
}
