/*
 * Builds things worn on the back, so most shapes lie at negative Z. Methods work alone: they take
 * an empty figure from Accessory.New, start a part for a colour, add its solids, carve where
 * needed and return the figure. What is meant to move hangs on Bone.Tail or on the bones from
 * Body.Ears, and the rest on Bone.Root. Paint functions use positions in the figure, so patterns
 * have to be changed along with the shapes they lie on.
 */
using System.Numerics;
using Kiv.Forge.Characters.Cast;
using Kiv.Forge.Characters.Solids;
using Kiv.Forge.Wardrobe.Tailoring;
using static Kiv.Forge.Characters.Solids.Colours;
using static Kiv.Forge.Wardrobe.Tailoring.Dyes;

namespace Kiv.Forge.Wardrobe.Accessories;

/// <summary>Things that drive characters, or seem to. All of them reach beyond the head, which hides most of the back.</summary>
internal static class Packs
{
    public static Figure Rockets(Vector3 cloth)
    {
        var figure = Accessory.New();
        figure.Start("pack", Steel, gloss: 0.9f);
        figure.Box(Bone.Root, new(0, 0, -0.06f), new(0.15f, 0.075f, 0.05f), 0.04f);
        figure.Star(Bone.Root, Sun, new(0, 0, -0.112f), 0.045f);
        foreach (var side in Body.Sides)
        {
            var x = side * 0.185f;
            // Colours the nose above 0.085 and a belt from -0.056 to -0.024; the rest stays cream.
            figure.Start("rocket", Cream, gloss: 1, paint: point => point.Y > 0.085f || MathF.Abs(point.Y + 0.04f) < 0.016f ? cloth : Cream);
            figure.Ball(Bone.Root, new(x, 0.02f, -0.11f), new(0.074f, 0.15f, 0.074f), 0.02f);
            figure.Cone(Bone.Root, new(x, 0.11f, -0.11f), new(x, 0.185f, -0.11f), 0.048f, 0.012f, 0.02f);
            // The fin's centre at 0.262 lies just beyond the rocket's outer edge at 0.185 + 0.074
            // = 0.259, so half of it sticks out.
            figure.Bead(Bone.Root, cloth, new(side * 0.262f, -0.075f, -0.11f), new(0.03f, 0.066f, 0.016f), 1, new(0, 0, side * 28));
            figure.Start("nozzle", Night, gloss: 1);
            figure.Ring(Bone.Root, new(x, -0.12f, -0.11f), 0.036f, 0.022f);
        }
        return figure;
    }

    public static Figure Key(Vector3 cloth)
    {
        var figure = Accessory.New();
        figure.Bead(Bone.Root, Steel, new(0, 0, -0.005f), new(0.06f, 0.06f, 0.024f), gloss: 1);
        // The limits run downwards because Z falls towards the back: Gold near the body at -0.05,
        // Sun from -0.25 on.
        figure.Start("key", Sun, gloss: 1, paint: point => Mix(Gold, Sun, Step(-0.05f, -0.25f, point.Z)));
        figure.Cone(Bone.Tail, new(0, 0, -0.01f), new(0, 0, -0.29f), 0.026f, 0.03f, 0.01f);
        // Side moves the rings up and down here, to form the two loops of the handle. Their centre
        // lines come within 0.098 - 0.068 = 0.03 of the axis, which is the shaft's radius there,
        // so they join it. Like the shaft they use Bone.Tail and turn with it, while the plate
        // stays on Bone.Root.
        foreach (var side in Body.Sides)
            figure.Ring(Bone.Tail, new(0, side * 0.098f, -0.29f), 0.068f, 0.03f, 0.03f, new(0, 0, 90), new(1, 1, 1.1f));
        return figure;
    }

    /// <summary>A surfboard with a bite taken out of it.</summary>
    public static Figure Surfboard(Vector3 cloth)
    {
        var figure = Accessory.New();
        // Along is the board's long axis, about 43 degrees from upright, and across is at right
        // angles to it. The turns of -43 degrees below repeat this angle, so change them together.
        var (middle, along) = (new Vector3(0.06f, 0.13f, -0.25f), Vector3.Normalize(new(0.68f, 0.73f, 0)));
        var across = new Vector3(along.Y, -along.X, 0);
        // The distance from the centre line picks the stripe. The narrower limit has to come
        // first, or cream would cover the middle too.
        figure.Start("board", Sun, gloss: 1, paint: point => MathF.Abs(Vector3.Dot(point - middle, across)) switch
        {
            < 0.026f => cloth,
            < 0.052f => Cream,
            _ => Sun,
        });
        figure.Ball(Bone.Root, middle, new(0.14f, 0.50f, 0.032f), 0.02f, new(0, 0, -43));
        // Three overlapping balls carve the bite. Way runs along the board and depth towards its
        // edge, which is about 0.126 from the centre line at way 0.22 and 0.105 at 0.33, so the
        // balls sit on the edge.
        foreach (var (way, depth) in new[] { (0.22f, 0.135f), (0.275f, 0.105f), (0.33f, 0.11f) })
            figure.Ball(Bone.Root, middle + along * way + across * depth, new(0.042f, 0.042f, 0.1f), 0.008f, carve: true);
        figure.Bead(Bone.Root, cloth, middle - along * 0.32f - new Vector3(0, 0, 0.05f), new(0.016f, 0.07f, 0.055f), 1, new(0, 0, -43));
        figure.Rod(Bone.Root, Wood, Vector3.Zero, new(0, 0.03f, -0.23f), 0.03f, 0.03f);
        return figure;
    }

    public static Figure BatWings(Vector3 cloth)
    {
        var figure = Accessory.New();
        foreach (var side in Body.Sides)
        {
            var wing = Body.Ears(side);
            figure.Start("skin", Coral, gloss: 0.6f, paint: point => Mix(Hex("#B02E6B"), Coral, Step(0.1f, 0.42f, MathF.Abs(point.X))));
            figure.Ball(wing, new(side * 0.26f, 0.03f, -0.06f), new(0.25f, 0.145f, 0.018f), 0.02f, new(0, 0, side * 12));
            // Scallops the lower edge of the skin. The balls are 0.1 deep against the skin's
            // 0.018, so they cut right through. The bone is started afterwards.
            foreach (var (x, y) in new[] { (0.14f, -0.115f), (0.29f, -0.10f), (0.44f, -0.04f) })
                figure.Ball(wing, new(side * x, y, -0.06f), new(0.07f, 0.08f, 0.1f), 0.01f, carve: true);
            figure.Start("bone", Night, gloss: 0.7f);
            figure.Curve(wing, new(side * 0.02f, 0, -0.04f), new(side * 0.30f, 0.32f, -0.06f), new(side * 0.52f, 0.05f, -0.06f), 0.024f, 0.026f, 0.012f);
        }
        return figure;
    }

    public static Figure Feathers(Vector3 cloth)
    {
        var figure = Accessory.New();
        foreach (var side in Body.Sides)
            foreach (var (x, y) in new[] { (0.27f, -0.11f), (0.39f, -0.04f), (0.47f, 0.08f), (0.49f, 0.23f) })
            {
                figure.Start("feather", Cream, paint: point => Mix(Cream, Hex("#C9E8FF"), Step(0.25f, 0.5f, MathF.Abs(point.X))));
                // The bend lies at 60% of the reach but only 30% of the rise, so feathers leave
                // the back flat and then curve up. For (0.49, 0.23) it is at 0.294 and 0.069, and
                // the tip comes forward to -0.057.
                figure.Curve(Body.Ears(side), new(side * 0.03f, 0, -0.04f), new(side * x * 0.6f, y * 0.3f, -0.08f), new(side * x, y, -0.08f + y * 0.1f),
                    0.024f, 0.056f, 0.028f);
            }
        return figure;
    }
}
