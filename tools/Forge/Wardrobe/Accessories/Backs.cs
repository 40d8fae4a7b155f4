/*
 * Builds the models worn on the back, in coordinates relative to the point of attachment, with z
 * pointing ahead. Each method gets an empty figure from Accessory.New, calls Start to set a colour
 * and finish, and then adds the shapes that have it, so a shape belongs to the Start before it.
 * What moves by itself hangs on the ears or the tail, whose turning points are given to New.
 */
using System.Numerics;
using Kiv.Forge.Characters.Cast;
using Kiv.Forge.Characters.Solids;
using static Kiv.Forge.Characters.Solids.Colours;
using static Kiv.Forge.Wardrobe.Tailoring.Dyes;

namespace Kiv.Forge.Wardrobe.Accessories;

/// <summary>Things for the back. They are large enough to be visible from the front.</summary>
internal static class Backs
{
    /// <summary>A butterfly's wings.</summary>
    public static Figure Wings(Vector3 cloth)
    {
        var figure = Accessory.New();
        foreach (var side in Body.Sides)
        {
            // The absolute x paints both wings alike. A cream spot lies around (0.25, 0.12), and
            // the rest blends from cream near the body to the cloth's colour further out.
            figure.Start("upper wing", cloth, gloss: 0.8f, paint: point => new Vector2(MathF.Abs(point.X) - 0.25f, point.Y - 0.12f).Length() < 0.055f ? Cream
                : Mix(Cream, cloth, Step(0.02f, 0.14f, MathF.Abs(point.X))));
            figure.Ball(Body.Ears(side), new(side * 0.200f, 0.105f, -0.045f), new(0.190f, 0.115f, 0.022f), 0.03f, new(0, side * 18, side * 32));
            figure.Start("lower wing", cloth, gloss: 0.8f, paint: point => Mix(Cream, cloth, Step(0.02f, 0.12f, MathF.Abs(point.X))));
            figure.Ball(Body.Ears(side), new(side * 0.150f, -0.075f, -0.035f), new(0.135f, 0.085f, 0.020f), 0.03f, new(0, side * 18, side * -30));
        }
        return figure;
    }

    /// <summary>A backpack in the shape of a fish. Its mouth is the flap.</summary>
    public static Figure Backpack(Vector3 cloth)
    {
        // The fins turn around this point, which lies near the side of the pack, where they meet
        // it.
        var figure = Accessory.New(wing: new(0.12f, -0.03f, -0.075f));
        figure.Start("pack", cloth, gloss: 0.7f, paint: point =>
        {
            var eye = new Vector2(MathF.Abs(point.X) - 0.062f, point.Y - 0.035f).Length();
            // Eyes appear only on the rear, at z of -0.10 or less. Within 0.018 of an eye's centre
            // the colour is dark, up to 0.032 it is white. Elsewhere the pack is cream above y =
            // 0.075, which makes the flap, and cloth below. So a distance of 0.028 is white at z =
            // -0.15 but cloth at z = -0.05.
            return point.Z > -0.10f || eye > 0.032f ? point.Y > 0.075f ? Cream : cloth : eye < 0.018f ? Hex("#2B2350") : Vector3.One;
        });
        figure.Ball(Bone.Root, new(0, -0.02f, -0.080f), new(0.140f, 0.135f, 0.095f), 0.03f);
        figure.Start("fins", Hex("#FFD23F"), gloss: 0.8f);
        foreach (var side in Body.Sides)
            figure.Ball(Body.Ears(side), new(side * 0.170f, -0.020f, -0.075f), new(0.070f, 0.046f, 0.022f), 0.02f, new(0, side * 20, side * 24));
        figure.Start("strap", Hex("#8F5B3A"));
        figure.Ring(Bone.Root, new(0, 0.135f, -0.060f), 0.040f, 0.013f, 0.01f, new(90, 0, 0));
        return figure;
    }

    /// <summary>A swimming ring around the waist. Its duck looks ahead.</summary>
    public static Figure DuckRing(Vector3 cloth)
    {
        var (yellow, ink) = (Hex("#FFD94A"), Hex("#2B2350"));
        // The centre lies ahead of the back, inside the body, so that the ring goes around the
        // waist.
        var middle = new Vector3(0, -0.085f, 0.135f);
        var head = middle + new Vector3(0, 0.105f, 0.255f);
        // Puts the turning point low in the neck, so that the head nods from there. The bill hangs
        // on the same bone and follows it.
        var figure = Accessory.New(tail: head - new Vector3(0, 0.08f, 0.03f));
        figure.Start("ring", yellow, gloss: 1);
        figure.Ring(Bone.Root, middle, 0.205f, 0.056f, 0.02f, new(-4, 0, 0));
        figure.Cone(Bone.Root, middle + new Vector3(0, 0.02f, -0.235f), middle + new Vector3(0, 0.085f, -0.285f), 0.040f, 0.018f, 0.03f);
        // The test on z keeps the eyes on the front half; without it they would show on the back
        // of the head as well.
        figure.Start("head", yellow, gloss: 1, paint: point =>
            new Vector2(MathF.Abs(point.X) - 0.036f, point.Y - head.Y - 0.014f).Length() < 0.014f && point.Z > head.Z ? ink : yellow);
        figure.Ball(Bone.Tail, head, new(0.076f, 0.070f, 0.070f), 0.02f);
        figure.Start("bill", Hex("#FF8A3D"), gloss: 1);
        figure.Ball(Bone.Tail, head + new Vector3(0, -0.012f, 0.072f), new(0.034f, 0.014f, 0.030f), 0.01f);
        return figure;
    }

    public static Figure Balloons(Vector3 cloth)
    {
        var figure = Accessory.New();
        // Only the first balloon takes the cloth's colour. All parts hang on the tail, so strings
        // and balloons sway as one around the point of attachment.
        foreach (var (colour, x, y) in new[] { (cloth, -0.24f, 0.66f), (Hex("#FFD23F"), 0.20f, 0.74f), (Hex("#8FE3FF"), -0.02f, 0.86f) })
        {
            var middle = new Vector3(x, y, -0.26f);
            figure.Start("string", Cream, gloss: 0.2f);
            // The string ends 0.12 below the balloon's middle, inside the small knot at 0.122, so
            // its end is hidden.
            figure.Curve(Bone.Tail, new(0, 0, -0.02f), new(x * 0.3f, y * 0.5f, -0.24f), middle - new Vector3(0, 0.12f, 0), 0.009f, 0.009f, 0.009f);
            figure.Start("balloon", colour, gloss: 1);
            figure.Ball(Bone.Tail, middle, new(0.100f, 0.118f, 0.100f), 0.02f);
            figure.Ball(Bone.Tail, middle - new Vector3(0, 0.122f, 0), new(0.020f, 0.014f, 0.020f), 0.02f);
        }
        return figure;
    }
}
