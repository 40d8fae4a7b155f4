/*
 * Draws two groups of sprites for lessons and writes them together. Pointers are coloured signs
 * such as an arrow and a hand, and Lights are glowing outlines and the holes for the dark. Most
 * shapes get their border by drawing the same line several times, from wide to narrow, so the
 * order of those calls matters.
 */
using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Tutorials;

/// <summary>
/// The pictures with which lessons point at something. Holes in the dark are white around a transparent middle,
/// and the game gives them the colour of the dark.
/// </summary>
static class TutorialArt
{
    const string Folder = "ui/tutorial/";

    [Forge("tutorials", "tools/Forge/Drawing")]
    static void Make(ForgeContext context) => SpriteWriter.Write(context, [.. Pointers(), .. Lights()]);

    static IEnumerable<Sprite> Pointers()
    {
        yield return new(Folder + "arrow", canvas =>
        {
            // The tip lies just above the origin, so the sprite's origin is the spot it points at.
            var arrow = Polygon(0, -2, -25, -30, -11, -30, -11, -54, 11, -54, 11, -30, 25, -30).Rounded(4);
            canvas.Stroke(arrow, White, 11);
            canvas.Toy(arrow, Sun, 3, 1);
        });
        yield return new(Folder + "step", canvas =>
        {
            var chevron = Svg("M-11 5 L0 -6 L11 5");
            // A width of 10 under one of 6 leaves a dark rim of 2 units on each side.
            canvas.Stroke(chevron, Tangerine.Dark, 10);
            canvas.Stroke(chevron, Sun, 6);
        });
        yield return new(Folder + "spot", canvas =>
        {
            canvas.Fill(Rect(-29, -29, 58, 58, 13), Sun.Light.Alpha(.75f));
            canvas.Stroke(Rect(-29, -29, 58, 58, 13), Tangerine.Dark, 6);
            canvas.Stroke(Rect(-29, -29, 58, 58, 13), Sun, 3);
        });
        yield return new(Folder + "hand", canvas =>
        {
            // The fingertip is at the origin and the turn is around it, so it stays there.
            using var turned = canvas.Turned(-28, 0, 0);
            // The cuff comes first, so the hand covers its upper edge.
            canvas.Toy(Rect(-6, 56, 36, 15, 5), Blue, 3, 1);
            canvas.Toy(Union(Rect(-7, 0, 14, 44, 7), Rect(-8, 26, 43, 35, 14), Circle(13, 27, 7), Circle(25, 30, 7), Oval(-12, 43, 7, 13, -35)), Foam, 3, 1);
        })
        { Frame = new(-16, -8, 68, 76) };
    }

    static IEnumerable<Sprite> Lights()
    {
        yield return new(Folder + "ring", canvas => Glow(canvas, Circle(0, 0, 60))) { Frame = new(-72, -72, 72, 72), Scale = 3 };
        // The corner's curve ends at 12 + 16 = 28, inside the border of 32.
        yield return new(Folder + "frame", canvas => Glow(canvas, Rect(12, 12, 56, 56, 16))) { Frame = new(0, 0, 80, 80), Border = new(32, 32, 32, 32) };
        // The white reaches past the frame, so the sprite's edge is fully white, with no soft rim
        // that could show against the dark around it. The circle stops one unit short of the
        // frame.
        yield return new(Folder + "hole_round", canvas => canvas.Fill(Rect(-70, -70, 140, 140).Without(Circle(0, 0, 63)), White))
        { Frame = new(-64, -64, 64, 64) };
        // The hole touches the frame on all four sides, so only its corners are white. Their
        // radius of 16 fits into the border of 18.
        yield return new(Folder + "hole", canvas => canvas.Fill(Rect(-4, -4, 56, 56).Without(Rect(0, 0, 48, 48, 16)), White))
        { Frame = new(0, 0, 48, 48), Border = new(18, 18, 18, 18) };
    }

    static void Glow(SKCanvas canvas, SKPath line)
    {
        canvas.Stroke(line, Sun.Base.Alpha(.8f), 9, blur: 3);
        canvas.Stroke(line, Tangerine.Dark, 7);
        canvas.Stroke(line, Sun.Light, 4);
    }
}
