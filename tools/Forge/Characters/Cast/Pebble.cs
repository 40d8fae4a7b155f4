/*
 * Shapes an otter with a stout body, a quilted vest, a two-coloured face and a striped swimming
 * ring on the head. Build sets wider shoulders and thicker limbs on Body, takes the figure it
 * makes, and lets the body, head and ring steps add their parts before the Face is set. The fur
 * markings are not solids but paint callbacks that test the point's position, so changing a ball's
 * size or place can mean adjusting the numbers in its callback.
 */
using System.Numerics;
using Kiv.Forge.Characters.Solids;
using static Kiv.Forge.Characters.Solids.Colours;

namespace Kiv.Forge.Characters.Cast;

/// <summary>An otter with a swimming ring on the head, since the ring is too small for the belly.</summary>
public static class Pebble
{
    private static readonly Vector3 Fur = Hex("#D08A4E");
    private static readonly Vector3 Paw = Hex("#A8643A");
    private static readonly Vector3 Cream = Hex("#FFE6BF");

    public static Figure Build(Vector3 cloth)
    {
        var body = new Body
        {
            Arm = Fur, Leg = Fur, Hand = Paw, Shoe = Paw, Shoulders = 0.320f, ShoulderSide = 0.150f, LegSide = 0.088f, Neck = 0.37f,
            ArmRadius = 0.046f, HandRadius = 0.056f, LegRadius = 0.066f, Foot = new(0.084f, 0.050f, 0.108f),
        };
        var figure = body.Build();
        AddBody(figure, cloth);
        AddHead(figure);
        AddRing(figure, cloth);
        figure.Face = new(new(0, 0.585f, 0), 0.300f, 0.29f);
        return figure;
    }

    private static void AddBody(Figure figure, Vector3 cloth)
    {
        figure.Start("body", Fur, gloss: 0.3f, paint: point =>
        {
            // Positive inside an oval around y = 0.19 and falling off outwards. With the limit of
            // 0.006 the cream patch is 0.119 wide to either side, and 0.119 / 1.15 = 0.103 high up
            // and down, as the factor squeezes it vertically.
            var belly = 0.125f - new Vector2(point.X, (point.Y - 0.19f) * 1.15f).Length();
            return point.Z > 0 && belly > 0.006f ? Cream : Fur;
        });
        figure.Ball(Bone.Pelvis, new(0, 0.205f, 0), new(0.185f, 0.135f, 0.160f), 0.06f);
        figure.Ball(Bone.Chest, new(0, 0.30f, 0), new(0.150f, 0.12f, 0.13f), 0.08f);

        figure.Start("vest", cloth, gloss: 0.7f, print: new(0.092f, 0.305f, 0.052f));
        // Two thick rings make the padded rolls of the vest, at y 0.345 and 0.263. The lower one
        // is 0.014 wider to follow the belly, and the flattened ball after the loop fills the
        // space between them.
        for (var i = 0; i < 2; i++)
            figure.Ring(Bone.Chest, new(0, 0.345f - i * 0.082f, 0), 0.118f + i * 0.014f, 0.052f, 0.012f, stretch: new(1.12f, 1, 1));
        figure.Ball(Bone.Chest, new(0, 0.303f, 0), new(0.194f, 0.092f, 0.174f), 0.012f);
        figure.Start("clasp", Hex("#FFD23F"), gloss: 0.8f);
        figure.Box(Bone.Chest, new(0, 0.302f, 0.185f), new(0.024f, 0.068f, 0.022f), 0.014f, 0.01f, new(-6, 0, 0));
        figure.Start("tail", Paw, gloss: 0.3f);
        figure.Curve(Bone.Tail, new(0, 0.13f, -0.10f), new(0, 0.03f, -0.28f), new(0, 0.12f, -0.42f), 0.070f, 0.085f, 0.040f);
    }

    private static void AddHead(Figure figure)
    {
        figure.Start("head", Fur, gloss: 0.3f, face: true, paint: point =>
        {
            // Ends the face colours behind the ears. The border below is only meant for points in
            // front of this plane.
            if (point.Z <= -0.06f)
                return Fur;
            // Height of the edge between cream and fur. It peaks at 0.630 in the middle, where the
            // cosine is 1, and sinks to about 0.496 at x = 0.28, where the second term has taken
            // off its full 0.04.
            var border = 0.575f + 0.055f * MathF.Cos(point.X * 14) - 0.04f * Step(0.1f, 0.28f, MathF.Abs(point.X));
            // Lowers the edge on the sides of the head, by nothing at z = 0.02 and by up to 0.08
            // near z = -0.06, so the cream tapers off before the early return above takes over.
            var behind = point.Z < 0.02f ? 0.08f * (1 - Step(-0.06f, 0.02f, point.Z)) : 0;
            // Blends over 0.012 around the edge, which gives a soft line instead of a hard one.
            return Mix(Cream, Fur, Step(-0.006f, 0.006f, point.Y - border + behind));
        });
        figure.Ball(Bone.Head, new(0, 0.645f, 0), new(0.272f, 0.225f, 0.240f), 0.05f);
        figure.Ball(Bone.Head, new(0, 0.565f, 0.01f), new(0.305f, 0.170f, 0.235f), 0.10f);
        foreach (var side in Body.Sides)
            figure.Ball(Bone.Head, new(side * 0.262f, 0.760f, -0.03f), new(0.060f, 0.060f, 0.042f), 0.02f);
        figure.Start("inner ears", Cream, gloss: 0.3f);
        // Placed further forward than the ears, with the front at z 0.026 against their 0.012, so
        // the cream shows.
        foreach (var side in Body.Sides)
            figure.Ball(Bone.Head, new(side * 0.268f, 0.760f, 0.006f), new(0.034f, 0.034f, 0.020f), 0.01f);

        figure.Start("muzzle", Cream, gloss: 0.35f, face: true);
        // The two cheeks are centred 0.062 from the middle but 0.095 wide, so they overlap there
        // and leave a soft crease. The ball after the loop adds the chin.
        foreach (var side in Body.Sides)
            figure.Ball(Bone.Head, new(side * 0.062f, 0.520f, 0.205f), new(0.095f, 0.075f, 0.075f), 0.04f);
        figure.Ball(Bone.Head, new(0, 0.475f, 0.185f), new(0.09f, 0.06f, 0.07f), 0.05f);
        figure.Start("nose", Hex("#4A2A3A"), gloss: 1);
        figure.Ball(Bone.Head, new(0, 0.575f, 0.278f), new(0.048f, 0.034f, 0.030f), 0.01f);
    }

    private static void AddRing(Figure figure, Vector3 cloth)
    {
        // Looks at x and z alone, so the stripes divide the ring by direction as seen from above
        // and run across its full thickness.
        figure.Start("ring", cloth, gloss: 1, paint: point => Stripe(point.X, point.Z + 0.01f, 3, 0.5f) > 0.36f ? Cream : cloth);
        figure.Ring(Bone.Hair, new(0, 0.872f, -0.015f), 0.138f, 0.060f, 0.01f, new(-5, 0, -4), new(1, 1, 0.95f));
        figure.Start("tuft", Fur, gloss: 0.4f);
        // The three hairs leave from one point inside the ring's hole, which is 0.138 - 0.060 =
        // 0.078 wide from its centre, and rise through it. Adding 0.012 to the ends at x -0.043,
        // 0.012 and 0.067 makes the tuft lean to one side.
        for (var i = -1; i <= 1; i++)
            figure.Curve(Bone.Hair, new(0, 0.86f, -0.01f), new(i * 0.02f, 0.93f, 0), new(i * 0.055f + 0.012f, 0.955f - Math.Abs(i) * 0.02f, 0.01f),
                0.030f, 0.030f, 0.012f);
    }
}
