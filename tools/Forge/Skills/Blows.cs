/*
 * Paints the signs of a group of skills and offers them through one dictionary from skill name to
 * drawing method. Each method paints around the origin and adds its parts from back to front, so
 * the order of calls decides what overlaps. Symmetrical parts are often described for one side and
 * mirrored, and tilted signs are described upright or level on a turned canvas.
 */
using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;
using static Kiv.Forge.Skills.SignPen;

namespace Kiv.Forge.Skills;

/// <summary>Signs of skills that wet or stun rivals.</summary>
static class Blows
{
    /// <summary>
    /// A new sign needs an entry here besides its method. The entries are set by key, so a repeated
    /// name silently replaces the earlier one instead of failing.
    /// </summary>
    public static readonly Dictionary<string, Action<SKCanvas>> Pictures = new()
    {
        ["skyfall"] = DrawSkyfall, ["shockwave"] = DrawShockwave, ["bombing"] = DrawBombing, ["bomb_form"] = DrawBombForm, ["beam"] = DrawBeam,
        ["charge"] = DrawCharge, ["guided"] = DrawTarget, ["cyclone"] = DrawCyclone, ["water_fly"] = DrawFly, ["stun_shot"] = DrawSpark,
        ["stink"] = DrawStink, ["cloud"] = DrawCloud, ["hammer"] = DrawHammer, ["kersplash"] = DrawKersplash,
    };

    static void DrawSkyfall(SKCanvas canvas)
    {
        // The star is flattened around the origin before it moves down. The other way round, the
        // shift of 16 would shrink to 7.2 and the star would miss the tip of the arrow, which is
        // at y = 16.
        canvas.Part(Sun, Star(0, 0, 29, 17, 9).Scaled(1, .45f, 0, 0).Moved(0, 16));
        canvas.Part(White, Polygon(-8, -27, 8, -27, 8, -6, 19, -6, 0, 16, -19, -6, -8, -6).Rounded(3));
    }

    static void DrawShockwave(SKCanvas canvas)
    {
        // The arcs grow with their distance from the star, 26, 38 and 50 units high, so the wave
        // seems to spread to the right.
        canvas.Lines(White, 5.4f, Svg("M-3,-13 C4,-6 4,6 -3,13"), Svg("M7,-19 C17,-9 17,9 7,19"), Svg("M17,-25 C30,-12 30,12 17,25"));
        canvas.Part(Sun, Star(-17, 0, 13, 7, 5));
    }

    static void DrawBombing(SKCanvas canvas)
    {
        canvas.Part(Blue, Teams.Drop(0, 0, 26));
        canvas.Shine(-10, 3, 3, 7, 18);
        canvas.Eyes(2, 8, 6.5f, 2.8f);
        canvas.Fill(Oval(2, 17, 3, 3.4f), Edge);
    }

    static void DrawBombForm(SKCanvas canvas)
    {
        // The wings start at x = 14, inside the ball's radius of 19. The ball is painted after
        // them and hides where they are attached.
        var wing = Svg("M14,-2 C20,-18 30,-22 30,-14 C31,-4 27,6 16,9 Z");
        canvas.Part(White, wing, wing.Mirrored());
        canvas.Ball(0, 4, 19, Blue);
        canvas.Eyes(0, 5, 7);
        canvas.Stroke(Svg("M-12,-4 L-4,-1 M12,-4 L4,-1"), Edge, 2.4f);
    }

    static void DrawBeam(SKCanvas canvas)
    {
        // The beam is described level, and the canvas stays turned until the method ends.
        using var place = canvas.At(0, 0, 1, -35);
        canvas.Part(Blue.Light, Polygon(-12, -5, 31, -13, 26, -5, 33, 0, 26, 5, 31, 13, -12, 5).Rounded(2));
        canvas.Stroke(Line(-8, 0, 22, 0), White, 4);
        // The handle covers the left end of the beam: the beam begins at -12, and the coral ring
        // spans -18 to -9.
        canvas.Part(White, Edges(-31, -7, -15, 7, 3));
        canvas.Part(Coral, Edges(-18, -11, -9, 11, 3));
    }

    static void DrawCharge(SKCanvas canvas)
    {
        // The horns come before the head, which covers their roots.
        var horn = Svg("M12,-6 C24,-6 30,-14 27,-26 C23,-18 18,-17 9,-17 Z");
        canvas.Part(Sun, horn, horn.Mirrored());
        canvas.Part(White, Oval(0, 0, 19, 19));
        canvas.Part(Coral.Light, Oval(0, 15, 15, 10));
        canvas.Eyes(0, -2, 8);
        canvas.Stroke(Svg("M-13,-11 L-4,-7 M13,-11 L4,-7 M-5,14 L-5,17 M5,14 L5,17"), Edge, 3);
    }

    static void DrawTarget(SKCanvas canvas)
    {
        // The four strokes run from 19 to 28, so they start just inside the circle of radius 20
        // and join it without a gap.
        canvas.Lines(Coral, 5, Circle(0, 0, 20), Line(0, -28, 0, -19), Line(0, 19, 0, 28), Line(-28, 0, -19, 0), Line(19, 0, 28, 0));
        canvas.Part(White, Teams.Drop(0, 0, 10));
    }

    static void DrawCyclone(SKCanvas canvas)
    {
        for (int i = 0; i < 3; i++)
        {
            // The outer turn must enclose the inner shift, so that the shift turns with it and
            // each feather gets its own third of the circle. With the two swapped, the feathers
            // would turn around the shifted point instead of the middle of the sign.
            using (canvas.At(0, 0, 1, i * 120))
            using (canvas.At(3, -15, .72f, 70))
                canvas.Feather();
        }
    }

    static void DrawFly(SKCanvas canvas)
    {
        canvas.Part(White, Oval(-15, -14, 14, 8, 35));
        canvas.Part(White, Oval(15, -14, 14, 8, -35));
        var body = Oval(0, 7, 16, 19);
        canvas.Part(Blue.Light, body);
        // The stripes reach x = -18 and 18 but the body only -16 and 16, so the clip trims them to
        // its outline. The eyes come after the clip has ended.
        using (canvas.Inside(body))
            canvas.Stroke(Svg("M-18,11 Q0,18 18,11 M-18,20 Q0,27 18,20"), Blue.Dark, 4);
        canvas.Eyes(0, 1, 6.5f, 3.6f);
    }

    static void DrawSpark(SKCanvas canvas)
    {
        canvas.Part(Sun, Polygon(9, -30, -18, 4, -3, 5, -9, 30, 18, -6, 3, -7).Rounded(2));
        canvas.Stroke(Line(1, -14, -8, -1), White, 2.6f);
    }

    static void DrawStink(SKCanvas canvas)
    {
        var green = Rgb(0xA6D95B);
        canvas.Lines(green, 3.4f, Svg("M-17,-12 C-24,-18 -13,-22 -19,-28"), Svg("M17,-12 C10,-18 21,-22 15,-28"));
        // The stem ends at y = -8 and the ball begins at -11, so the ball overlaps it by three
        // units and no gap shows.
        canvas.Part(Wood, Edges(-5, -20, 5, -8, 2));
        canvas.Ball(0, 8, 19, green);
        canvas.Stroke(Svg("M-11,3 L-5,6 L-11,9 M11,3 L5,6 L11,9 M-6,18 Q-3,14 0,17 Q3,20 6,16"), Edge, 2.4f);
    }

    static void DrawCloud(SKCanvas canvas)
    {
        // The drops come first, so the cloud lies over them wherever they meet.
        foreach (var (x, y) in new[] { (-15, 19), (0, 23), (15, 19) })
            canvas.Part(Blue.Light, Teams.Drop(x, y, 5));
        BoardThings.DrawCloud(canvas, -10);
    }

    static void DrawHammer(SKCanvas canvas)
    {
        using var place = canvas.At(0, 0, 1, 30);
        // The handle starts at y = -4, one unit inside the head, which ends at -3. The head is
        // painted over it and hides the joint.
        canvas.Part(White, Edges(-4, -4, 4, 29, 4));
        canvas.Part(Coral, Edges(-17, -23, 17, -3, 3));
        canvas.Part(Sun, Edges(-24, -25, -15, -1, 4), Edges(15, -25, 24, -1, 4));
        canvas.Stroke(Svg("M-6,-21 L-6,-5 M6,-21 L6,-5"), Coral.Dark, 2.4f);
    }

    static void DrawKersplash(SKCanvas canvas)
    {
        // The star reaches well beyond the ball, so its points still show around the face.
        canvas.Part(Blue.Light, Star(0, 0, 32, 19, 8, 0, 4));
        canvas.Ball(0, 0, 14, White);
        canvas.Stroke(Svg("M-8,-4 L-3,-1 L-8,2 M8,-4 L3,-1 L8,2"), Edge, 2.2f);
        canvas.Fill(Oval(0, 7, 3.4f, 2.8f), Coral);
    }
}
