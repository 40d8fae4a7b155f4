/*
 * Draws the warning for one thing per call, chosen by its type; things without a case get none.
 * Marks on the floor go through Circle, and aiming lines and beams through Line, which draws a
 * plain coloured strip. Parts at the same depth are layered by their order, where the higher one
 * lies on top. The class keeps no state: movement comes from the thing's age or the view's time.
 */
using System.Numerics;
using Kiv.Client.Match;
using Kiv.Engine.Drawing;
using Kiv.Simulation.MonsterMode;

namespace Kiv.Client.MonsterMode;

/// <summary>
/// Draws, in one warm colour, the marks where stones fall and monsters appear, the lines of guns that aim, and areas that hurt. Only its
/// movements announce all other attacks of a monster.
/// </summary>
public sealed class WarningPainter(LevelView view)
{
    public static readonly Color Hot = Color.Parse("#FF4F5E");

    private static readonly Color Core = Color.Parse("#FFF6C8");

    public void Draw(in Painter painter, MMThing thing)
    {
        var at = view.PlaceOf(thing);
        switch (thing)
        {
            case MMBulletMeteor { IsDestroyed: false } meteor:
                // The disc fills the ring just when the stone hits.
                Circle(painter, at, meteor.Radius, meteor.Age / meteor.JudgeTime);
                break;
            case MMSummonMark:
                // Nothing here tells when the monster appears, so the disc fills again and again,
                // twice a second: an age of 0.75 s gives 0.5.
                Circle(painter, at, 0.5f, thing.Age * 2 % 1);
                break;
            case MMAimGuide guide:
                DrawGuide(painter, guide);
                break;
            case MMZone { IsBeam: true } beam:
                DrawBeam(painter, at, beam);
                break;
            case MMZone { IsEffectShown: true } zone:
                Circle(painter, at, zone.Radius, 0);
                break;
        }
    }

    public static void Line(in Painter painter, Vector2 from, Vector2 to, float width, Color color, float z, int order = 0)
    {
        var way = to - from;
        // The strip starts at the origin, runs along x and is centred on it. It must be turned
        // first and moved second, or it would swing round the origin and miss its start.
        var place = Matrix3x2.CreateRotation(MathF.Atan2(way.Y, way.X)) * Matrix3x2.CreateTranslation(from);
        painter.Renderer.Draw(null, new Rect(0, -width / 2, way.Length(), width), new Rect(0, 0, 1, 1), place,
            new SortKey(Engine.Scene.Layers.Default, z, order), new Look(color));
    }

    private void Circle(in Painter painter, Vector2 at, float radius, float filled)
    {
        painter.Put(view.Art["MonsterMode/Things/warning"], at, Depth.Marks, 0, radius);
        // Limits the filling to 0 to 1. With a radius of 2, 0.25 gives a disc of 0.5, and 3 gives
        // the full 2.
        painter.Put(view.Art.Disc, at, new Vector2(radius * (filled is > 0 and < 1 ? filled : filled > 0 ? 1 : 0)), Depth.Marks, 1, 0,
            new Look(Hot.WithAlpha(0.35f)));
    }

    private void DrawGuide(in Painter painter, MMAimGuide guide)
    {
        // Without a path to show, a trembling circle marks the target itself.
        if (guide.Points.Count == 0)
            Circle(painter, guide.AimPosition, 0.7f + 0.06f * MathF.Sin(view.Time * 14), 0.2f);
        for (var i = 1; i < guide.Points.Count; i++)
        {
            // The wider white line leaves a rim of 0.04 on each side of the red one.
            Line(painter, guide.Points[i - 1], guide.Points[i], 0.16f, Color.White.WithAlpha(0.6f), Depth.Marks);
            Line(painter, guide.Points[i - 1], guide.Points[i], 0.08f, Hot, Depth.Marks, 1);
        }
    }

    private void DrawBeam(in Painter painter, Vector2 at, MMZone beam)
    {
        var (end, pulse) = (at + beam.Direction * beam.Length, 1 + 0.12f * MathF.Sin(view.Time * 40));
        // Before the beam fires, a faint strip as wide as its hit area warns of it. The alpha of 0
        // hides the strip while the effect is off.
        if (!beam.IsStreamShown)
        {
            Line(painter, at, end, 2 * beam.Radius, Hot.WithAlpha(beam.IsEffectShown ? 0.28f * pulse : 0), Depth.Marks);
            return;
        }
        foreach (var (order, width, color) in (ReadOnlySpan<(int, float, Color)>)[(0, 2.6f, Hot.WithAlpha(0.4f)), (1, 1.8f, Hot), (2, 0.9f, Core)])
        {
            // Starts at the edge of the owner's body, so the beam doesn't cover the figure.
            var start = at + beam.Direction * beam.Weapon.Owner.HitBoxRadius;
            Line(painter, start, end, width * beam.Radius * pulse, color, Depth.Air, order);
            // Discs in the same colour and order cover the square ends of each layer.
            foreach (var tip in (ReadOnlySpan<Vector2>)[start, end])
                painter.Put(view.Art.Disc, tip, new Vector2(0.8f * width * beam.Radius * pulse), Depth.Air, order, 0, new Look(color));
        }
    }
}
