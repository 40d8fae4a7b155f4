/*
 * Builds the figures of the first group of monsters, each in a method without parameters that
 * returns a new figure. Two pairs share a private builder: Crab takes the size of the claws and
 * Puffer the length of the spikes, so that the stronger form is the same body with other values.
 * The shared builders return a finished figure, to which a caller can still add parts, as
 * KingPinch does. Shapes without a colour join the part opened last, and this is how tips, spouts
 * and eye bumps become one with the head.
 */
using System.Numerics;
using Kiv.Forge.Characters.Cast;
using Kiv.Forge.Characters.Solids;
using Kiv.Forge.Wardrobe.Tailoring;
using static Kiv.Forge.Characters.Solids.Colours;
using static Kiv.Forge.Wardrobe.Tailoring.Dyes;

namespace Kiv.Forge.Monsters;

/// <summary>The monsters of the Sunny Shallows, and the goldfish, which can appear in every chapter.</summary>
internal static class Shallows
{
    public static Figure Blip()
    {
        var figure = Anatomy.New();
        figure.Head(Hex("#3D9BF5"), Hex("#A8E4FF"), new(0, 0.22f, 0), new(0.24f, 0.21f, 0.22f));
        // Joins the head and draws it up into a bent tip, like that of a drop.
        figure.Curve(Bone.Hair, new(0, 0.34f, 0), new(0, 0.53f, -0.02f), new(0.07f, 0.57f, -0.05f), 0.13f, 0.06f, 0.018f, 0.08f);
        figure.Fins(Hex("#5CB4FA"), new(0.26f, 0.16f, 0.03f), new(0.06f, 0.04f, 0.045f), -25);
        return figure;
    }

    /// <summary>Its two tips show that it splits into two.</summary>
    public static Figure BigBlip()
    {
        var (dark, light) = (Hex("#6455E0"), Hex("#B0B0FF"));
        var figure = Anatomy.New();
        figure.Head(dark, light, new(0, 0.31f, 0), new(0.32f, 0.26f, 0.28f));
        // Also joins the head, though it follows the pelvis: one part can have shapes on different
        // bones. It makes the wide foot on which the body rests, which is mostly pale since it
        // ends at a height of 0.24.
        figure.Ball(Bone.Pelvis, new(0, 0.12f, 0), new(0.39f, 0.12f, 0.33f), 0.1f);
        foreach (var side in Body.Sides)
            figure.Curve(Bone.Hair, new(side * 0.13f, 0.47f, 0), new(side * 0.15f, 0.66f, 0), new(side * 0.25f, 0.69f, -0.03f), 0.11f, 0.055f, 0.018f, 0.06f);
        figure.Fins(Mix(dark, light, 0.4f), new(0.38f, 0.26f, 0.04f), new(0.08f, 0.05f, 0.055f), -20);
        return figure;
    }

    public static Figure Pinch() => Crab(Hex("#FF6A45"), 0.1f);

    public static Figure KingPinch()
    {
        // The claws are 0.135 in size, against 0.1 for the ordinary crab.
        var figure = Crab(Hex("#E0355A"), 0.135f);
        // The crown stands on the top of the shell, 0.24 + 0.18 = 0.42.
        figure.Crown(Sun, Water, 0.42f, 0.1f);
        figure.Start("moustache", Cream, gloss: 0.4f);
        foreach (var side in Body.Sides)
            figure.Curve(Bone.Head, new(side * 0.02f, 0.205f, 0.22f), new(side * 0.11f, 0.13f, 0.23f), new(side * 0.19f, 0.19f, 0.19f), 0.02f, 0.032f, 0.012f);
        return figure;
    }

    public static Figure Bobbin()
    {
        var (bell, pale) = (Hex("#FF8AC8"), Hex("#FFE0F2"));
        var figure = Anatomy.New();
        // Spots appear only above 0.54, which keeps them off the face. Their radius is 0.14 × 0.36
        // ≈ 0.05.
        figure.Head(bell, pale, new(0, 0.43f, 0), new(0.27f, 0.21f, 0.25f), point => point.Y > 0.54f && Anatomy.IsSpot(point, 0.14f, 0.36f) ? pale : bell);
        figure.Start("frill", pale, gloss: 0.8f);
        foreach (var (sin, cos) in Round(10))
            figure.Ball(Bone.Head, new(sin * 0.22f, 0.27f, cos * 0.2f), new(0.07f, 0.045f, 0.07f), 0.015f);
        foreach (var (sin, cos) in Round(5))
        {
            figure.Start("thread", Hex("#C98AFF"), gloss: 0.8f);
            // The 0.05 is added to X for every thread, without mirroring, so they all bend to the
            // same side as if in a current.
            figure.Curve(Bone.Pelvis, new(sin * 0.12f, 0.26f, cos * 0.12f), new(sin * 0.22f + 0.05f, 0.12f, cos * 0.15f), new(sin * 0.14f, 0.02f, cos * 0.12f),
                0.035f, 0.032f, 0.022f);
        }
        return figure;
    }

    public static Figure Squirt()
    {
        var (skin, lip) = (Hex("#FFB02E"), Hex("#FF6B6B"));
        var figure = Anatomy.New();
        figure.Head(skin, Hex("#FFE9A8"), new(0, 0.23f, 0), new(0.23f, 0.22f, 0.21f));
        // Both spouts must come before the next Start, so that they grow out of the head in its
        // colour.
        figure.Cone(Bone.Head, new(0, 0.35f, 0), new(-0.03f, 0.56f, 0), 0.13f, 0.075f, 0.06f);
        figure.Cone(Bone.Head, new(0.13f, 0.33f, 0), new(0.26f, 0.43f, 0), 0.08f, 0.05f, 0.04f);
        // A new part gives the lips their own colour. The rings lie just beyond the ends of the
        // spouts, and the second is tilted by 48 to follow its slanting spout, so move each ring
        // with its spout.
        figure.Start("mouths", lip, gloss: 1);
        figure.Ring(Bone.Head, new(-0.03f, 0.61f, 0.01f), 0.085f, 0.036f, 0.01f, new(22, 0, 6));
        figure.Ring(Bone.Head, new(0.285f, 0.455f, 0), 0.052f, 0.027f, 0.01f, new(14, 0, -48));
        figure.Start("weed", DarkLeaf, gloss: 0.6f);
        foreach (var (sin, cos) in Round(7, 0.5f))
            figure.Ball(Bone.Pelvis, new(sin * 0.19f, 0.035f, cos * 0.17f), new(0.075f, 0.038f, 0.075f), 0.015f);
        return figure;
    }

    public static Figure Lily()
    {
        var skin = Hex("#3FBF5F");
        var figure = Anatomy.New();
        figure.Head(skin, Hex("#F4F7B8"), new(0, 0.22f, 0), new(0.29f, 0.19f, 0.23f));
        // The bumps for the eyes belong to the head and rise from its top. The face style of this
        // monster moves the eyes too, so the two must fit together.
        foreach (var side in Body.Sides)
            figure.Ball(Bone.Head, new(side * 0.14f, 0.36f, 0.07f), new(0.1f), 0.04f);
        // Overrides the face from Head, which would be too small for eyes on the bumps: 0.24
        // instead of 0.2185. It must stay after that call.
        figure.Face = new(new(0, 0.28f, -0.2f), 0.24f, 0.44f, 0.27f);
        figure.Fins(DarkLeaf, new(0.29f, 0.12f, -0.04f), new(0.085f, 0.12f, 0.12f), -20);
        figure.Feet(Sun, 0.2f, 0.09f);
        figure.Blossom(Bone.Hair, Rose, new(0, 0.52f, 0), 0.11f);
        return figure;
    }

    /// <summary>
    /// The calm form has spikes of 0.05 and the prickly one of 0.16, on the same body.
    /// </summary>
    public static Figure BigHuff() => Puffer(Hex("#FFC93C"), Hex("#F2892E"), 0.05f);

    public static Figure PricklyHuff() => Puffer(Hex("#FF6A4D"), Hex("#A82E7A"), 0.16f);

    public static Figure Goldie()
    {
        var figure = Anatomy.New();
        figure.Head(Hex("#FFC21F"), Hex("#FFF6B8"), new(0, 0.26f, 0), new(0.24f, 0.21f, 0.25f));
        // A single fan on the tail bone replaces the usual two lobes. Its five ribs are 25 degrees
        // apart and lie evenly around the vertical.
        figure.Fan(Bone.Tail, Orange, new(0, 0.3f, -0.2f), 0.36f, 40, 140, 5);
        figure.FanFins(Orange, new(0.2f, 0.2f, 0.02f), 0.16f, -40, 10);
        figure.Star(Bone.Hair, Cream, new(0, 0.52f, 0.06f), 0.07f);
        return figure;
    }

    private static Figure Crab(Vector3 shell, float claw)
    {
        var figure = Anatomy.New();
        figure.Head(shell, Hex("#FFD9B0"), new(0, 0.24f, 0), new(0.28f, 0.18f, 0.22f));
        foreach (var side in Body.Sides)
        {
            figure.Start("legs", shell * 0.85f, gloss: 0.7f);
            // Three legs on each side, from front to back. The feet move outwards and back, from
            // (0.22, 0.12) to (0.36, -0.14) in X and Z, while the knees stay at a height of 0.17.
            for (var i = 0; i < 3; i++)
                figure.Curve(Bone.Pelvis, new(side * 0.16f, 0.14f, 0.06f - i * 0.08f), new(side * (0.26f + i * 0.04f), 0.17f, 0.1f - i * 0.12f),
                    new(side * (0.22f + i * 0.07f), 0.02f, 0.12f - i * 0.13f), 0.03f, 0.03f, 0.018f);
            // Opens a new part for the arm, the claw and the notch. The cream begins at a height
            // of 0.42 and grows over a distance that depends on the claw's size.
            figure.Start("claw", shell, gloss: 1, paint: point => Mix(shell, Cream, 0.7f * Step(0.42f, 0.42f + claw, point.Y)));
            figure.Cone(Body.Ears(side), new(side * 0.24f, 0.22f, 0.03f), new(side * 0.35f, 0.31f, 0.06f), 0.035f, 0.04f);
            figure.Ball(Body.Ears(side), new(side * 0.38f, 0.4f, 0.07f), new(claw, claw * 1.25f, claw * 0.7f), 0.02f, new(0, 0, side * -14));
            // Cuts the notch between the pincers, so it must come after the claw and in the same
            // part. Its depth of 0.2 is more than the claw's 0.7 × 0.135 ≈ 0.095, so it goes right
            // through. It is centred near the top, which leaves the claw open upwards.
            figure.Ball(Body.Ears(side), new(side * 0.4f, 0.4f + claw, 0.07f), new(claw * 0.26f, claw * 0.9f, 0.2f), 0.015f, new(0, 0, side * -10),
                carve: true);
        }
        return figure;
    }

    private static Figure Puffer(Vector3 skin, Vector3 spike, float spikeLength)
    {
        var figure = Anatomy.New(0.28f);
        figure.Head(skin, Cream, new(0, 0.31f, 0), new(0.3f, 0.28f, 0.29f));
        // The radius of 0.29 lies between those of the head, 0.28 to 0.3, so the spikes stand on
        // its surface. Change both together.
        figure.Spikes(skin, spike, new(0, 0.31f, 0), 0.29f, spikeLength, 34);
        figure.FanFins(Water, new(0.27f, 0.24f, 0.1f), 0.15f, -35, 20);
        figure.FishTail(Water, 0.3f, 0.3f);
        return figure;
    }
}
