/*
 * Draws two sprites for the arrival scene, a wheel of fading rays and a glossy bubble, and hands
 * them to SpriteWriter in one list.
 */
using Kiv.Forge.Drawing;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Wardrobe.Welcome;

/// <summary>The decorations for the scene in which a new character arrives.</summary>
internal static class WelcomeForge
{
    private const string Folder = "gacha_test/";

    [Forge("welcome", "tools/Forge/Drawing")]
    private static void Make(ForgeContext context) => SpriteWriter.Write(context,
    [
        new(Folder + "rays", canvas =>
        {
            // Gives 15 rays. Each is about 13 degrees wide, which leaves gaps of 11. The gradient
            // reaches zero at 150, so the straight outer ends don't show.
            for (var angle = 0; angle < 360; angle += 24)
                canvas.Fill(Polygon(0, 0, -17, -150, 17, -150).Turned(angle, 0, 0), Radial(0, 0, 150, White, Sun.Light.Alpha(.7f), Sun.Light.Alpha(0)));
        }),
        new(Folder + "bubble", canvas =>
        {
            // The origin is the lowest point of the ball, not its middle.
            var ball = Circle(0, -100, 100);
            // The light centre is about 23 units off the middle, so a radius of 124 just covers
            // the far edge.
            canvas.Fill(ball, Radial(-14, -118, 124, [White.Alpha(.25f), Blue.Light.Alpha(.45f), Blue.Base.Alpha(.9f)], [0, .62f, 1]));
            canvas.Rim(ball, -6, -11, 3, White.Alpha(.8f));
            canvas.Gloss(-42, -162, 20, .95f, -36);
            canvas.Stroke(ball, Blue.Line, 3);
        })
        { Reach = 210, Scale = 2.5f },
    ]);
}
