/*
 * Builds things held in a hand, with the grip near the origin. Along turns a distance on the
 * slanted line of the grip into a point, and the methods use it to place handles and what sits on
 * them; negative distances lie below the hand. Parts that sway or spin hang on Bone.Tail, and
 * their methods give New a tail point for it. Patterns are measured from the middle of their
 * shape, so they follow when it moves.
 */
using System.Numerics;
using Kiv.Forge.Characters.Solids;
using Kiv.Forge.Wardrobe.Tailoring;
using static Kiv.Forge.Characters.Solids.Colours;
using static Kiv.Forge.Wardrobe.Tailoring.Dyes;

namespace Kiv.Forge.Wardrobe.Accessories;

/// <summary>Things for the left hand. They lean outwards, since the head would be in their way.</summary>
internal static class Props
{
    public static Figure Lollipop(Vector3 cloth)
    {
        var (figure, middle) = (Accessory.New(), Along(0.27f));
        figure.Rod(Bone.Root, Cream, Along(-0.06f), middle, 0.014f, 0.014f);
        // Paints a spiral: the angle counts turns, and the distance from the middle adds 11 per
        // unit, or 1.21 turns out to the rim. Where Atan2 jumps, the value changes by exactly 1,
        // the period given to InBand, so no seam shows. AsVector2 drops the depth, which gives
        // front and back the same pattern.
        figure.Start("sweet", cloth, gloss: 1, paint: point =>
            InBand(MathF.Atan2(point.X - middle.X, point.Y - middle.Y) / MathF.Tau + (point - middle).AsVector2().Length() * 11, 1) ? Cream : cloth);
        figure.Ball(Bone.Root, middle, new(0.11f, 0.11f, 0.036f), 0.01f);
        figure.Bow(Bone.Root, Sun, Along(0.125f) + new Vector3(0, 0, 0.012f), 0.03f, -34);
        return figure;
    }

    /// <summary>A lily leaf that frogs use as an umbrella.</summary>
    public static Figure LilyLeaf(Vector3 cloth)
    {
        // This one point is the end of the stalk, the middle of the leaf and the place of the tail
        // bone, so the leaf sways about the spot where it is attached.
        var top = new Vector3(0.29f, 0.50f, 0.05f);
        var figure = Accessory.New(tail: top);
        figure.Start("stalk", DarkLeaf);
        figure.Curve(Bone.Root, Along(-0.06f), new(0.22f, 0.16f, 0.08f), top, 0.018f, 0.016f, 0.016f);
        figure.Start("leaf", Leaf, gloss: 0.9f, paint: point => Stripe(point.X - top.X, point.Z - top.Z, 4, 0.5f) > 0.42f ? Hex("#B4EE6A") : Leaf);
        figure.Ball(Bone.Tail, top, new(0.15f, 0.06f, 0.145f), 0.02f, new(12, 0, -14));
        // Hollows the leaf from below with a slightly larger ball, 0.048 lower and with the same
        // turn. What remains is a thin, curved shell. The blossom comes after it.
        figure.Ball(Bone.Tail, top - new Vector3(0.012f, 0.048f, 0.01f), new(0.16f, 0.06f, 0.155f), 0.02f, new(12, 0, -14), carve: true);
        figure.Blossom(Bone.Tail, Rose, top + new Vector3(0.024f, 0.077f, 0.04f), 0.05f);
        return figure;
    }

    public static Figure Carrot(Vector3 cloth)
    {
        var (figure, top) = (Accessory.New(tail: Along(0.27f)), Along(0.23f));
        // The dot product with Lean gives the distance along the root, so the darker rings run
        // across it in spite of the slant.
        figure.Start("root", Orange, gloss: 0.7f, paint: point => InBand(Vector3.Dot(point, Lean), 0.075f, 0.2f) ? Hex("#E36A2A") : Orange);
        figure.Cone(Bone.Root, Along(-0.08f), top, 0.014f, 0.07f);
        foreach (var (x, y) in new[] { (0.02f, 0.21f), (0.20f, 0.08f), (0.13f, 0.19f) })
        {
            figure.Start("green", Leaf);
            // The leaves leave the root in one direction, along Lean, and then fan out to the
            // three offsets in the table.
            figure.Curve(Bone.Tail, top, top + Lean * 0.13f, top + new Vector3(x, y, 0.02f), 0.014f, 0.026f, 0.032f);
        }
        return figure;
    }

    public static Figure Pinwheel(Vector3 cloth)
    {
        var hub = Along(0.30f) + new Vector3(0, 0, 0.03f);
        var figure = Accessory.New(tail: hub);
        figure.Rod(Bone.Root, Wood, Along(-0.06f), Along(0.30f), 0.014f, 0.014f);
        // Zip pairs the directions with the colours and stops at the shorter list, so more vanes
        // need more colours as well.
        foreach (var ((sin, cos), colour) in Round(4).Zip([cloth, Sun, Rose, Leaf]))
        {
            var (away, on) = (new Vector3(sin, cos, 0), new Vector3(cos, -sin, 0));
            figure.Start("vane", colour, gloss: 0.9f);
            figure.Ball(Bone.Tail, hub + away * 0.075f, new(0.072f, 0.072f, 0.018f));
            // Carves one flank off the round vane. On is at right angles to away, so the same side
            // is cut on all four, and the vanes seem to turn one way.
            figure.Ball(Bone.Tail, hub + away * 0.085f + on * 0.062f, new(0.062f, 0.062f, 0.08f), 0.01f, carve: true);
        }
        figure.Bead(Bone.Tail, Cream, hub + new Vector3(0, 0, 0.015f), new(0.026f));
        return figure;
    }

    /// <summary>The lantern's template lets it swing 0.14 units below the tip of the rod.</summary>
    public static Figure Lantern(Vector3 cloth)
    {
        var (tip, middle) = (new Vector3(0.29f, 0.30f, 0.08f), new Vector3(0.29f, 0.16f, 0.08f));
        var figure = Accessory.New(tail: middle);
        figure.Start("rod", Wood);
        figure.Curve(Bone.Root, Along(-0.06f), new(0.15f, 0.33f, 0.08f), tip, 0.015f, 0.013f, 0.011f);
        figure.Start("string", Gold);
        // The string is split between two bones. The upper piece ends 0.02 below the tip and the
        // lower one starts at 0.035, so the lantern can swing without bending a piece. The lower
        // one runs through the paper and hangs out as a tassel.
        figure.Cone(Bone.Root, tip, tip - new Vector3(0, 0.02f, 0), 0.01f, 0.01f, 0.005f);
        figure.Cone(Bone.Tail, tip - new Vector3(0, 0.035f, 0), middle - new Vector3(0, 0.12f, 0), 0.01f, 0.012f, 0.01f);
        // Ribs come first; between them the paper is light at its middle height and turns to Coral
        // towards both ends, as if lit from inside.
        figure.Start("paper", Coral, paint: point => Stripe(point.X - middle.X, point.Z - middle.Z, 4, 0) > 0.42f ? Hex("#E0384F")
            : Mix(Hex("#FFD98A"), Coral, Step(0.01f, 0.07f, MathF.Abs(point.Y - middle.Y))));
        figure.Ball(Bone.Tail, middle, new(0.092f, 0.078f, 0.092f));
        foreach (var end in new[] { 0.072f, -0.072f })
            figure.Bead(Bone.Tail, Sun, middle + new Vector3(0, end, 0), new(0.045f, 0.018f, 0.045f));
        return figure;
    }

    public static Figure BubbleWand(Vector3 cloth)
    {
        var (figure, middle) = (Accessory.New(), Along(0.29f));
        figure.Start("wand", cloth, gloss: 1);
        figure.Cone(Bone.Root, Along(-0.06f), Along(0.21f), 0.018f, 0.015f, 0.01f);
        // The ring is stood up by 90 degrees. The handle stops at 0.21, which is 0.29 minus the
        // ring's radius of 0.08, so it meets the lower edge. The soap's radius of 0.072 reaches
        // into the ring's thickness and leaves no gap.
        figure.Ring(Bone.Root, middle, 0.08f, 0.018f, 0.02f, new(90, 0, 0));
        figure.Start("soap", Ice, gloss: 1, paint: point => Mix(Ice, Hex("#FFD0F0"), Step(-0.03f, 0.06f, point.X - middle.X - point.Y + middle.Y)));
        figure.Ball(Bone.Root, middle, new(0.072f, 0.072f, 0.03f));
        figure.Star(Bone.Root, Sun, Along(0.185f) + new Vector3(0, 0, 0.015f), 0.036f);
        return figure;
    }

    /// <summary>
    /// The direction of the grip: outwards, up and a little forward. It has length 1, so the
    /// distances given to Along are real lengths.
    /// </summary>
    private static Vector3 Lean => Vector3.Normalize(new(0.62f, 0.76f, 0.16f));

    /// <summary>
    /// Starts 0.035 in front of the origin and goes way units along Lean. Along(0.27) is about
    /// (0.168, 0.206, 0.078).
    /// </summary>
    private static Vector3 Along(float way) => new Vector3(0, 0, 0.035f) + Lean * way;
}
