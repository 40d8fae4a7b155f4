/*
 * Puts together an axolotl in a romper with a finned tail, a bathing cap and three gills on either
 * side of the head. Build gets the base figure from Body, and the steps then add to it in turn,
 * except that the cap goes through AddHeadwear as a callback, so that method controls when it is
 * added. The gills are added outside that callback and so don't depend on it. They are computed
 * from a short list of angles, and each one is painted along its own direction.
 */
using System.Numerics;
using Kiv.Forge.Characters.Solids;
using static Kiv.Forge.Characters.Solids.Colours;

namespace Kiv.Forge.Characters.Cast;

/// <summary>An axolotl with a bathing cap.</summary>
public static class Olo
{
    private static readonly Vector3 Skin = Hex("#FFD6DE");
    private static readonly Vector3 Coral = Hex("#FF6B7E");
    private static readonly Vector3 Cream = Hex("#FFF9EC");

    public static Figure Build(Vector3 cloth)
    {
        var body = new Body { Arm = Skin, Hand = Skin, Leg = Skin, Shoe = Skin, ShoulderSide = 0.100f, Foot = new(0.074f, 0.050f, 0.098f) };
        var figure = body.Build();
        AddClothes(figure, cloth);
        AddTail(figure);
        AddHead(figure);
        figure.AddHeadwear(() => AddCap(figure, cloth));
        AddGills(figure);
        figure.Face = new(new(0, 0.575f, 0), 0.300f, 0.30f);
        return figure;
    }

    private static void AddClothes(Figure figure, Vector3 cloth)
    {
        figure.Start("romper", cloth);
        figure.Ball(Bone.Chest, new(0, 0.285f, 0), new(0.106f, 0.105f, 0.098f), 0.05f);
        figure.Ball(Bone.Pelvis, new(0, 0.185f, 0), new(0.140f, 0.090f, 0.125f), 0.06f);
        foreach (var side in Body.Sides)
        {
            figure.Cone(Body.Legs(side), new(side * 0.070f, 0.165f, 0), new(side * 0.077f, 0.125f, 0), 0.070f, 0.074f, 0.035f);
        }
        // The sleeves aren't part of the romper, so that raised arms don't pull it over the collar.
        foreach (var side in Body.Sides)
        {
            // Opened inside the loop so that the left and right sleeves are separate parts, each
            // following its own arm bone.
            figure.Start("sleeve", cloth);
            figure.Ball(Body.Arms(side), new(side * 0.108f, 0.298f, 0), new(0.056f, 0.046f, 0.050f));
        }
        figure.Start("collar", Cream);
        figure.Ball(Bone.Chest, new(0, 0.355f, 0.01f), new(0.128f, 0.030f, 0.122f), 0.02f, new(10, 0, 0));
        figure.Start("knot", Coral, gloss: 0.6f);
        figure.Ball(Bone.Chest, new(0, 0.302f, 0.122f), new(0.026f, 0.026f, 0.024f), 0.01f);
        foreach (var side in Body.Sides)
            figure.Ball(Bone.Chest, new(side * 0.046f, 0.300f, 0.112f), new(0.042f, 0.032f, 0.020f), 0.01f, new(0, side * 20, side * -20));
    }

    private static void AddTail(Figure figure)
    {
        // The value grows towards the back and away from the tail's middle line, so the coral
        // colour starts at the edges and takes over at the end. At the root, z = -0.08 gives 0.08
        // and plain skin; at the end, y 0.20 and z -0.36 give 0.375, which is nearly full coral.
        figure.Start("tail", Skin, gloss: 0.4f, paint: point => Mix(Skin, Coral, Step(0.27f, 0.40f, MathF.Abs(point.Y - 0.17f) / 2 - point.Z)));
        figure.Curve(Bone.Tail, new(0, 0.17f, -0.08f), new(0, 0.08f, -0.24f), new(0, 0.20f, -0.36f), 0.060f, 0.066f, 0.022f);
        // A ball only 0.022 thick but 0.095 long makes the flat fin. It is tilted to follow the
        // upward bend of the tail's end.
        figure.Ball(Bone.Tail, new(0, 0.20f, -0.29f), new(0.022f, 0.075f, 0.095f), 0.03f, new(-35, 0, 0));
    }

    private static void AddHead(Figure figure)
    {
        figure.Start("head", Skin, gloss: 0.4f, face: true);
        figure.Ball(Bone.Head, new(0, 0.630f, 0), new(0.290f, 0.220f, 0.245f), 0.05f);
        figure.Ball(Bone.Head, new(0, 0.555f, 0.015f), new(0.325f, 0.168f, 0.245f), 0.10f);
    }

    private static void AddCap(Figure figure, Vector3 cloth)
    {
        figure.Start("bathing cap", cloth, gloss: 0.9f, print: new(0, 0.808f, 0.058f));
        figure.Ball(Bone.Head, new(0, 0.640f, -0.004f), new(0.318f, 0.240f, 0.274f), 0.02f);
        // Cuts the cap open below y = 0.43 + 0.30 = 0.73. The band at 0.742 hides the edge and
        // needs the same tilt of -5 degrees to stay on it.
        figure.Box(Bone.Head, new(0, 0.43f, 0), new(0.6f, 0.30f, 0.6f), 0.01f, 0.02f, new(-5, 0, 0), carve: true);
        figure.Start("band", Cream);
        figure.Ring(Bone.Head, new(0, 0.742f, -0.004f), 0.262f, 0.021f, 0.01f, new(-5, 0, 0), new(1.10f, 1, 0.945f));
        figure.Start("bobble", Cream);
        // Sits on the hair bone, unlike the cap and band on the head bone, so it can move by
        // itself.
        figure.Ball(Bone.Hair, new(0, 0.885f, -0.01f), new(0.050f, 0.046f, 0.050f), 0.01f);
    }

    private static void AddGills(Figure figure)
    {
        // Index pairs an angle with its position, so i = 0 is the top gill at 58 degrees, 1 the
        // middle at 16 and 2 the lowest at -24.
        foreach (var side in Body.Sides)
            foreach (var (i, angle) in new float[] { 58, 16, -24 }.Index())
            {
                var (sin, cos) = MathF.SinCos(float.DegreesToRadians(angle));
                // The middle gill starts further out, where the head is wider, and is longer. With
                // i * 0.075 taken off the height, the roots lie at y 0.725, 0.650 and 0.575.
                var (inner, length) = i == 1 ? (0.275f, 0.205f) : (0.245f, 0.185f);
                var root = new Vector3(side * inner, 0.725f - i * 0.075f, -0.06f);
                var direction = new Vector3(side * cos, sin, -0.10f);
                // Projects the point onto the gill's direction, which gives 0 at the root and
                // about 1 at the end, and blends from light to dark by that share. The direction's
                // length is about 1.005, near enough to 1 to go without normalizing. Root,
                // direction and length are declared inside the loop, so a gill's callback keeps
                // its own values.
                figure.Start("gill", Coral, gloss: 0.7f, paint: point =>
                    Mix(Hex("#FF9BB0"), Hex("#E8456B"), Step(0.15f, 1, Vector3.Dot(point - root, direction) / length)));
                // Lowering the middle point by 0.02 and raising the end by 0.03 bends the gill
                // upwards. The middle one ends near x 0.472 and y 0.737.
                figure.Curve(Body.Ears(side), root, root + direction * (length * 0.6f) - new Vector3(0, 0.02f, 0),
                    root + direction * length + new Vector3(0, 0.03f, 0), 0.030f, 0.062f, 0.030f);
            }
    }
}
