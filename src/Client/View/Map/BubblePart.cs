/*
 * Draws each bubble anew from the game clock, keeping only sprites between frames. The public Draw
 * passes each bubble's cell centre and depth to the private one, which turns creation and expiry
 * times into age, time left and fuse share. These choose the fuse picture, the heat, the sparks'
 * places and the size from Shape. The layers of a bubble share one depth, so their order values
 * stack them.
 */
using System.Numerics;
using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Bubbles;

namespace Kiv.Client.View.Map;

/// <summary>Bubbles on the board with their burning fuses.</summary>
public sealed class BubblePart(MatchView view) : MatchPart(view)
{
    private const int FuseSteps = 32;
    private const float HotSeconds = 0.4f;

    private readonly Sprite? _shadow = MatchArt.Load("Ingame/bubble/shadow");
    private readonly Sprite? _spark = MatchArt.Load("Ingame/bubble/spark");
    private readonly Sprite?[] _balls = MatchArt.LoadAll("Ingame/bubble/ball", MatchArt.TeamCount);
    private readonly Sprite?[] _hotBalls = MatchArt.LoadAll("Ingame/bubble/ball", MatchArt.TeamCount, "_hot");
    private readonly Sprite?[] _fuses = [.. Enumerable.Range(0, FuseSteps).Select(step => MatchArt.Load($"Ingame/bubble/fuse_{step:00}"))];

    public override void Draw(in Painter painter)
    {
        foreach (var bubble in Core.GetAllBubbles())
            Draw(painter, bubble, bubble.Coordinate.Center, Depth.Bubble(bubble.Coordinate.Y));
    }

    private void Draw(in Painter painter, Bubble bubble, Vector2 at, float z)
    {
        // An overdue bubble counts as 0 seconds left, which gives fuse 0 and heat 1.
        var left = MathF.Max(0, bubble.ExpireGameTime - Core.CurrentTime);
        var age = Core.CurrentTime - bubble.CreatedTimestamp * 0.001f;
        // The share of its life still left: 1.5 s left at age 1.5 gives 0.5. The floor of 0.1
        // prevents division by zero.
        var fuse = Math.Clamp(left / MathF.Max(0.1f, left + age), 0, 1);
        var heat = Math.Clamp(1 - left / HotSeconds, 0, 1);
        var team = MatchArt.Team(bubble.Team);

        painter.Put(_shadow, at, z);
        // Fuse 0.5 picks step 16. Fuse 0 would give 32, so the cap keeps it at index 31.
        painter.Put(_fuses[Math.Min((int)((1 - fuse) * FuseSteps), FuseSteps - 1)], at, z, order: 1);
        var size = Shape(age, left) * (1 + 0.1f * heat);
        painter.Put(_balls[team], at, size, z, 3, 0, Look.Plain);
        painter.Put(_hotBalls[team], at, size, z, 3, 0, new Look(Color.White.WithAlpha(heat)));
        // Behind the ball until they have run past its sides.
        var order = fuse > 0.62f ? 2 : 4;
        for (var side = -1; side < 2; side += 2)
        {
            // The sparks start together at fuse 1, stand on opposite sides at 0.5 and meet again
            // at 0, where both angles are 90.
            var (sin, cos) = MathF.SinCos(float.DegreesToRadians(90 + side * MathF.Min(179.9f, 180 * fuse)));
            painter.Put(_spark, at + new Vector2(29 * cos, 1 - 22.5f * sin) / 64, z, order, 0.9f + 0.2f * MathF.Sin(age * 40 + side), side * 20);
        }
    }

    /// <summary>Lands flat, springs back, then breathes, faster towards the end.</summary>
    private static Vector2 Shape(float age, float left)
    {
        const float Landing = 0.18f;
        if (age < Landing)
        {
            var back = JOVEasing.BackOut(age, 0, 1, Landing);
            return new Vector2(1 + 0.16f * (1 - back), 1 - 0.18f * (1 - back));
        }
        var breath = MathF.Sin((age - Landing) * MathF.Tau / (left < 0.9f ? 0.3f : 0.6f));
        return new Vector2(1 + 0.045f * breath, 1 - 0.045f * breath);
    }
}
