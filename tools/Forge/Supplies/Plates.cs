/*
 * Describes the plates as sprites, each with a path, a drawing and a frame that fits its shape,
 * instead of the common box of SupplyArt. Plates that differ only in colour or in the side of a
 * tail share a method and a frame, so one can replace another in place. Those with a Border are
 * small, since their middle can stretch.
 */
using Kiv.Forge.Drawing;
using Kiv.Forge.Interface;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;
using static Kiv.Forge.Supplies.Signs;

namespace Kiv.Forge.Supplies;

/// <summary>Pictures behind, around and below the things that widgets show.</summary>
static class Plates
{
    const string Folder = "ui/plate/";

    /// <summary>
    /// Skill plates, frames and the dimming layer share this frame, so they cover each other
    /// exactly.
    /// </summary>
    static readonly SKRect Square = new(-52, -52, 52, 52);

    /// <summary>
    /// A Border has to enclose the rounded corners and still leave a middle. The pill is 32 by 22
    /// with borders of 11 and 10, which leaves 10 by 2.
    /// </summary>
    public static IEnumerable<Sprite> Sprites() =>
    [
        new(Folder + "skill", canvas => DrawSkill(canvas, Blue)) { Frame = Square },
        new(Folder + "super", DrawSuperSkill) { Frame = Square },
        new(Folder + "rotation", canvas => DrawFrame(canvas, Leaf)) { Frame = Square },
        new(Folder + "chosen", canvas => DrawFrame(canvas, Sun)) { Frame = Square },
        new(Folder + "dim", canvas => canvas.Fill(Rect(-52, -52, 104, 104, 17), Ink.Alpha(.55f))) { Frame = Square },
        new(Folder + "piece", canvas => canvas.Toy(PieceShape.Of(52), Grape, 4, 6)) { Frame = new(-64, -64, 64, 64) },
        new(Folder + "pill", canvas => canvas.Fill(Rect(-16, -11, 32, 22, 11), White)) { Frame = new(-16, -11, 16, 11), Border = new(11, 10, 11, 10) },
        // Larger areas with a line in their own colour, and the light around a chosen card.
        new(Folder + "ground", DrawGround) { Frame = new(-24, -24, 24, 24), Border = new(20, 20, 20, 20) },
        new(Folder + "halo", canvas => canvas.Fill(Rect(-28, -28, 56, 56, 25), White)) { Frame = new(-28, -28, 28, 28), Border = new(26, 26, 26, 26) },
        new(Folder + "cell", canvas => canvas.Fill(Rect(-8, -8, 16, 16, 4), White)) { Frame = new(-8, -8, 8, 8), Border = new(5, 5, 5, 5) },
        new(Folder + "rays", DrawRays) { Frame = new(-200, -200, 200, 200), Scale = 1 },
        new(Folder + "stand", canvas => DrawStand(canvas, Sand)) { Frame = new(-104, -40, 104, 56) },
        new(Folder + "stand_empty", canvas => DrawStand(canvas, Steel)) { Frame = new(-104, -40, 104, 56) },
        new(Folder + "balloon", canvas => DrawBalloon(canvas, 0)) { Frame = new(-66, -62, 66, 78) },
        new(Folder + "balloon_left", canvas => DrawBalloon(canvas, -1)) { Frame = new(-66, -62, 66, 78) },
        new(Folder + "balloon_right", canvas => DrawBalloon(canvas, 1)) { Frame = new(-66, -62, 66, 78) },
    ];

    static void DrawGround(SKCanvas canvas)
    {
        canvas.Fill(Rect(-24, -24, 48, 48, 18), Rgb(0xD5DCE8));
        // Inset by 2 with a radius smaller by 2, so the grey line is equally wide along sides and
        // corners.
        canvas.Fill(Rect(-22, -22, 44, 44, 16), White);
    }

    static void DrawSkill(SKCanvas canvas, Tone tone)
    {
        // Leaves 2.5 units to the frame on each side, the width of the edge.
        canvas.Toy(Rect(-49.5f, -49.5f, 99, 99, 14.5f), tone, 2.5f, 5);
        canvas.Fill(Circle(0, 0, 37), White.Alpha(.2f));
        canvas.Gloss(-31, -37, 6, .8f, -12);
    }

    static void DrawSuperSkill(SKCanvas canvas)
    {
        canvas.Toy(Rect(-49.5f, -49.5f, 99, 99, 14.5f), Sun, 2.5f, 3);
        canvas.Toy(Rect(-43, -43, 86, 86, 10), Grape, 1.2f, 5);
        canvas.Fill(Star(0, 0, 42, 31, 12), White.Alpha(.22f));
    }

    /// <summary>
    /// The hole leaves a band 6 units wide and lets the picture underneath show through.
    /// </summary>
    static void DrawFrame(SKCanvas canvas, Tone tone) => canvas.Toy(Rect(-50, -50, 100, 100, 16).Without(Rect(-44, -44, 88, 88, 11)), tone, 1.8f, 1);

    static void DrawRays(SKCanvas canvas)
    {
        var light = Rgb(0xFFF3B8);
        // Each ray is about 15 degrees wide and they are 30 apart, so light and gap are nearly
        // equal.
        var rays = Union(Enumerable.Range(0, 12).Select(ray => Polygon(0, 0, -27, -200, 27, -200).Turned(ray * 30, 0, 0)));
        // The light fades out at 196, before the rays' straight ends at 200 and the border of the
        // frame, so neither shows as a line.
        canvas.Fill(rays, Radial(0, 0, 196, light, light.Alpha(.55f), light.Alpha(0)));
        canvas.Fill(Circle(0, 0, 130), Radial(0, 0, 130, White, light.Alpha(0)));
    }

    static void DrawStand(SKCanvas canvas, Tone tone)
    {
        canvas.Fill(Oval(0, 20, 96, 29), Shade.Alpha(.22f), 3);
        // Two ovals 13 units apart and a rectangle between them form the side of a disc. Its tone
        // is one step darker than the top, which is painted over it next.
        canvas.Toy(Union(Oval(0, 13, 88, 27), Rect(-88, 0, 176, 13), Oval(0, 0, 88, 27)), new(tone.Base, tone.Dark, Shaded(tone.Dark)), 2.5f, 3);
        canvas.Toy(Oval(0, 0, 88, 27), tone, 1.2f, 3);
        canvas.Stroke(Oval(0, 0, 72, 20), White.Alpha(.6f), 2);
    }

    /// <summary>
    /// Side is -1, 0 or 1 and moves the tail's tip twice as far as its root: for 1 the root spans 9
    /// to 35 and the tip is at 44. The tail starts at 50, inside the balloon that ends at 56, so
    /// both get one outline.
    /// </summary>
    static void DrawBalloon(SKCanvas canvas, int side) =>
        canvas.Toy(Rect(-60, -56, 120, 112, 34).With(Polygon(side * 22 - 13, 50, side * 44, 72, side * 22 + 13, 50).Puffed(2)), Paper, 2.6f,
            3, Materials.PageLine);
}
