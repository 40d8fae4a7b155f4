/*
 * Builds the bodies that have a skirt, robe or coat. Each method starts from a Body with its
 * colours and sizes, then adds clothes on the chest and pelvis bones; Robe and Coat share the gown
 * made by Long and differ in the paint they hand to it. Start begins a solid with its colour, and
 * shapes without a colour of their own belong to the last one begun, so the order of calls
 * matters. Where a paint function is given, it picks the colour from the position of a point.
 */
using System.Numerics;
using Kiv.Forge.Characters.Cast;
using Kiv.Forge.Characters.Solids;
using Kiv.Forge.Wardrobe.Tailoring;
using static Kiv.Forge.Characters.Solids.Colours;
using static Kiv.Forge.Wardrobe.Tailoring.Dyes;

namespace Kiv.Forge.Wardrobe.Costumes;

/// <summary>Skirts, robes and coats. Those that leave skin visible fit only one character.</summary>
internal static class Gowns
{
    /// <summary>A hula skirt, only for Tiko.</summary>
    public static Figure Hula(Vector3 cloth)
    {
        // Bare arms, hands, legs and feet have this fixed colour and don't follow the wearer,
        // which is why the skirt suits one character only.
        var skin = Hex("#FFCB9E");
        var figure = new Body { Arm = skin, Hand = skin, Leg = skin, Shoe = skin, Sole = Wood }.Build();
        figure.Start("shirt", cloth, print: new(0, 0.25f, 0.04f));
        figure.Ball(Bone.Chest, new(0, 0.275f, 0), new(0.112f, 0.115f, 0.10f));
        figure.Ball(Bone.Pelvis, new(0, 0.19f, 0), new(0.122f, 0.07f, 0.108f));
        // Twelve blades in two alternating colours; the even count keeps the alternation whole
        // where the circle closes.
        foreach (var (i, (sin, cos)) in Round(12).Index())
        {
            // The circle is squeezed to 0.92 in depth, because the hips are flatter than they are
            // wide. Each blade leaves the waist at 0.115, swings out to 0.16 and hangs down at
            // 0.17.
            Vector3 At(float radius, float height) => new(sin * radius, height, cos * radius * 0.92f);
            figure.Start("grass", i % 2 == 0 ? Hex("#F2D27A") : Hex("#B4EE6A"));
            figure.Curve(Bone.Pelvis, At(0.115f, 0.195f), At(0.16f, 0.16f), At(0.17f, 0.095f), 0.022f, 0.034f, 0.012f);
        }
        // The height falls with the cosine, so the garland hangs lowest in front: 0.329 there
        // against about 0.36 at the back.
        foreach (var (i, (sin, cos)) in Round(7).Index())
            figure.Blossom(Bone.Chest, i % 2 == 0 ? Rose : Cream, new(sin * 0.115f, 0.345f - cos * 0.016f, cos * 0.108f), 0.04f);
        return figure;
    }

    /// <summary>A ballet skirt, only for Twirla.</summary>
    public static Figure Tutu(Vector3 cloth)
    {
        var skin = Hex("#B9744A");
        var body = new Body { Arm = skin, Hand = skin, Leg = Cream, Shoe = Rose, ArmRadius = 0.033f, HandRadius = 0.046f, LegRadius = 0.047f };
        var figure = (body with { ShoulderSide = 0.095f, Foot = new(0.058f, 0.046f, 0.092f) }).Build();
        figure.Start("bodice", cloth, gloss: 0.9f, print: new(0, 0.275f, 0.042f));
        figure.Cone(Bone.Chest, new(0, 0.30f, 0), new(0, 0.21f, 0), 0.088f, 0.098f);
        // Three tiers from the bottom up, each narrower than the one below, so that all their
        // edges show. Only the top one mixes in the team's colour.
        foreach (var (height, reach, colour) in new[] { (0.145f, 0.185f, Cream), (0.18f, 0.15f, Rose), (0.21f, 0.11f, Mix(cloth, Cream, 0.4f)) })
        {
            figure.Start("frill", colour, gloss: 0.3f);
            figure.Ball(Bone.Pelvis, new(0, height, 0), new(reach, 0.03f, reach), 0.01f);
            // Small puffs along the edge of the disc, slightly below its middle, give the frill a
            // wavy rim. They carry no colour, so they belong to the tier begun above.
            foreach (var (sin, cos) in Round(12, reach * 10))
                figure.Ball(Bone.Pelvis, new(sin * reach, height - 0.006f, cos * reach), new(0.042f, 0.022f, 0.042f), 0.012f);
        }
        figure.Bow(Bone.Chest, cloth, new(0, 0.26f, -0.125f), 0.055f);
        return figure;
    }

    public static Figure Robe(Vector3 cloth)
    {
        // The team's colour runs around the hem below 0.125 and down the front in a stripe 0.1
        // wide. The condition on z applies to the stripe alone, so the hem is coloured at the back
        // too.
        var figure = Long(new() { Arm = Cream, Hand = Vector3.One, Leg = Cream, Shoe = Sun, ArmRadius = 0.046f }, point =>
            point.Y < 0.125f || point.Z > 0 && MathF.Abs(point.X) < 0.05f ? cloth : Cream);
        figure.Start("cloud", Vector3.One, gloss: 0.3f);
        foreach (var (sin, cos) in Round(8))
            figure.Ball(Bone.Chest, new(sin * 0.10f, 0.355f, cos * 0.09f), new(0.042f), 0.012f);
        figure.Start("cord", Sun, gloss: 1);
        figure.Ring(Bone.Chest, new(0, 0.195f, 0), 0.14f, 0.014f);
        return figure;
    }

    /// <summary>A coat whose pockets are full of things that fell off a boat.</summary>
    public static Figure Coat(Vector3 cloth)
    {
        var canvas = Hex("#D9B077");
        // The shirt shows as a V on the front. At a height of 0.30 it reaches 0.13 * 0.62 = 0.08
        // to each side; at 0.17 the width is zero, and below that the limit is negative, so no
        // point matches. The belt at 0.18 covers the tip.
        var figure = Long(new() { Arm = canvas, Hand = Night, Leg = Night, Shoe = Night, ArmRadius = 0.044f }, point =>
            point.Z > 0 && MathF.Abs(point.X) < (point.Y - 0.17f) * 0.62f ? cloth : canvas);
        figure.Start("belt", cloth);
        figure.Ring(Bone.Chest, new(0, 0.18f, 0), 0.142f, 0.016f, 0.01f, default, new(1, 1.4f, 1));
        figure.Bead(Bone.Chest, Sun, new(0, 0.18f, 0.155f), new(0.03f, 0.028f, 0.014f), gloss: 1);
        // Collar and pockets are made per side; multiplying x and the angles by the side mirrors
        // them.
        foreach (var side in Body.Sides)
        {
            figure.Bead(Bone.Chest, Wood, new(side * 0.09f, 0.335f, 0.06f), new(0.034f, 0.075f, 0.06f), 0.4f, new(0, 0, side * -38));
            figure.Bead(Bone.Chest, Wood, new(side * 0.095f, 0.128f, 0.125f), new(0.04f, 0.028f, 0.018f), 0.4f, new(0, side * 36, 0));
        }
        return figure;
    }

    public static Figure Merchant(Vector3 cloth)
    {
        var teal = Hex("#1EC8C0");
        var figure = new Body { Arm = Cream, Hand = teal, Leg = teal, Shoe = Sun, ArmRadius = 0.046f }.Build();
        // From the middle outwards, the front is cream up to 0.026, then a yellow edge up to
        // 0.042, then cloth. The back is all cloth.
        figure.Start("vest", cloth, print: new(0.072f, 0.275f, 0.028f), paint: point =>
            point.Z <= 0 || MathF.Abs(point.X) > 0.042f ? cloth : MathF.Abs(point.X) > 0.026f ? Sun : Cream);
        figure.Ball(Bone.Chest, new(0, 0.275f, 0), new(0.132f, 0.115f, 0.115f));
        figure.Start("trousers", teal, gloss: 0.7f, paint: point => InBand(point.X + 0.0125f, 0.05f, 0.3f) ? Ice : teal);
        // Each trouser leg hangs on its own leg bone, so that it moves with the stride.
        foreach (var side in Body.Sides)
            figure.Ball(Body.Legs(side), new(side * 0.078f, 0.15f, 0), new(0.092f, 0.07f, 0.105f));
        figure.Start("sash", Coral);
        figure.Ring(Bone.Pelvis, new(0, 0.205f, 0), 0.118f, 0.026f, 0.01f, new(0, 0, 5), new(1.12f, 1, 1));
        figure.Bead(Bone.Pelvis, Wood, new(-0.12f, 0.15f, 0.115f), new(0.042f, 0.046f, 0.036f));
        foreach (var side in Body.Sides)
        {
            figure.Start("curl", Sun, gloss: 0.8f);
            // The tip rises from 0.04 to 0.10 while z goes back from 0.19 to 0.16, which curls the
            // toe up and towards the leg.
            figure.Curve(Body.Shins(side), new(side * 0.09f, 0.04f, 0.10f), new(side * 0.10f, 0.04f, 0.19f), new(side * 0.10f, 0.10f, 0.16f),
                0.032f, 0.018f, 0.012f);
        }
        return figure;
    }

    /// <summary>A long robe that widens from the shoulders to the ankles.</summary>
    private static Figure Long(Body body, Paint paint)
    {
        // The cone ends in a round bottom with a radius of 0.158 around a height of 0.13, which
        // would reach below the ground. The cut at 0.088 makes a flat hem that leaves the shoes
        // visible. It comes before the callers add their own solids.
        var figure = body.Build();
        figure.Start("gown", body.Arm, gloss: 0.4f, paint: paint, print: new(0, 0.268f, 0.04f));
        figure.Cone(Bone.Chest, new(0, 0.30f, 0), new(0, 0.13f, 0), 0.098f, 0.158f, 0.03f);
        figure.CutBelow(0.088f, Bone.Chest);
        return figure;
    }
}
