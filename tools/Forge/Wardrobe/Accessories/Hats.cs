/*
 * Builds hats and other things that sit on the crown of the head. The methods don't depend on each
 * other: they open a part with Start, add shapes that take its colour, and open the next part when
 * the colour changes. The order therefore matters, also because carving boxes have to follow the
 * solids they trim. Rings of details are placed with SinCos, where sine gives X and cosine gives
 * Z, so angle 0 is the front. Only Chick has shapes on bones other than Bone.Root.
 */
using System.Numerics;
using Kiv.Forge.Characters.Cast;
using Kiv.Forge.Characters.Solids;
using static Kiv.Forge.Characters.Solids.Colours;
using static Kiv.Forge.Wardrobe.Tailoring.Dyes;

namespace Kiv.Forge.Wardrobe.Accessories;

/// <summary>Things for the crown of the head.</summary>
internal static class Hats
{
    /// <summary>
    /// The parameter is discarded, since this hat has fixed colours.
    /// </summary>
    public static Figure PartyHat(Vector3 _)
    {
        var cloth = Hex("#FF5C8A");
        var figure = Accessory.New();
        // Winds a stripe around the cone. A full turn adds 1, so the stripe meets itself at the
        // back, where Atan2 jumps, and it climbs 1/11, about 0.09, per turn. The 3 keeps the sum
        // positive: % keeps the sign of a negative number, which would then count as below 0.42.
        figure.Start("cone", cloth, gloss: 0.7f, paint: point => (point.Y * 11 + MathF.Atan2(point.X, point.Z) / MathF.Tau + 3) % 1 < 0.42f ? Cream : cloth);
        figure.Cone(Bone.Root, new(0, -0.03f, 0), new(0, 0.25f, 0), 0.125f, 0.016f, 0.01f);
        // The top of this box lies at -0.23 + 0.2 = -0.03, the height of the cone's base, so it
        // flattens whatever bulges below. The frill reaches down to -0.04 and is added afterwards.
        figure.Box(Bone.Root, new(0, -0.23f, 0), new(0.3f, 0.2f, 0.3f), 0.01f, 0.01f, carve: true);
        figure.Start("frill", Sun, gloss: 0.7f);
        // Ten balls of radius 0.040 on a circle of 0.128 are about 0.079 apart, so they just
        // touch. Fewer balls would leave gaps.
        for (var i = 0; i < 10; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 10);
            figure.Ball(Bone.Root, new(sin * 0.128f, -0.014f, cos * 0.128f), new(0.040f, 0.026f, 0.040f), 0.012f);
        }
        figure.Start("pompom", Sun, gloss: 0.8f);
        figure.Ball(Bone.Root, new(0, 0.275f, 0), new(0.050f), 0.01f);
        return figure;
    }

    public static Figure Crown(Vector3 cloth)
    {
        var figure = Accessory.New();
        figure.Start("gold", Sun, gloss: 1, paint: point => point.Y < -0.005f ? Hex("#F2A11E") : Sun);
        figure.Ring(Bone.Root, new(0, 0.010f, 0), 0.165f, 0.030f, 0.02f, default, new(1, 1.3f, 1));
        // The half step puts the first spike at 30 degrees, so the front is a gap between two
        // spikes.
        for (var i = 0; i < 6; i++)
        {
            var (sin, cos) = MathF.SinCos((i + 0.5f) * MathF.Tau / 6);
            figure.Cone(Bone.Root, new(sin * 0.165f, 0.02f, cos * 0.165f), new(sin * 0.180f, 0.125f, cos * 0.180f), 0.046f, 0.018f, 0.02f);
        }
        // The jewels need their own loop: Start opens a new part, so spikes added after it would
        // no longer belong to the gold. The angles must equal those above, as a jewel sits on the
        // tip of a spike.
        for (var i = 0; i < 6; i++)
        {
            var (sin, cos) = MathF.SinCos((i + 0.5f) * MathF.Tau / 6);
            figure.Start("jewel", cloth, gloss: 1);
            figure.Ball(Bone.Root, new(sin * 0.182f, 0.148f, cos * 0.182f), new(0.028f), 0.01f);
        }
        return figure;
    }

    public static Figure Beanie(Vector3 cloth)
    {
        var figure = Accessory.New();
        figure.Start("wool", cloth, gloss: 0.3f, paint: point => MathF.Abs(point.Y - 0.055f) < 0.017f ? Cream : cloth);
        figure.Ball(Bone.Root, new(0, -0.045f, 0), new(0.232f, 0.175f, 0.222f), 0.02f);
        // Removes the lower part of the ball, up to -0.28 + 0.225 = -0.055. The brim at -0.050
        // then covers the cut edge.
        figure.Box(Bone.Root, new(0, -0.28f, 0), new(0.4f, 0.225f, 0.4f), 0.01f, 0.02f, carve: true);
        figure.Start("brim", Mix(cloth, Cream, 0.25f), gloss: 0.3f);
        figure.Ring(Bone.Root, new(0, -0.050f, 0), 0.205f, 0.040f, 0.01f, default, new(1.04f, 1.15f, 1));
        figure.Start("pompom", Cream, gloss: 0.3f);
        foreach (var (x, y, z) in new[] { (0f, 0.175f, 0f), (0.032f, 0.165f, 0.02f), (-0.032f, 0.165f, 0.02f), (0f, 0.165f, -0.036f), (0f, 0.205f, 0f) })
            figure.Ball(Bone.Root, new(x, y, z), new(0.042f), 0.012f);
        return figure;
    }

    /// <summary>A straw hat with a ribbon and a flower.</summary>
    public static Figure SunHat(Vector3 cloth)
    {
        var straw = Hex("#FFE3A8");
        var figure = Accessory.New();
        // Draws level lines of straw, one every 1/22, about 0.045, and some 0.006 thick. The 9
        // keeps the value positive down to the brim, for the same reason as in PartyHat.
        figure.Start("straw", straw, gloss: 0.4f, paint: point => (point.Y * 22 + 9) % 1 < 0.14f ? Hex("#EBC27C") : straw);
        figure.Ball(Bone.Root, new(0, 0.040f, 0), new(0.200f, 0.150f, 0.195f), 0.03f);
        figure.Ball(Bone.Root, new(0, -0.050f, 0), new(0.375f, 0.036f, 0.350f), 0.05f);
        figure.Start("ribbon", cloth, gloss: 0.7f);
        figure.Ring(Bone.Root, new(0, 0.018f, 0), 0.186f, 0.026f, 0.01f, default, new(1.03f, 1.3f, 1));
        figure.Start("petals", Hex("#FF9CC4"), gloss: 0.6f);
        // The petals circle the flower's heart, and those further out lie further back, to follow
        // the round crown: at aside 1 the depth is 0.155 instead of 0.175.
        for (var i = 0; i < 5; i++)
        {
            var (up, aside) = MathF.SinCos(i * MathF.Tau / 5);
            figure.Ball(Bone.Root, new(0.130f + aside * 0.040f, 0.025f + up * 0.040f, 0.175f - aside * 0.02f), new(0.034f), 0.008f);
        }
        figure.Start("heart", Sun, gloss: 0.8f);
        figure.Ball(Bone.Root, new(0.136f, 0.025f, 0.205f), new(0.026f), 0.01f);
        return figure;
    }

    public static Figure Flowers(Vector3 cloth)
    {
        var figure = Accessory.New();
        figure.Start("leaves", Hex("#5BD66B"), gloss: 0.5f);
        figure.Ring(Bone.Root, new(0, -0.050f, 0), 0.200f, 0.026f, 0.02f, new(-6, 0, 0), new(1.05f, 1, 1));
        for (var i = 0; i < 8; i++)
        {
            var (sin, cos) = MathF.SinCos((i + 0.5f) * MathF.Tau / 8);
            // Height follows cosine, so blossoms at the front sit up to 0.02 higher and those at
            // the back lower. This matches the wreath, whose tilt of 6 degrees lifts its front by
            // about 0.021.
            var middle = new Vector3(sin * 0.212f, -0.036f + cos * 0.020f, cos * 0.202f);
            // An even number of blossoms lets the two colours alternate all the way round; an odd
            // one would put two of a colour side by side.
            figure.Start("petals", i % 2 == 0 ? cloth : Cream, gloss: 0.6f);
            for (var petal = 0; petal < 5; petal++)
            {
                var (up, aside) = MathF.SinCos(petal * MathF.Tau / 5 + 0.3f);
                // The offset runs along the wreath and upwards, so the flower faces outwards. At
                // the front, with sine 0 and cosine 1, that is plainly X and Y.
                figure.Ball(Bone.Root, middle + new Vector3(cos * aside, up, -sin * aside) * 0.034f, new(0.027f), 0.008f);
            }
            figure.Start("heart", Sun, gloss: 0.8f);
            figure.Ball(Bone.Root, middle + new Vector3(sin, 0, cos) * 0.020f, new(0.022f), 0.01f);
        }
        return figure;
    }

    /// <summary>A chick that sits on the head.</summary>
    public static Figure Chick(Vector3 cloth)
    {
        var (yellow, orange, ink) = (Hex("#FFD94A"), Hex("#FF8A3D"), Hex("#2B2350"));
        var figure = Accessory.New(wing: new(0.09f, 0.09f, 0));
        // Abs folds X so that one test draws both eyes. Scaling the height by 0.85 makes them
        // taller than wide, about 0.018 against 0.015, and the limit on Z keeps them off the back
        // of the head.
        figure.Start("chick", yellow, paint: point =>
        {
            var eye = new Vector2(MathF.Abs(point.X) - 0.042f, (point.Y - 0.148f) * 0.85f).Length();
            return point.Z > 0.05f && eye < 0.015f ? ink : yellow;
        });
        figure.Ball(Bone.Root, new(0, 0.050f, 0), new(0.105f, 0.078f, 0.105f), 0.04f);
        figure.Ball(Bone.Root, new(0, 0.135f, 0.015f), new(0.090f, 0.080f, 0.084f), 0.05f);
        figure.Ball(Bone.Root, new(0, 0.070f, -0.105f), new(0.036f, 0.028f, 0.040f), 0.04f);
        figure.Cone(Bone.Root, new(0, 0.205f, 0.01f), new(0.012f, 0.245f, 0), 0.014f, 0.008f, 0.02f);
        // The wings still belong to the yellow part, so they must come before the beak is started.
        // They hang on the ear bones, which lets them flap.
        foreach (var side in Body.Sides)
            figure.Ball(Body.Ears(side), new(side * 0.112f, 0.058f, -0.01f), new(0.022f, 0.042f, 0.048f), 0.02f, new(0, 0, side * 28));
        figure.Start("beak", orange, gloss: 0.9f);
        figure.Ball(Bone.Root, new(0, 0.125f, 0.104f), new(0.028f, 0.016f, 0.026f), 0.01f);
        figure.Start("ribbon", cloth, gloss: 0.7f);
        figure.Ring(Bone.Root, new(0, 0.090f, 0.008f), 0.078f, 0.015f, 0.01f);
        return figure;
    }
}
