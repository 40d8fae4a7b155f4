/*
 * Assembles a round pufferfish Figure with small bumps, fins, shorts and a bow. Build takes the
 * base figure from Body, and AddBody, AddBall and AddFins then extend that same object before its
 * Face is set. The head and its bumps are separate parts, yet they share the Scales paint, so the
 * teal and sand pattern runs on across them. Scales works from its own copy of the ball's centre,
 * which has to agree with the one in AddBall.
 */
using System.Numerics;
using Kiv.Forge.Characters.Solids;
using static Kiv.Forge.Characters.Solids.Colours;

namespace Kiv.Forge.Characters.Cast;

/// <summary>A pufferfish that is small until somebody laughs.</summary>
public static class Globo
{
    private static readonly Vector3 Sand = Hex("#FFE0A0");
    private static readonly Vector3 Teal = Hex("#1EAFA8");
    private static readonly Vector3 Fin = Hex("#FF9F6B");

    public static Figure Build(Vector3 cloth)
    {
        var body = new Body { Arm = Fin, Hand = Fin, Leg = Sand, Shoe = Fin, ShoulderSide = 0.115f, ArmRadius = 0.030f, HandRadius = 0.048f, LegRadius = 0.050f,
            Foot = new(0.078f, 0.040f, 0.092f) };
        var figure = body.Build();
        AddBody(figure, cloth);
        AddBall(figure);
        AddFins(figure, cloth);
        figure.Face = new(new(0, 0.600f, 0), 0.310f, 0.31f);
        return figure;
    }

    /// <summary>Paints the back and the top of the head teal, down to the brow.</summary>
    private static Vector3 Scales(Vector3 point)
    {
        // Measures from the middle of the head, the same point as centre in AddBall. If the ball
        // moves, this has to move with it or the brow line shifts.
        var away = point - new Vector3(0, 0.630f, 0);
        // Compares the height along a direction that leans up and back with a wavy limit between
        // 0.052 and 0.072. The top of the ball, 0.272 up, gives 0.169 and is teal; the front,
        // 0.282 forward, gives -0.22 and is sand. The cosine makes the scalloped edge, with a wave
        // about 0.21 wide.
        return away.Y * 0.62f - away.Z * 0.78f > 0.062f + 0.010f * MathF.Cos(point.X * 30) ? Teal : Sand;
    }

    private static void AddBody(Figure figure, Vector3 cloth)
    {
        figure.Start("body", Sand, gloss: 0.5f);
        figure.Ball(Bone.Chest, new(0, 0.290f, 0), new(0.122f, 0.105f, 0.108f), 0.05f);
        // The ball below reaches up to y = 0.270, so the paint leaves a pale waistband from 0.232
        // to the top without needing a part of its own.
        figure.Start("shorts", cloth, gloss: 0.6f, paint: point => point.Y > 0.232f ? Hex("#FFF9EC") : cloth, print: new(0, 0.186f, 0.042f));
        figure.Ball(Bone.Pelvis, new(0, 0.192f, 0), new(0.150f, 0.078f, 0.130f), 0.05f);
        foreach (var side in Body.Sides)
            figure.Cone(Body.Legs(side), new(side * 0.070f, 0.165f, 0), new(side * 0.077f, 0.120f, 0), 0.070f, 0.076f, 0.035f);
    }

    private static void AddBall(Figure figure)
    {
        var centre = new Vector3(0, 0.630f, 0);
        figure.Start("head", Sand, gloss: 0.7f, face: true, paint: Scales);
        figure.Ball(Bone.Head, centre, new(0.312f, 0.272f, 0.282f), 0.05f);
        // Takes the same centre and radii as the ball above, so that the bumps are placed on its
        // surface. Change both together.
        var skull = new Skull(centre, new(0.312f, 0.272f, 0.282f));
        // Pairs of angles in degrees, sideways and upwards. The first fourteen are seven mirrored
        // pairs; the two at 180 lie on the middle line of the back and need no twin. Nothing is
        // placed nearer the front than 28 degrees to the side, which leaves the face free.
        foreach (var (side, up) in new[]
        {
            (62f, 50f), (-62f, 50f), (88f, 16f), (-88f, 16f), (84f, -22f), (-84f, -22f), (28f, 62f), (-28f, 62f),
            (130f, 44f), (-130f, 44f), (128f, 6f), (-128f, 6f), (128f, -32f), (-128f, -32f), (180f, 28f), (180f, -12f),
        })
        {
            var place = skull.At(new(side, up));
            var outward = Vector3.Normalize(place - centre);
            figure.Start("bump", Sand, gloss: 0.7f, paint: Scales);
            // Starts 0.01 inside the ball so that no gap shows at the foot of the bump, and ends
            // 0.030 outside it while narrowing from 0.044 to 0.026.
            figure.Cone(Bone.Head, place - outward * 0.01f, place + outward * 0.030f, 0.044f, 0.026f, 0.02f);
        }
    }

    private static void AddFins(Figure figure, Vector3 cloth)
    {
        foreach (var side in Body.Sides)
        {
            figure.Start("side fin", Fin, gloss: 0.6f);
            // Both curves leave from one root and part on the way out, ending at y 0.665 and
            // 0.565, so they join into a single forked fin.
            for (var i = 0; i < 2; i++)
                figure.Curve(Body.Ears(side), new(side * 0.29f, 0.590f, -0.05f), new(side * 0.36f, 0.60f - i * 0.05f, -0.08f),
                    new(side * 0.425f, 0.665f - i * 0.10f, -0.11f), 0.026f, 0.040f, 0.024f, 0.03f);
        }
        figure.Start("top fin", Fin, gloss: 0.6f);
        for (var i = -1; i <= 1; i++)
            figure.Curve(Bone.Hair, new(i * 0.02f, 0.870f, -0.02f), new(i * 0.05f, 0.97f, -0.04f), new(i * 0.115f, 1.035f - Math.Abs(i) * 0.03f, -0.06f),
                0.034f, 0.046f, 0.026f, 0.03f);
        figure.Start("bow", cloth, gloss: 0.8f);
        foreach (var side in Body.Sides)
            figure.Ball(Bone.Hair, new(side * 0.066f, 0.925f, 0.055f), new(0.068f, 0.050f, 0.034f), 0.01f, new(0, side * 16, side * 20));
        figure.Start("knot", cloth * new Vector3(0.85f, 0.8f, 0.95f), gloss: 0.8f);
        figure.Ball(Bone.Hair, new(0, 0.920f, 0.070f), new(0.030f, 0.034f, 0.030f), 0.01f);
        figure.Start("tail", Fin, gloss: 0.6f);
        // Here i spreads the two lobes up and down instead of left and right: from a shared root
        // they end at y 0.17 and 0.31.
        foreach (var i in (int[])[-1, 1])
            figure.Curve(Bone.Tail, new(0, 0.21f, -0.10f), new(0, 0.22f + i * 0.02f, -0.20f), new(0, 0.24f + i * 0.07f, -0.28f), 0.028f, 0.040f, 0.024f, 0.03f);
    }
}
