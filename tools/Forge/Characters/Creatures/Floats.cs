/*
 * Builds the inflatable hippo and two turtles, and holds the seat that other rides share. A public
 * method picks the colours, a Frame supplies the skeleton, and parts are then added to the
 * resulting Figure, with the seat and valve near the end and the face last. Both turtles go
 * through one private overload and differ only in colours and shell pattern. Patterns are painted
 * by functions that choose a colour from a point's position, so they depend on the coordinates of
 * the solids they cover.
 */
using System.Numerics;
using Kiv.Forge.Characters.Cast;
using Kiv.Forge.Characters.Solids;
using static Kiv.Forge.Characters.Solids.Colours;

namespace Kiv.Forge.Characters.Creatures;

/// <summary>Inflatable rides. Each has a valve at the back and a ring to sit in, which has the rider's colour.</summary>
public static class Floats
{
    private static readonly Vector3 Cream = Hex("#FFF9EC");

    /// <summary>The place for the origin of a rider.</summary>
    public static Vector3 Seat { get; } = new(0, 0.335f, -0.11f);

    /// <summary>
    /// Creature.All refers to this overload by name, which works because it alone takes just the
    /// cloth. The private overload holds the whole shape.
    /// </summary>
    public static Figure Turtle(Vector3 cloth) => Turtle(cloth, Hex("#6FCF7C"), Hex("#C98F55"), Hex("#8A5E3A"), striped: false);

    /// <summary>A turtle with racing stripes.</summary>
    public static Figure FastTurtle(Vector3 cloth) => Turtle(cloth, Hex("#5CC8E8"), Hex("#FF6B6B"), Hex("#FFF9EC"), striped: true);

    public static Figure Hippo(Vector3 cloth)
    {
        var (skin, pale, dark) = (Hex("#B49BFF"), Hex("#E4D6FF"), Hex("#8F72EA"));
        var figure = new Frame().Build();
        AddLegs(figure, skin, dark);
        // Draws a dark seam 0.014 wide along the middle, and otherwise blends from a pale belly
        // into the skin between heights 0.10 and 0.20.
        figure.Start("body", skin, gloss: 0.9f, paint: point =>
            MathF.Abs(point.X) < 0.007f && point.Y > 0.1f ? dark : Mix(pale, skin, Step(0.10f, 0.20f, point.Y)));
        figure.Ball(Bone.Pelvis, new(0, 0.27f, -0.06f), new(0.275f, 0.205f, 0.345f), 0.06f);
        figure.Ball(Bone.Pelvis, new(0, 0.30f, -0.22f), new(0.24f, 0.19f, 0.20f), 0.1f);
        figure.Start("head", skin, gloss: 0.9f, face: true);
        figure.Ball(Bone.Head, new(0, 0.425f, 0.30f), new(0.205f, 0.170f, 0.170f), 0.05f);
        foreach (var side in Body.Sides)
            figure.Ball(Bone.Head, new(side * 0.150f, 0.590f, 0.25f), new(0.050f, 0.060f, 0.034f), 0.03f, new(0, 0, -side * 22));
        // The inner ears share the outer ears' tilt but sit further forward, so they reach Z =
        // 0.292 against 0.284 and show through the front. Keep both sets in step.
        figure.Start("inner ears", Hex("#FFB3D4"));
        foreach (var side in Body.Sides)
            figure.Ball(Bone.Head, new(side * 0.152f, 0.590f, 0.272f), new(0.028f, 0.036f, 0.020f), 0.01f, new(0, 0, -side * 22));
        AddMuzzle(figure, pale);
        AddSeat(figure, cloth, 0.465f);
        AddValve(figure, new(0, 0.33f, -0.40f));
        figure.Face = new(new(0, 0.462f, 0.27f), 0.205f, 0.20f);
        return figure;
    }

    private static Figure Turtle(Vector3 cloth, Vector3 skin, Vector3 shell, Vector3 groove, bool striped)
    {
        // The feet are moved from the frame's defaults towards the flippers, which are bound to
        // the arm and leg bones and so turn about these points.
        var figure = new Frame { Neck = new(0, 0.26f, 0.22f), FrontFoot = new(0.22f, 0.16f, 0.16f), HindFoot = new(0.20f, 0.16f, -0.26f) }.Build();
        foreach (var side in Body.Sides)
        {
            figure.Start("front flipper", skin, gloss: 0.9f);
            // Multiplying the angles by side as well as the place makes the second flipper a true
            // mirror image of the first.
            figure.Ball(Body.Arms(side), new(side * 0.315f, 0.085f, 0.215f), new(0.145f, 0.052f, 0.090f), 0.03f, new(0, side * 32, side * -14));
            figure.Start("hind flipper", skin, gloss: 0.9f);
            figure.Ball(Body.Legs(side), new(side * 0.265f, 0.070f, -0.300f), new(0.105f, 0.046f, 0.080f), 0.03f, new(0, side * -30, side * -12));
        }
        figure.Start("belly", Hex("#FFE9B0"), gloss: 0.8f);
        figure.Ball(Bone.Pelvis, new(0, 0.170f, -0.06f), new(0.285f, 0.115f, 0.335f), 0.04f);
        figure.Start("shell", shell, gloss: 1, paint: point =>
        {
            // The racing stripes cover X from 0.040 to 0.100 on both sides: X = 0.05 is 0.02 from
            // the middle of a stripe, so it gets the groove colour.
            if (striped)
                return MathF.Abs(MathF.Abs(point.X) - 0.070f) < 0.030f ? groove : shell;
            // Measures from the shell's centre at Z = -0.06. The factor 0.85 makes up for the
            // shell being longer than it is wide, so the plain area in the middle has the shell's
            // proportions.
            var away = new Vector2(point.X, (point.Z + 0.06f) * 0.85f);
            return away.Length() > 0.165f && Stripe(away.X, away.Y, 4, 0.5f) > 0.44f ? groove : shell;
        });
        figure.Ball(Bone.Pelvis, new(0, 0.245f, -0.06f), new(0.295f, 0.185f, 0.345f), 0.02f);
        // Removes the shell below Y = 0.215. The rim at 0.222 hides the cut edge, so move them
        // together.
        figure.Box(Bone.Pelvis, new(0, 0, -0.06f), new(0.6f, 0.215f, 0.6f), 0.01f, 0.03f, carve: true);
        figure.Start("rim", Mix(shell, Cream, 0.45f), gloss: 1);
        figure.Ring(Bone.Pelvis, new(0, 0.222f, -0.06f), 0.290f, 0.036f, 0.01f, default, new(0.99f, 1, 1.17f));
        figure.Start("head", skin, gloss: 0.9f, face: true, paint: point => Mix(Mix(skin, Cream, 0.5f), skin, Step(0.30f, 0.38f, point.Y)));
        figure.Ball(Bone.Head, new(0, 0.400f, 0.390f), new(0.178f, 0.160f, 0.160f), 0.05f);
        figure.Ball(Bone.Head, new(0, 0.345f, 0.425f), new(0.185f, 0.110f, 0.150f), 0.08f);
        // This lower ball reaches back towards the body and serves as the neck.
        figure.Ball(Bone.Head, new(0, 0.270f, 0.300f), new(0.095f, 0.090f, 0.100f), 0.08f);
        AddSeat(figure, cloth, 0.440f);
        AddValve(figure, new(0, 0.27f, -0.40f));
        figure.Face = new(new(0, 0.395f, 0.37f), 0.190f, 0.185f);
        return figure;
    }

    private static void AddLegs(Figure figure, Vector3 skin, Vector3 dark)
    {
        // The leg positions match the default feet of Frame, so a frame with other feet would need
        // other numbers here.
        foreach (var side in Body.Sides)
            foreach (var (bone, z) in new[] { (Body.Arms(side), 0.17f), (Body.Legs(side), -0.27f) })
            {
                figure.Start("leg", skin, gloss: 0.6f, paint: point => point.Y < 0.052f ? dark : skin);
                // The sign of z moves the bottom of a leg 0.01 outwards, to 0.18 in front and
                // -0.28 behind, for a slightly wider stance.
                figure.Cone(bone, new(side * 0.165f, 0.16f, z), new(side * 0.175f, 0.085f, z + MathF.Sign(z) * 0.01f), 0.095f, 0.088f, 0.04f);
            }
    }

    private static void AddMuzzle(Figure figure, Vector3 pale)
    {
        var ink = Hex("#6A4CC2");
        figure.Start("muzzle", pale, gloss: 1, paint: point =>
        {
            // Keeps the ink on the front of the muzzle. Without this test the marks would also
            // appear further back at the same X and Y.
            if (point.Z <= 0.40f)
                return pale;
            // The absolute value draws both nostrils with one test, and dividing by 1.25 makes
            // them taller than they are wide.
            if (new Vector2(MathF.Abs(point.X) - 0.088f, (point.Y - 0.385f) / 1.25f).Length() < 0.024f)
                return ink;
            // The smile follows Y = 0.236 + 1.1 * X * X, so at X = 0.10 it is at 0.247. Beyond
            // 0.135 the sideways distance counts too, which ends the line in a round tip.
            var smile = new Vector2(MathF.Max(MathF.Abs(point.X) - 0.135f, 0), point.Y - 0.236f - 1.1f * point.X * point.X);
            return smile.Length() < 0.0085f ? ink : pale;
        });
        figure.Ball(Bone.Head, new(0, 0.295f, 0.425f), new(0.235f, 0.140f, 0.165f), 0.05f);
        figure.Ball(Bone.Head, new(0, 0.37f, 0.42f), new(0.18f, 0.08f, 0.13f), 0.06f);
        figure.Start("teeth", Cream, gloss: 1);
        foreach (var side in Body.Sides)
            figure.Box(Bone.Head, new(side * 0.040f, 0.222f, 0.575f), new(0.024f, 0.030f, 0.014f), 0.013f, 0.01f, new(14, 0, 0));
    }

    /// <summary>
    /// Also used by the rides in Flyers. The height moves only the ring: the rider's place is the
    /// fixed Seat, so a large change here would part the two.
    /// </summary>
    internal static void AddSeat(Figure figure, Vector3 cloth, float height)
    {
        // Adding 0.10 measures the stripes from the ring's own centre at Z = -0.10.
        figure.Start("seat", cloth, gloss: 1, paint: point => Stripe(point.X, point.Z + 0.10f, 3, 0.25f) > 0.42f ? Cream : cloth);
        figure.Ring(Bone.Pelvis, new(0, height, -0.10f), 0.185f, 0.060f, 0.01f, new(3, 0, 0), new(1, 1, 1.08f));
    }

    private static void AddValve(Figure figure, Vector3 root)
    {
        figure.Start("valve", Hex("#FFD23F"), gloss: 1);
        // Both solids are placed from root and bound to the tail bone, so the valve can move apart
        // from the body.
        figure.Cone(Bone.Tail, root, root + new Vector3(0, 0.03f, -0.075f), 0.030f, 0.028f, 0.01f);
        figure.Ball(Bone.Tail, root + new Vector3(0, 0.035f, -0.085f), new(0.045f, 0.045f, 0.020f), 0.01f, new(-20, 0, 0));
    }
}
