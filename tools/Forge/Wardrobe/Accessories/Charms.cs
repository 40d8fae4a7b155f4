/*
 * Models effects that float around a character: a halo, a cloud with a face and a ring of fish.
 * The methods are independent, start with an empty figure from Accessory.New and hang their shapes
 * on Bone.Root. Start opens a part before its shapes are added, and its paint function then
 * colours points by their position in the figure.
 */
using System.Numerics;
using Kiv.Forge.Characters.Cast;
using Kiv.Forge.Characters.Solids;
using Kiv.Forge.Wardrobe.Tailoring;
using static Kiv.Forge.Characters.Solids.Colours;
using static Kiv.Forge.Wardrobe.Tailoring.Dyes;

namespace Kiv.Forge.Wardrobe.Accessories;

/// <summary>Effects that are modelled. They float over or around the character.</summary>
internal static class Charms
{
    public static Figure Halo(Vector3 cloth)
    {
        var figure = Accessory.New();
        figure.Start("halo", Hex("#FFE46B"), gloss: 1);
        figure.Ring(Bone.Root, new(0, 0.03f, 0), 0.15f, 0.026f, 0.01f, new(16, 0, -6));
        return figure;
    }

    public static Figure RainCloud(Vector3 cloth)
    {
        var figure = Accessory.New();
        // Folding X with Abs lets one oval test paint both cheeks, and the test for Z keeps them
        // off the back. Elsewhere the colour runs from blue at height 0.03 to white at 0.15.
        figure.Start("cloud", Cream, gloss: 0.4f, paint: point =>
            point.Z > 0 && InOval(point with { X = MathF.Abs(point.X) }, 0.10f, 0.085f, 0.028f, 0.018f) ? Rose
            : Mix(Hex("#B9CDF5"), Vector3.One, Step(0.03f, 0.15f, point.Y)));
        // These balls form one part, so they read as a single cloud. Size is stretched sideways
        // and flattened: 0.115 gives radii of 0.1265 across and 0.1035 up. The eyes are placed on
        // the front of this first, largest ball.
        foreach (var (x, y, size) in new[] { (0f, 0.11f, 0.115f), (-0.15f, 0.09f, 0.075f), (0.15f, 0.09f, 0.08f), (-0.05f, 0.19f, 0.08f),
            (0.07f, 0.18f, 0.065f) })
            figure.Ball(Bone.Root, new(x, y, 0), new(size * 1.1f, size * 0.9f, size), 0.02f);
        foreach (var side in Body.Sides)
            figure.Eye(Bone.Root, new(side * 0.052f, 0.115f, 0.102f), 0.018f);
        return figure;
    }

    /// <summary>Three fish that swim around the waist in a circle.</summary>
    public static Figure Fish(Vector3 cloth)
    {
        var figure = Accessory.New();
        foreach (var (i, (sin, cos)) in Round(3).Index())
        {
            // Away points outwards and ahead along the circle, at right angles to it. The turn of
            // i * 120 degrees brings the body's long X axis onto ahead, so it has to match the
            // spacing of Round(3).
            var (away, ahead, turn) = (new Vector3(sin, 0, cos), new Vector3(cos, 0, -sin), new Vector3(0, i * 120, 0));
            // The fish swim 0.40 from the centre at heights -0.02, 0.05 and 0.12. The array holds
            // one colour per fish, so a fourth fish would need a fourth colour.
            var (middle, colour) = (away * 0.40f + new Vector3(0, i * 0.07f - 0.02f, 0), new[] { Orange, Water, Sun }[i]);
            // Measures how far a point lies along the swimming direction and paints a band from
            // -0.031 to 0.001. Middle, ahead and colour are declared inside the loop, so the paint
            // function of a fish keeps its own values.
            figure.Start("fish", colour, gloss: 1, paint: point => MathF.Abs(Vector3.Dot(point - middle, ahead) + 0.015f) < 0.016f ? Cream : colour);
            figure.Ball(Bone.Root, middle, new(0.095f, 0.068f, 0.05f), 0.02f, turn);
            // The tail fins start 0.08 behind the middle, still inside the body's 0.095, and
            // spread up and down from there.
            foreach (var side in Body.Sides)
                figure.Cone(Bone.Root, middle - ahead * 0.08f, middle - ahead * 0.14f + new Vector3(0, side * 0.036f, 0), 0.014f, 0.024f, 0.015f);
            // Side multiplies away, so one eye sits on the outer flank and the other on the inner
            // one.
            foreach (var side in Body.Sides)
                figure.Bead(Bone.Root, Ink, middle + ahead * 0.048f + away * side * 0.036f + new Vector3(0, 0.016f, 0), new(0.015f));
        }
        return figure;
    }
}
