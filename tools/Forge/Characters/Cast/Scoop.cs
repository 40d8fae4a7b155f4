/*
 * Constructs a pelican in a sailor suit, with a long bill that slopes down from the face. Build
 * begins with Body's figure and runs it through the body, head, bill and cap steps, which add
 * parts to that same object, and then sets the Face. The bill and cap consist of several solids
 * whose positions and tilts are matched by hand, so moving one piece means moving its neighbours.
 * Cloth colours the collar, cap and pompom, while the feathers and bill keep fixed colours.
 */
using System.Numerics;
using Kiv.Forge.Characters.Solids;
using static Kiv.Forge.Characters.Solids.Colours;

namespace Kiv.Forge.Characters.Cast;

/// <summary>A pelican in a sailor suit, whose bill is longer than her head.</summary>
public static class Scoop
{
    private static readonly Vector3 Feather = Hex("#FFF9EC");
    private static readonly Vector3 Bill = Hex("#FF9F45");
    private static readonly Vector3 Pouch = Hex("#FFC27A");

    public static Figure Build(Vector3 cloth)
    {
        var body = new Body { Arm = Feather, Hand = Hex("#FFD9C9"), Leg = Bill, Shoe = Bill, HandRadius = 0.056f, ArmRadius = 0.040f, LegRadius = 0.040f,
            Foot = new(0.082f, 0.036f, 0.104f) };
        var figure = body.Build();
        AddBody(figure, cloth);
        AddHead(figure);
        AddBill(figure);
        AddCap(figure, cloth);
        figure.Face = new(new(0, 0.585f, 0), 0.300f, 0.27f);
        return figure;
    }

    private static void AddBody(Figure figure, Vector3 cloth)
    {
        figure.Start("body", Feather);
        figure.Ball(Bone.Chest, new(0, 0.285f, 0), new(0.112f, 0.105f, 0.100f), 0.05f);
        figure.Ball(Bone.Pelvis, new(0, 0.185f, 0), new(0.145f, 0.095f, 0.130f), 0.06f);
        // Draws a feather-coloured stripe 0.014 high around y = 0.268. The collar's ball ends at
        // 0.245, so a strip of cloth stays visible below the stripe.
        figure.Start("collar", cloth, gloss: 0.6f, paint: point => MathF.Abs(point.Y - 0.268f) < 0.007f ? Feather : cloth);
        figure.Ball(Bone.Chest, new(0, 0.330f, 0.005f), new(0.152f, 0.085f, 0.132f), 0.02f);
        // The square flap of the collar at the back. As it belongs to the same part, the stripe
        // runs across it at the same height.
        figure.Box(Bone.Chest, new(0, 0.295f, -0.135f), new(0.105f, 0.070f, 0.014f), 0.014f, 0.03f, new(8, 0, 0));
        figure.Start("knot", Hex("#FFD23F"), gloss: 0.8f);
        figure.Ball(Bone.Chest, new(0, 0.262f, 0.128f), new(0.030f, 0.026f, 0.022f), 0.01f);
        // The two ends of the scarf hang below the knot, and multiplying the angle by side turns
        // them in opposite directions so that they spread apart.
        foreach (var side in Body.Sides)
            figure.Ball(Bone.Chest, new(side * 0.026f, 0.232f, 0.128f), new(0.020f, 0.036f, 0.016f), 0.01f, new(0, 0, side * 28));
        figure.Start("tail", Feather);
        figure.Curve(Bone.Tail, new(0, 0.19f, -0.10f), new(0, 0.20f, -0.20f), new(0, 0.27f, -0.25f), 0.055f, 0.060f, 0.025f);
    }

    private static void AddHead(Figure figure)
    {
        figure.Start("head", Feather, face: true);
        figure.Ball(Bone.Head, new(0, 0.640f, 0), new(0.258f, 0.235f, 0.240f), 0.05f);
        figure.Ball(Bone.Head, new(0, 0.560f, 0), new(0.262f, 0.165f, 0.230f), 0.10f);
        figure.Start("crest", Hex("#FFE08A"), gloss: 0.6f);
        foreach (var side in Body.Sides)
            for (var i = 0; i < 2; i++)
                figure.Curve(Body.Ears(side), new(side * 0.19f, 0.78f - i * 0.06f, -0.08f), new(side * 0.30f, 0.84f - i * 0.08f, -0.12f),
                    new(side * 0.375f, 0.80f - i * 0.10f, -0.15f), 0.034f, 0.042f, 0.016f);
    }

    private static void AddBill(Figure figure)
    {
        // Shades the pouch from pink at y 0.33 and below to its normal colour at 0.47, so that the
        // hanging underside looks flushed.
        figure.Start("pouch", Pouch, gloss: 0.7f, paint: point => Mix(Hex("#FF8FA0"), Pouch, Step(0.33f, 0.47f, point.Y)));
        figure.Ball(Bone.Head, new(0, 0.455f, 0.300f), new(0.138f, 0.112f, 0.170f), 0.03f, new(26, 0, 0));
        // Lower and further forward than the ball before it, with a similar tilt, so that both
        // blend into one sack under the bill.
        figure.Ball(Bone.Head, new(0, 0.390f, 0.400f), new(0.120f, 0.075f, 0.110f), 0.06f, new(30, 0, 0));
        figure.Start("bill", Bill, gloss: 0.9f);
        // The root of the bill: it starts inside the head at z = 0.190 and already slopes down to
        // meet the flat ball that follows.
        figure.Cone(Bone.Head, new(0, 0.570f, 0.190f), new(0, 0.520f, 0.340f), 0.066f, 0.070f, 0.03f);
        // A flat, long ball tilted 32 degrees downwards. Its front end comes to about y 0.391 and
        // z 0.567, which is where the tip is placed, so a change of tilt or length here requires a
        // new position there.
        figure.Ball(Bone.Head, new(0, 0.470f, 0.440f), new(0.152f, 0.038f, 0.150f), 0.07f, new(32, 0, 0));
        figure.Start("tip", Hex("#E8664F"), gloss: 0.9f);
        figure.Ball(Bone.Head, new(0, 0.385f, 0.560f), new(0.052f, 0.046f, 0.028f), 0.03f, new(30, 0, 0));
    }

    private static void AddCap(Figure figure, Vector3 cloth)
    {
        figure.Start("cap", cloth, gloss: 0.7f, print: new(0.03f, 0.950f, 0.034f));
        // The cap sits slightly to one side and leans by -9 degrees. The brim repeats both
        // rotations and nearly the same x, or it would stand away from the cap.
        figure.Ball(Bone.Hair, new(0.03f, 0.905f, -0.01f), new(0.150f, 0.085f, 0.145f), 0.03f, new(-6, 0, -9));
        figure.Start("brim", Feather, gloss: 0.6f);
        figure.Ring(Bone.Hair, new(0.026f, 0.868f, -0.01f), 0.128f, 0.030f, 0.01f, new(-6, 0, -9), new(1, 1.25f, 1));
        figure.Start("pompom", cloth, gloss: 0.8f);
        // A single number sets the three radii alike, which makes this a true sphere. Its centre
        // lies just above the cap's top at about y 0.99, shifted sideways with the lean.
        figure.Ball(Bone.Hair, new(0.045f, 0.998f, -0.02f), new(0.032f), 0.01f);
    }
}
