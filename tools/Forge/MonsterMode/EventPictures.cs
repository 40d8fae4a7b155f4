/*
 * Draws the reward wheel with its pin, and the bubble and pause signs. Sprites lists them with
 * their frames, and only the wheel needs a method of its own, because its sectors and studs are
 * placed by angle.
 */
using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.MonsterMode;

/// <summary>The wheel of rewards, and the picture that covers the screen between two rooms.</summary>
static class EventPictures
{
    public static IEnumerable<Sprite> Sprites() =>
    [
        new("monstermode/events/wheel", DrawWheel) { Frame = new(-240, -240, 240, 240), Scale = 1.5f },
        new("monstermode/events/pin", canvas => canvas.Toy(Svg("M0,44 C-10,24 -20,14 -20,0 C-20,-26 20,-26 20,0 C20,14 10,24 0,44 Z"), Coral, 3, 4))
            { Frame = new(-28, -48, 28, 48) },
        new("monstermode/events/bubble", canvas =>
        {
            canvas.Fill(Circle(0, 0, 122), FoamWhite);
            canvas.Stroke(Circle(0, 0, 122), Blue.Light, 7);
        }) { Frame = new(-128, -128, 128, 128) },
        new("monstermode/events/pause", canvas => canvas.Fill(Union(Edges(-15, -16, -4, 16, 4), Edges(4, -16, 15, 16, 4)), Ink)) { Frame =
            new(-36, -36, 36, 36) },
    ];

    static void DrawWheel(SKCanvas canvas)
    {
        canvas.Toy(Circle(0, 0, 230), Blue, 4, 6);
        Tone[] tones = [Sun, Pink, Leaf, Tangerine, Grape, Teal];
        foreach (var (i, tone) in tones.Index())
        {
            // The triangle opens 30 degrees to each side of straight up, since 173.2 / 300 is the
            // tangent of 30. Its far side lies beyond the radius of 204, so the circle shapes the
            // outer edge. Six turns of 60 degrees close the wheel.
            var sector = Circle(0, 0, 204).Within(Polygon(0, 0, -173.2f, -300, 173.2f, -300)).Turned(i * 60, 0, 0);
            canvas.Fill(sector, Radial(0, 0, 204, White, Mix(tone.Light, White, .3f), tone.Light));
            canvas.Stroke(sector, Blue.Line, 3.4f);
        }
        // The studs sit midway between the sectors' edge at 204 and the rim at 230. Those with i %
        // 3 == 1 fall at 30, 90, 150 degrees and so on, right on the borders between sectors.
        for (int i = 0; i < 18; i++)
            canvas.Plump(Circle(0, -217, 6.5f).Turned(i * 20 + 10, 0, 0), i % 3 == 1 ? Sun : Foam, .4f, 2);
        canvas.Toy(PuffyStar(0, 2, 38, 23), Sun, 3, 4);
    }
}
