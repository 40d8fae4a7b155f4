/*
 * Dresses the shared body in a crab suit: trunk and small legs, claws over the hands, a hood
 * around the face, and eyes on stalks. Everything that belongs to the suit takes its colour from
 * the cloth, either directly or as the darker lining, while the face keeps a fixed skin colour.
 * Body.Build must run first, since it creates the figure and its skeleton. The claws also need the
 * body's proportions to find the ends of the arms.
 */
using System.Numerics;
using Kiv.Forge.Characters.Solids;
using static Kiv.Forge.Characters.Solids.Colours;

namespace Kiv.Forge.Characters.Cast;

/// <summary>A crab costume with somebody inside.</summary>
public static class Crab
{
    private static readonly Vector3 Skin = Hex("#FFCB9E");
    private static readonly Vector3 Cream = Hex("#FFF3DC");

    public static Figure Build(Vector3 cloth)
    {
        // Each channel shrinks by its own factor, green the most, so the lining is a slightly
        // darker shade of any cloth colour.
        var lining = cloth * new Vector3(0.93f, 0.90f, 0.97f);
        var body = new Body { Arm = lining, Hand = lining, Leg = lining, Shoe = cloth, HandRadius = 0.052f };
        var figure = body.Build();
        AddSuit(figure, cloth, lining);
        foreach (var side in Body.Sides)
            AddClaw(figure, cloth, body, side);
        AddHood(figure, cloth);
        foreach (var side in Body.Sides)
            AddEye(figure, cloth, side);
        figure.Face = new(new(0, 0.575f, 0), 0.275f, 0.285f);
        return figure;
    }

    private static void AddSuit(Figure figure, Vector3 cloth, Vector3 lining)
    {
        // Paints a belly on the front: inside an ellipse of 0.088 by 0.105 around y = 0.235 it is
        // cream with darker lines, elsewhere lining.
        figure.Start("suit", lining, paint: point =>
        {
            if (point.Z <= 0 || new Vector2(point.X / 0.088f, (point.Y - 0.235f) / 0.105f).Length() >= 1)
                return lining;
            // The lines repeat every 0.052 and are 0.012 thick. At y = 0.222, 1.222 % 0.052 is
            // 0.026, the middle of a line; at 0.235 it is 0.039, which is cream. Adding 1 keeps
            // the remainder positive for points below zero.
            return MathF.Abs((point.Y + 1) % 0.052f - 0.026f) < 0.006f ? Hex("#F0C9A8") : Cream;
        });
        figure.Ball(Bone.Chest, new(0, 0.285f, 0), new(0.115f, 0.11f, 0.10f), 0.05f);
        figure.Ball(Bone.Pelvis, new(0, 0.195f, 0), new(0.150f, 0.100f, 0.130f), 0.06f);
        // Trouser legs hang on the leg bones, so that they follow the thighs. Their 0.072 and
        // 0.165 repeat Body's default LegSide and Hips, and must change with them.
        foreach (var side in Body.Sides)
            figure.Cone(Body.Legs(side), new(side * 0.072f, 0.165f, 0), new(side * 0.078f, 0.120f, 0), 0.074f, 0.076f, 0.035f);
        figure.Start("small legs", cloth, gloss: 0.6f);
        // The second leg of each side sits 0.065 below the first.
        foreach (var side in Body.Sides)
            for (var i = 0; i < 2; i++)
                figure.Curve(Bone.Pelvis, new(side * 0.125f, 0.245f - i * 0.065f, -0.045f), new(side * 0.21f, 0.265f - i * 0.065f, -0.06f),
                    new(side * 0.225f, 0.195f - i * 0.062f, -0.05f), 0.026f, 0.026f, 0.012f);
    }

    /// <summary>A claw: a palm with a thick upper finger and a thin lower one. A wedge is cut out between them.</summary>
    private static void AddClaw(Figure figure, Vector3 cloth, Body body, int side)
    {
        var bone = Body.Forearms(side);
        // A little beyond the wrist that Body draws, which is 0.092 out and 0.112 down from the
        // shoulder. The palm thus covers the hand.
        var wrist = new Vector3(side * (body.ShoulderSide + 0.110f), body.Shoulders - 0.140f, 0.030f);
        // Points outward and down, the way the arm hangs. The next direction is at a right angle
        // to it, so the finger can be placed by its distance along and across the claw.
        var along = Vector3.Normalize(new(side * 0.70f, -0.70f, 0.12f));
        var up = Vector3.Normalize(new(side * 0.70f, 0.70f, 0));
        // The colour depends on the distance from the wrist along the claw: plain cloth up to
        // 0.085, then paler towards 0.15, where it is half cream.
        figure.Start("claw", cloth, gloss: 0.8f, paint: point =>
            Mix(cloth, Mix(cloth, new(1, 0.96f, 0.85f), 0.5f), Step(0.085f, 0.15f, Vector3.Dot(point - wrist, along))));
        figure.Ball(bone, wrist + along * 0.050f, new(0.088f, 0.104f, 0.062f), 0.02f, new(0, 0, side * 45));
        figure.Ball(bone, wrist + along * 0.095f + up * 0.030f, new(0.050f, 0.074f, 0.052f), 0.03f, new(0, 0, side * 35));
        // The depth of 0.25 is far more than the palm's 0.062, so the wedge goes through the whole
        // claw.
        figure.Ball(bone, wrist + along * 0.160f - up * 0.016f, new(0.024f, 0.088f, 0.25f), 0.022f, new(0, 0, side * 51), carve: true);
    }

    private static void AddHood(Figure figure, Vector3 cloth)
    {
        figure.Start("head", Skin, gloss: 0.3f, face: true);
        figure.Ball(Bone.Head, new(0, 0.635f, 0), new(0.272f, 0.235f, 0.245f), 0.05f);
        figure.Ball(Bone.Head, new(0, 0.555f, 0.015f), new(0.282f, 0.170f, 0.24f), 0.10f);
        // The same ellipsoid cuts the opening and paints its rim. Size 1 is the edge of the cut,
        // so the paint up to 1.135 leaves a cream band around the face. Moving one without the
        // other would break the rim.
        var (opening, size) = (new Vector3(0, 0.560f, 0.27f), new Vector3(0.242f, 0.205f, 0.20f));
        figure.Start("hood", cloth, gloss: 0.7f, paint: point =>
            point.Z > 0.02f && ((point - opening) / size).Length() < 1.135f ? Cream : cloth, print: new(0, 0.842f, 0.062f));
        figure.Ball(Bone.Head, new(0, 0.640f, -0.015f), new(0.338f, 0.268f, 0.292f), 0.03f);
        figure.Ball(Bone.Head, new(0, 0.54f, 0), new(0.315f, 0.175f, 0.27f), 0.08f);
        figure.Ball(Bone.Head, opening, size, 0.035f, carve: true);
    }

    private static void AddEye(Figure figure, Vector3 cloth, int side)
    {
        // Shared by the paint and the ball, so the pupil stays in place when the eye moves.
        var middle = new Vector3(side * 0.142f, 1.015f, 0.055f);
        figure.Start("stalk", cloth, gloss: 0.6f);
        figure.Cone(Body.Ears(side), new(side * 0.115f, 0.86f, 0.03f), new(side * 0.138f, 0.975f, 0.05f), 0.042f, 0.030f, 0.03f);
        figure.Start("eye", Vector3.One, gloss: 1, paint: point =>
        {
            // Measures from the middle of the pupil, which lies 0.008 nearer to the other eye and
            // 0.004 above the eye's middle.
            var (x, y) = (point.X - middle.X + side * 0.008f, point.Y - middle.Y - 0.004f);
            // The small highlight is tested before the pupil, so it wins where they overlap. It
            // lies at the same side in both eyes, not mirrored, as if from one light.
            if (point.Z <= middle.Z || new Vector2(x + 0.014f, y - 0.018f).Length() < 0.013f)
                return Hex("#FFFDF6");
            // The factor 0.85 stretches the pupil upright: 0.036 to each side and about 0.042 up
            // and down.
            return new Vector2(x, y * 0.85f).Length() < 0.036f ? Hex("#2B2350") : Hex("#FFFDF6");
        });
        figure.Ball(Body.Ears(side), middle, new(0.066f, 0.068f, 0.062f), 0.01f);
    }
}
