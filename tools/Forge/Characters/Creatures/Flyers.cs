/*
 * Builds the owl and two saucers that riders sit on. Each starts from a Frame with higher hips
 * than the default, adds its parts to the Figure and takes its seat from Floats.AddSeat. The owl's
 * wings hang from the ear bones, which Frame places at its Wing. Both saucers share one private
 * method, and differ in colours and in a patch on the hull.
 */
using System.Numerics;
using Kiv.Forge.Characters.Cast;
using Kiv.Forge.Characters.Solids;
using static Kiv.Forge.Characters.Solids.Colours;

namespace Kiv.Forge.Characters.Creatures;

/// <summary>Rides that fly.</summary>
public static class Flyers
{
    public static Figure Owl(Vector3 cloth)
    {
        var (feather, pale, wing, beak) = (Hex("#B07C52"), Hex("#FFE9C9"), Hex("#8C5B3C"), Hex("#FFB13D"));
        var figure = new Frame { Hips = 0.24f, Neck = new(0, 0.36f, 0.16f), Wing = new(0.22f, 0.36f, -0.04f), HindFoot = new(0.08f, 0.16f, 0) }.Build();
        figure.Start("body", feather, gloss: 0.4f, paint: point =>
        {
            // The back and the upper body stay plain, so only the breast gets the pattern.
            if (point.Z < 0.08f || point.Y > 0.36f)
                return feather;
            // Draws rows of small scallops on the breast.
            var row = MathF.Floor(point.Y / 0.055f);
            // Every second row is shifted by half a scallop, 0.035. Adding 1.4, which is exactly
            // 20 widths, keeps the remainder positive without moving the pattern. The result is
            // the distance from the scallop's middle, from 0 to 0.035.
            var across = MathF.Abs((point.X + (row % 2 == 0 ? 0 : 0.035f) + 1.4f) % 0.07f - 0.035f);
            // The line is lowest in the middle of a scallop and rises to both sides. At X = 0.035,
            // Y = 0.13 the row is 2 and across is 0, so the line lies at 0.11 + 0.020 and the
            // point is on it.
            return MathF.Abs(point.Y - row * 0.055f - 0.020f - across * 0.5f) < 0.007f ? Hex("#E0B98A") : pale;
        });
        figure.Ball(Bone.Pelvis, new(0, 0.29f, -0.03f), new(0.245f, 0.175f, 0.285f), 0.05f);
        foreach (var side in Body.Sides)
        {
            figure.Start("claws", beak, gloss: 0.8f);
            figure.Ball(Body.Legs(side), new(side * 0.085f, 0.110f, 0.06f), new(0.046f, 0.034f, 0.060f), 0.02f);
            // The tips beyond 0.44 are lighter. The absolute value lets the same test serve both
            // wings.
            figure.Start("wing", wing, gloss: 0.5f, paint: point => MathF.Abs(point.X) > 0.44f ? Hex("#D9A777") : wing);
            figure.Ball(Body.Ears(side), new(side * 0.340f, 0.350f, -0.07f), new(0.190f, 0.044f, 0.120f), 0.03f, new(0, side * 16, side * 12));
            figure.Ball(Body.Ears(side), new(side * 0.440f, 0.365f, -0.14f), new(0.130f, 0.034f, 0.085f), 0.05f, new(0, side * 34, side * 10));
        }
        figure.Start("head", feather, gloss: 0.4f, face: true, paint: point =>
        {
            // One circle serves both eyes through the absolute value. Its centre is 0.082 from the
            // middle and its radius 0.102, so the two pale discs join between the eyes.
            var eye = new Vector2(MathF.Abs(point.X) - 0.082f, point.Y - 0.500f).Length();
            return point.Z > 0.22f && eye < 0.102f ? pale : feather;
        });
        figure.Ball(Bone.Head, new(0, 0.490f, 0.215f), new(0.222f, 0.188f, 0.185f), 0.05f);
        foreach (var side in Body.Sides)
            figure.Cone(Bone.Head, new(side * 0.130f, 0.600f, 0.21f), new(side * 0.205f, 0.715f, 0.19f), 0.062f, 0.024f, 0.04f);
        figure.Start("beak", beak, gloss: 1);
        figure.Ball(Bone.Head, new(0, 0.455f, 0.400f), new(0.032f, 0.046f, 0.034f), 0.01f, new(18, 0, 0));
        figure.Start("tail", wing, gloss: 0.5f);
        figure.Ball(Bone.Tail, new(0, 0.290f, -0.345f), new(0.120f, 0.028f, 0.110f), 0.03f, new(-16, 0, 0));
        Floats.AddSeat(figure, cloth, 0.465f);
        figure.Face = new(new(0, 0.495f, 0.19f), 0.205f, 0.20f);
        return figure;
    }

    /// <summary>
    /// Supplies the colours of the newer saucer. Creature.All uses the overloads that take only the
    /// cloth.
    /// </summary>
    public static Figure Saucer(Vector3 cloth) => Saucer(cloth, Hex("#C9D6F2"), Hex("#8FE3FF"), patched: false);

    /// <summary>An old, patched saucer.</summary>
    public static Figure OldSaucer(Vector3 cloth) => Saucer(cloth, Hex("#C2B8A8"), Hex("#FFE08A"), patched: true);

    private static Figure Saucer(Vector3 cloth, Vector3 metal, Vector3 lamp, bool patched)
    {
        var dark = metal * new Vector3(0.72f, 0.70f, 0.82f);
        var figure = new Frame { Hips = 0.24f, Neck = new(0, 0.42f, 0), Tail = new(0, 0.42f, -0.26f) }.Build();
        figure.Start("hull", metal, gloss: 1, paint: point =>
        {
            // The patch is a circle seen from above. The height test keeps it from showing on the
            // underside as well.
            if (patched && new Vector2(point.X - 0.20f, point.Z - 0.20f).Length() < 0.085f && point.Y > 0.30f)
                return Hex("#FF9F6B");
            return point.Y < 0.235f ? dark : metal;
        });
        figure.Ball(Bone.Pelvis, new(0, 0.290f, -0.04f), new(0.420f, 0.115f, 0.420f), 0.03f);
        figure.Ball(Bone.Pelvis, new(0, 0.340f, -0.04f), new(0.270f, 0.120f, 0.270f), 0.08f);
        figure.Start("belly lamp", lamp, gloss: 1);
        figure.Ball(Bone.Pelvis, new(0, 0.190f, -0.04f), new(0.145f, 0.070f, 0.145f), 0.01f);
        for (var i = 0; i < 8; i++)
        {
            // Half a step puts the first lamp at 22.5 degrees, so none points straight ahead. The
            // ring has the hull's centre at Z = -0.04, and its radius of 0.385 sets the lamps into
            // the hull's edge at 0.420.
            var (sin, cos) = MathF.SinCos((i + 0.5f) * MathF.Tau / 8);
            figure.Start("lamp", lamp, gloss: 1, paint: _ => (i & 1) == 0 ? lamp : Hex("#FFF3B0"));
            figure.Ball(Bone.Pelvis, new(sin * 0.385f, 0.292f, cos * 0.385f - 0.04f), new(0.046f), 0.01f);
        }
        figure.Start("aerial", dark, gloss: 0.8f);
        figure.Curve(Bone.Tail, new(0, 0.36f, -0.27f), new(0, 0.50f, -0.34f), new(0.02f, 0.60f, -0.33f), 0.020f, 0.016f, 0.014f);
        figure.Start("aerial ball", cloth, gloss: 1);
        // The ball covers the end of the aerial at 0.60 and hangs from the same bone, so they stay
        // together.
        figure.Ball(Bone.Tail, new(0.02f, 0.635f, -0.33f), new(0.044f), 0.01f);
        Floats.AddSeat(figure, cloth, 0.450f);
        // This ride has no face, so the face's square has no size.
        figure.Face = new(Vector3.Zero, 1, 1);
        return figure;
    }
}
