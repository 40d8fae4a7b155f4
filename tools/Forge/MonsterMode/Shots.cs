/*
 * Holds the drawing routines for the sprites of a fight in two tables, one for shots and one for
 * things on the ground, each keyed by the last part of the sprite's path. Sprites turns both
 * tables, and a shadow, into a list that pairs a path with its routine, so nothing is painted
 * until a routine is run with a canvas. Shapes are drawn around the origin, with negative Y
 * pointing up. Most shots go through Friendly or Hostile, which fix the look of each side.
 */
using Kiv.Forge.Drawing;
using Kiv.Forge.Skills;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.MonsterMode;

/// <summary>
/// Bullets, warnings and things on the ground of a fight. The hero's shots have cool colours, and
/// the monsters' warm ones. All of them point up.
/// </summary>
static class Shots
{
    static readonly SKColor Hot = Rgb(0xFF4F5E);

    /// <summary>
    /// Calls Svg at each read instead of keeping one path, so the squirt and the smaller turret
    /// shot each start from their own call.
    /// </summary>
    static SKPath Tear => Svg("M0,22 C-5,10 -11,4 -11,-4 C-11,-18 11,-18 11,-4 C11,4 5,10 0,22 Z");

    static readonly Dictionary<string, Action<SKCanvas>> Bullets = new()
    {
        ["squirt"] = canvas => Friendly(canvas, Tear, Blue),
        ["shell"] = canvas =>
        {
            Friendly(canvas, Blob(-13, -2, -9, -11, 0, -14, 9, -11, 13, -2, 5, 9, 5, 13, -5, 13, -5, 9), Teal.Light);
            // The ribs come after Friendly, because its fill would cover them.
            canvas.Stroke(Svg("M0,8 V-9 M-2,7 L-7,-6 M2,7 L7,-6"), Teal.Dark, 1.6f);
        },
        ["bubble"] = canvas =>
        {
            canvas.Fill(Circle(0, 0, 15), Blue.Light.Alpha(.6f));
            canvas.Stroke(Circle(0, 0, 15), Blue.Dark, 2.6f);
            canvas.Stroke(Svg("M-10,-2 Q-9,-9 -2,-10"), White, 3);
        },
        ["turret"] = canvas => Friendly(canvas, Tear.Scaled(.8f, .8f, 0, 0), Leaf),
        ["fuse_arrow"] = canvas => Friendly(canvas, Svg("M0,-22 L9,-6 L3,-6 L3,12 L8,20 L-8,20 L-3,12 L-3,-6 L-9,-6 Z"), Foam),
        ["drop"] = canvas => Hostile(canvas, Circle(0, 0, 11), Hot),
        ["spine"] = canvas => Hostile(canvas, Svg("M0,-19 L9,6 L0,14 L-9,6 Z").Rounded(3), Hot),
        ["pearl"] = canvas => Hostile(canvas, Circle(0, 0, 11), Pink),
        ["disc"] = canvas => Hostile(canvas, RegularPolygon(0, 0, 19, 6, 0, 4), Tangerine.Dark),
        ["ink"] = canvas => Hostile(canvas, Star(0, 0, 16, 12, 7, 0, 4), Rgb(0xB02E8F)),
        ["coral"] = canvas => Hostile(canvas, Star(0, 0, 16, 8, 5), Hot),
        ["coconut"] = canvas =>
        {
            // Hostile ends with a highlight near the centre, so the eyes must follow it to stay on
            // top.
            Hostile(canvas, Circle(0, 0, 16), Wood.Dark);
            canvas.Eyes(0, -2, 5, 2);
        },
        ["meteor"] = canvas => Hostile(canvas, Tube("M0,-20 V20 M-10,-10 H10 M-18,6 Q-14,22 0,22 Q14,22 18,6", 8).With(Circle(0, -22, 7)), Tangerine.Dark),
        ["coral_meteor"] = canvas => Hostile(canvas, Star(0, 0, 28, 15, 5), Hot),
    };

    static readonly Dictionary<string, Action<SKCanvas>> Things = new()
    {
        ["target"] = canvas =>
        {
            // The scale must come first, since it flattens what is drawn after it into a ring seen
            // at a slant. A dash and its gap take 34 + 16.2 = 50.2, and the circle is 2π × 32 ≈
            // 201 long, so four dashes fit. Change the radius and the lengths together.
            canvas.Scale(1, .55f);
            canvas.Dashes(Circle(0, 0, 32), Outline(Sun), 10, 34, 16.2f, SKStrokeCap.Round);
            canvas.Dashes(Circle(0, 0, 32), Sun, 5.5f, 34, 16.2f, SKStrokeCap.Round);
        },
        // Areas are drawn with a radius of one cell.
        ["warning"] = canvas =>
        {
            canvas.Fill(Circle(0, 0, 63), Hot.Alpha(.2f));
            // The white line is 7 wide and the red one above it 4, which leaves 1.5 of white on
            // both sides.
            canvas.Stroke(Circle(0, 0, 62), White.Alpha(.9f), 7);
            canvas.Stroke(Circle(0, 0, 62), Hot, 4);
        },
        ["disc"] = canvas => canvas.Fill(Circle(0, 0, 64), White),
        ["puddle"] = canvas =>
        {
            canvas.Plump(Star(0, 0, 70, 56, 9, 0, 16), Rgb(0x8F2E8F), 1.6f);
            // The bubbles must stay inside the wavy edge, which comes as near as 56. The farthest
            // centre, (24, -24), is about 34 away.
            foreach (var (x, y, size) in new[] { (-22, -14, 8), (18, 16, 10), (24, -24, 5), (-16, 26, 5) })
                canvas.Stroke(Circle(x, y, size), Pink.Light.Alpha(.8f), 2.4f);
        },
        ["turret"] = canvas =>
        {
            canvas.Fill(Oval(2, 4, 28, 12), GroundShade.Alpha(.3f), 2);
            canvas.Plump(Svg("M-22,-28 L22,-28 L17,6 L-17,6 Z").Rounded(5), Sun);
            canvas.Plump(Oval(0, -28, 22, 7), Blue, .4f);
            canvas.Eyes(0, -11, 8, 2.6f);
            canvas.Smile(0, -5, 3);
        },
        ["nozzle"] = canvas =>
        {
            canvas.Plump(Edges(-7, -26, 7, 0, 4), Leaf, .6f);
            // The ball covers the lower end of the barrel, which stops at the origin.
            canvas.Ball(0, 0, 12, Leaf);
        },
        ["shield"] = canvas =>
        {
            canvas.Plump(Circle(0, 0, 20).Without(Circle(0, 0, 9)), Foam, .6f);
            // The dashes run along the middle of the ring, (9 + 20) / 2 = 14.5. That circle is
            // about 91 long, so dashes and gaps of 11.4 give four of each.
            canvas.Dashes(Circle(0, 0, 14.5f), Blue, 8, 11.4f, 11.4f, SKStrokeCap.Butt);
        },
        ["wave"] = canvas =>
        {
            // The gradient runs between the same heights as the rectangle, -10 and 90, so the
            // water has faded out completely at its lower edge. The foam then hides the hard upper
            // edge.
            canvas.Fill(Edges(-32, -10, 32, 90), Down(-10, 90, Blue.Dark, Blue.Base.Alpha(.7f), Blue.Light.Alpha(0)));
            canvas.Plump(Union(Circle(-20, -10, 15), Circle(0, -16, 17), Circle(21, -9, 15)), Foam, .8f, 2.4f, Blue.Dark);
        },
        ["item"] = canvas =>
        {
            canvas.Fill(Circle(0, 0, 27), White.Alpha(.75f));
            canvas.Stroke(Circle(0, 0, 27), Sun.Dark, 3.4f);
        },
    };

    /// <summary>
    /// Both tables have a "disc" and a "turret", and only the different folders keep their paths
    /// apart.
    /// </summary>
    public static IEnumerable<Sprite> Sprites() =>
    [
        .. Bullets.Select(bullet => new Sprite($"monstermode/bullets/{bullet.Key}", bullet.Value)),
        new("monstermode/mapobjects/shadow_00", canvas => canvas.Fill(Oval(0, 0, 19.5f, 7.5f), Ink.Alpha(.38f), 2.5f)),
        .. Things.Select(thing => new Sprite($"monstermode/things/{thing.Key}", thing.Value)),
    ];

    static void Friendly(SKCanvas canvas, SKPath shape, SKColor color)
    {
        // The shine has a fixed place, so a shape passed here must cover the area around (-4, -7).
        canvas.Plump(shape, color, .6f, 2.4f);
        canvas.Shine(-4, -7, 3, 1.8f);
    }

    /// <summary>Draws a glow and a white rim, so that the shot is visible on every floor.</summary>
    static void Hostile(SKCanvas canvas, SKPath shape, SKColor color)
    {
        // Lines are centred on the outline, so the glow reaches 6.5 outwards and the white rim
        // 3.75. The order matters: each layer hides the inner part of the one before it, and the
        // body comes last but for the highlight.
        canvas.Stroke(shape, Hot.Alpha(.55f), 13, 3);
        canvas.Stroke(shape, White, 7.5f);
        canvas.Plump(shape, color, .6f, 2.4f);
        canvas.Fill(Circle(-1, -2, 4), Sun.Light, 1.5f);
    }
}
