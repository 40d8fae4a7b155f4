/*
 * Models a turtle whose shell, belly markings and sun visor are mostly drawn by paint callbacks on
 * a few large solids. Build starts from Body's figure, adds the body and head directly, and passes
 * the visor as a callback to AddHeadwear, which thereby controls when those parts are added. Cloth
 * colours the visor, the shell's rim and a round patch on the chest.
 */
using System.Numerics;
using Kiv.Forge.Characters.Solids;
using static Kiv.Forge.Characters.Solids.Colours;

namespace Kiv.Forge.Characters.Cast;

/// <summary>An old turtle with a sun visor and sleepy eyes.</summary>
public static class Marlo
{
    private static readonly Vector3 Skin = Hex("#8CCB6E");
    private static readonly Vector3 Belly = Hex("#F6E7A8");
    private static readonly Vector3 Shell = Hex("#B98A54");
    private static readonly Vector3 Groove = Hex("#8A5E3A");

    public static Figure Build(Vector3 cloth)
    {
        var body = new Body { Arm = Skin, Hand = Skin, Leg = Skin, Shoe = Skin, ShoulderSide = 0.130f, ArmRadius = 0.044f, HandRadius = 0.058f,
            LegRadius = 0.064f, LegSide = 0.086f, Foot = new(0.084f, 0.052f, 0.100f) };
        var figure = body.Build();
        AddBody(figure, cloth);
        AddHead(figure);
        figure.AddHeadwear(() => AddVisor(figure, cloth));
        figure.Face = new(new(0, 0.575f, 0), 0.300f, 0.30f);
        return figure;
    }

    private static void AddBody(Figure figure, Vector3 cloth)
    {
        figure.Start("body", Belly, gloss: 0.4f, paint: point =>
        {
            // Tested before the belly lines so that the patch covers them where they meet. Its
            // centre and radius are the same numbers as in print below, and have to stay so for
            // the print to fit the patch.
            if (point.Z > 0 && new Vector2(point.X - 0.070f, point.Y - 0.305f).Length() < 0.036f)
                return cloth;
            // The nested absolute values give two lines from one test, at y = 0.235 plus and minus
            // 0.038, that is 0.273 and 0.197. At y = 0.270 the result is 0.003, below 0.008, so
            // the point is on the upper line.
            return point.Z > 0 && MathF.Abs(MathF.Abs(point.Y - 0.235f) - 0.038f) < 0.008f ? Hex("#DDC27E") : Belly;
        }, print: new(0.070f, 0.305f, 0.036f));
        figure.Ball(Bone.Pelvis, new(0, 0.205f, 0), new(0.165f, 0.120f, 0.130f), 0.06f);
        figure.Ball(Bone.Chest, new(0, 0.290f, 0), new(0.140f, 0.110f, 0.115f), 0.08f);

        var middle = new Vector3(0, 0.255f, -0.120f);
        figure.Start("shell", Shell, gloss: 0.8f, paint: point =>
        {
            // Draws the shell's plates, which lie around one in the middle.
            var offset = new Vector2(point.X - middle.X, point.Y - middle.Y);
            var away = offset.Length();
            // Draws a ring groove at 0.085 from the middle and seams outside it. The seams' margin
            // shrinks with distance, from 0.159 at 0.085 to 0.0675 at 0.20, which keeps them from
            // widening towards the rim. Checking away > 0.085 first also means the division is not
            // reached at the middle, where away is 0.
            var grooved = MathF.Abs(away - 0.085f) < 0.008f || away > 0.085f && Stripe(offset.X, offset.Y, 3, 0.5f) > 0.5f - 0.0045f / away * 3;
            return grooved ? Groove : Mix(Hex("#D9A868"), Shell, Step(0.02f, 0.20f, away));
        });
        figure.Ball(Bone.Chest, middle, new(0.272f, 0.232f, 0.170f), 0.02f);
        // Removes the front of the shell's ball up to z = 0.40 - 0.50 = -0.10, leaving a dome on
        // the back. The rim at z = -0.105 covers the cut.
        figure.Box(Bone.Chest, new(0, 0.255f, 0.40f), new(0.6f, 0.6f, 0.50f), 0.01f, 0.02f, carve: true);
        figure.Start("rim", cloth, gloss: 0.9f);
        // Turned by 90 degrees to stand upright around the shell. The stretch gives a height of
        // 0.266 * 0.87 = 0.231, close to the shell's own 0.232.
        figure.Ring(Bone.Chest, new(0, 0.255f, -0.105f), 0.266f, 0.038f, 0.01f, new(90, 0, 0), new(1, 1, 0.87f));
        figure.Start("tail", Skin, gloss: 0.4f);
        figure.Curve(Bone.Tail, new(0, 0.12f, -0.16f), new(0, 0.09f, -0.24f), new(0, 0.11f, -0.30f), 0.036f, 0.032f, 0.014f);
    }

    private static void AddHead(Figure figure)
    {
        figure.Start("head", Skin, gloss: 0.5f, face: true, paint: point => Mix(Hex("#CDE89A"), Skin, Step(0.44f, 0.56f, point.Y)));
        figure.Ball(Bone.Head, new(0, 0.660f, 0), new(0.265f, 0.230f, 0.240f), 0.05f);
        figure.Ball(Bone.Head, new(0, 0.545f, 0.020f), new(0.300f, 0.160f, 0.245f), 0.12f);
    }

    private static void AddVisor(Figure figure, Vector3 cloth)
    {
        figure.Start("visor", cloth, gloss: 0.8f);
        figure.Ring(Bone.Head, new(0, 0.765f, 0), 0.232f, 0.038f, 0.02f, new(-7, 0, 0), new(1.07f, 1.2f, 1));
        figure.Start("peak", cloth, gloss: 0.4f);
        // The peak's ball and the ring after it share one centre and one tilt, so the ring forms a
        // thicker edge around the ball. Move or turn both together.
        figure.Ball(Bone.Head, new(0, 0.792f, 0.250f), new(0.240f, 0.032f, 0.165f), 0.02f, new(22, 0, 0));
        figure.Ring(Bone.Head, new(0, 0.792f, 0.250f), 0.142f, 0.034f, 0.02f, new(22, 0, 0), new(1.42f, 1, 1));
    }
}
