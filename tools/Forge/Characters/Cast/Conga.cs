/*
 * Builds the walrus on top of the shared arms and legs. Body.Build comes first, because it creates
 * the figure and the skeleton whose bones the later solids hang on. Each Add method then opens
 * parts with Start and fills them with shapes. The cloth colour reaches only the strap, the drum,
 * the headband and one feather; the rest has fixed colours.
 */
using System.Numerics;
using Kiv.Forge.Characters.Solids;
using static Kiv.Forge.Characters.Solids.Colours;

namespace Kiv.Forge.Characters.Cast;

/// <summary>A walrus with a drum, the widest character.</summary>
public static class Conga
{
    private static readonly Vector3 Skin = Hex("#A783C4");
    private static readonly Vector3 Snout = Hex("#E9D8F2");
    private static readonly Vector3 Tusk = Hex("#FFF9EC");

    public static Figure Build(Vector3 cloth)
    {
        // Shoulders and legs stand further out than the defaults, 0.175 instead of 0.105 and 0.096
        // instead of 0.072, since the wide trunk would swallow them. Arm and Hand are equal, so
        // Body makes them one part.
        var body = new Body
        {
            Arm = Skin, Hand = Skin, Leg = Skin, Shoe = Hex("#8F6CB0"), ShoulderSide = 0.175f, Shoulders = 0.315f, LegSide = 0.096f, Neck = 0.37f,
            ArmRadius = 0.050f, HandRadius = 0.062f, LegRadius = 0.068f, Foot = new(0.094f, 0.048f, 0.116f),
        };
        var figure = body.Build();
        AddBody(figure);
        AddDrum(figure, cloth);
        AddHead(figure);
        AddBand(figure, cloth);
        figure.Face = new(new(0, 0.590f, 0), 0.310f, 0.31f);
        return figure;
    }

    private static void AddBody(Figure figure)
    {
        // The pale belly is paint, not a solid: an ellipse on the front around y = 0.20. The
        // factor 1.1 makes it flatter, 0.150 to each side but only about 0.136 up and down.
        figure.Start("body", Skin, gloss: 0.5f, paint: point => point.Z > 0 && new Vector2(point.X, (point.Y - 0.20f) * 1.1f).Length() < 0.150f ? Snout : Skin);
        figure.Ball(Bone.Pelvis, new(0, 0.205f, 0), new(0.222f, 0.138f, 0.185f), 0.06f);
        figure.Ball(Bone.Chest, new(0, 0.305f, 0), new(0.185f, 0.120f, 0.150f), 0.08f);
        figure.Start("tail", Hex("#8F6CB0"), gloss: 0.5f);
        // The two halves of the tail mirror each other, and both hang on the tail bone so that
        // they swing together.
        foreach (var side in Body.Sides)
            figure.Ball(Bone.Tail, new(side * 0.06f, 0.075f, -0.235f), new(0.085f, 0.028f, 0.060f), 0.03f, new(-14, side * 28, 0));
    }

    private static void AddDrum(Figure figure, Vector3 cloth)
    {
        figure.Start("strap", cloth, gloss: 0.6f);
        // The turn of 40 around z makes the strap run aslant over the chest.
        figure.Ring(Bone.Chest, new(0, 0.285f, 0), 0.176f, 0.024f, 0.01f, new(6, 0, 40), new(1.18f, 1, 0.98f));
        // The offsets move the pattern to the drum's own axis at x = -0.02 and z = 0.225. If the
        // drum moves, they must move too.
        figure.Start("drum", cloth, gloss: 0.9f, paint: point => Stripe(point.X + 0.02f, point.Z - 0.225f, 4, 0.5f) > 0.33f ? Hex("#FFD23F") : cloth);
        figure.Cone(Bone.Pelvis, new(-0.02f, 0.235f, 0.225f), new(-0.02f, 0.165f, 0.215f), 0.088f, 0.066f, 0.01f);
        // Cuts the rounded top off the cone. The box reaches down to 0.40 - 0.125 = 0.275, and the
        // drum skin at 0.276 covers the cut. Both have the same tilt of 8, so they stay parallel.
        figure.Box(Bone.Pelvis, new(-0.02f, 0.40f, 0.225f), new(0.2f, 0.125f, 0.2f), 0.01f, 0.01f, new(8, 0, 0), carve: true);
        figure.Start("drum skin", Tusk, gloss: 0.4f);
        figure.Ball(Bone.Pelvis, new(-0.02f, 0.276f, 0.228f), new(0.092f, 0.018f, 0.092f), 0.01f, new(8, 0, 0));
    }

    private static void AddHead(Figure figure)
    {
        figure.Start("head", Skin, gloss: 0.5f, face: true);
        figure.Ball(Bone.Head, new(0, 0.645f, 0), new(0.290f, 0.220f, 0.250f), 0.05f);
        // The lower ball is wider than the skull, 0.345 against 0.290, and gives the head its
        // heavy cheeks.
        figure.Ball(Bone.Head, new(0, 0.555f, 0.010f), new(0.345f, 0.172f, 0.250f), 0.10f);
        foreach (var side in Body.Sides)
        {
            figure.Start("tusk", Tusk, gloss: 1);
            figure.Cone(Bone.Head, new(side * 0.072f, 0.480f, 0.290f), new(side * 0.080f, 0.385f, 0.315f), 0.032f, 0.020f, 0.01f);
        }
        // MathF.Abs folds the left half onto the right, so three places are enough for six dots: x
        // = -0.075 and x = 0.075 hit the same one. The limit on z keeps the dots on the front.
        figure.Start("snout", Snout, gloss: 0.6f, paint: point =>
        {
            // Three whisker dots on each side.
            foreach (var (x, y) in new[] { (0.075f, 0.535f), (0.125f, 0.545f), (0.105f, 0.505f) })
                if (point.Z > 0.2f && new Vector2(MathF.Abs(point.X) - x, point.Y - y).Length() < 0.010f)
                    return Hex("#8F6CB0");
            return Snout;
        });
        foreach (var side in Body.Sides)
            figure.Ball(Bone.Head, new(side * 0.088f, 0.520f, 0.235f), new(0.122f, 0.078f, 0.090f), 0.03f, new(0, side * 12, side * -8));
        figure.Start("nose", Hex("#4A2A3A"), gloss: 1);
        figure.Ball(Bone.Head, new(0, 0.582f, 0.300f), new(0.052f, 0.034f, 0.030f), 0.01f);
    }

    private static void AddBand(Figure figure, Vector3 cloth)
    {
        figure.Start("headband", cloth, gloss: 0.7f, print: new(0, 0.775f, 0.030f));
        figure.Ring(Bone.Head, new(0, 0.752f, -0.005f), 0.236f, 0.034f, 0.01f, new(-6, 0, 0), new(1.08f, 1.15f, 0.92f));
        // The index fans the feathers out. Their tips lie at x = 0.10, 0.21 and 0.32, and at
        // heights of 1.06, 1.005 and 0.95. They hang on the hair bone, so they can move apart from
        // the head.
        foreach (var (i, colour) in new[] { Hex("#FFD23F"), cloth, Hex("#FF9CC4") }.Index())
        {
            figure.Start("feather", colour, gloss: 0.6f);
            figure.Curve(Bone.Hair, new(0.14f + i * 0.01f, 0.80f, -0.12f - i * 0.02f), new(0.14f + i * 0.07f, 0.92f, -0.16f),
                new(0.10f + i * 0.11f, 1.06f - i * 0.055f, -0.17f - i * 0.02f), 0.020f, 0.044f, 0.016f);
        }
    }
}
