/*
 * Builds the figures of another chapter with the parts from Anatomy, each in a method without
 * parameters that returns a new figure. The two forms of the queen share Octopus and differ only
 * in their colours and in how high they raise their arms. Shapes without a colour join the part
 * that was opened last, so their place in the order decides how they are painted.
 */
using System.Numerics;
using Kiv.Forge.Characters.Cast;
using Kiv.Forge.Characters.Solids;
using Kiv.Forge.Wardrobe.Tailoring;
using static Kiv.Forge.Characters.Solids.Colours;
using static Kiv.Forge.Wardrobe.Tailoring.Dyes;

namespace Kiv.Forge.Monsters;

/// <summary>The monsters of Sherbet Reef.</summary>
internal static class Reef
{
    public static Figure Smudge()
    {
        var skin = Hex("#5A56B8");
        // The fins sit high on the pointed mantle, at 0.58, so the wings are raised as well.
        var figure = Anatomy.New(0.5f);
        figure.Head(skin, Hex("#B4B0F5"), new(0, 0.3f, 0), new(0.2f, 0.17f, 0.18f));
        // Must follow Head directly, as it extends that part upwards into the mantle.
        figure.Cone(Bone.Head, new(0, 0.38f, 0), new(0, 0.68f, -0.02f), 0.16f, 0.03f, 0.05f);
        figure.Fins(Hex("#8FE3FF"), new(0.14f, 0.58f, -0.02f), new(0.13f, 0.065f, 0.03f), -38);
        figure.Tentacles(skin, 6, 0.18f, 0.22f, 0.07f, 0.045f);
        return figure;
    }

    public static Figure Glim()
    {
        var skin = Hex("#1F7F9C");
        var figure = Anatomy.New();
        figure.Head(skin, Hex("#8FE0D8"), new(0, 0.24f, 0), new(0.27f, 0.22f, 0.24f));
        // The teeth start at the lower jaw and get thinner upwards, from 0.024 to 0.012.
        foreach (var side in Body.Sides)
            figure.Rod(Bone.Head, Vector3.One, new(side * 0.08f, 0.11f, 0.195f), new(side * 0.085f, 0.17f, 0.235f), 0.024f, 0.012f);
        figure.Start("rod", skin, gloss: 0.7f);
        figure.Curve(Bone.Hair, new(0, 0.43f, 0), new(0, 0.78f, 0), new(0.13f, 0.66f, 0.16f), 0.026f, 0.02f, 0.018f);
        // The light is centred 0.06 from the end of the rod and has a radius of 0.08, so it hides
        // that end. Both hang on the hair bone and swing together.
        figure.Bead(Bone.Hair, Hex("#FFF06A"), new(0.14f, 0.6f, 0.18f), new(0.08f), gloss: 1);
        figure.FanFins(Grape, new(0.24f, 0.2f, 0), 0.14f, -30, 25);
        figure.FishTail(Grape, 0.25f, 0.24f);
        return figure;
    }

    public static Figure Roe()
    {
        var shell = Hex("#FFB48A");
        var figure = Anatomy.New();
        // The edge of the cap starts at 0.36 and is moved by Stripe around the shell, which makes
        // it jagged like broken egg. As a paint is given, the second colour has no effect.
        figure.Head(shell, shell, new(0, 0.26f, 0), new(0.19f, 0.24f, 0.19f), point =>
            point.Y > 0.36f + 0.035f * Stripe(point.X, point.Z, 4, 0) * 4 ? Cream : shell);
        // Replaces the face that Head has just set, with one slightly lower and smaller (0.16
        // instead of 0.175), so it must come afterwards.
        figure.Face = new(new(0, 0.24f, 0), 0.16f, 0.19f);
        figure.Start("nest", Hex("#1EC8B4"), gloss: 0.6f);
        foreach (var (sin, cos) in Round(8, 0.5f))
            figure.Cone(Bone.Pelvis, new(sin * 0.12f, 0.04f, cos * 0.12f), new(sin * 0.24f, 0.09f, cos * 0.22f), 0.05f, 0.025f, 0.015f);
        return figure;
    }

    public static Figure Zigzag()
    {
        var (skin, stripe) = (Hex("#9BDB2F"), Hex("#2E8A78"));
        var figure = Anatomy.New(0.5f);
        // The height shifts the stripes as they go around, so they wind along the body instead of
        // standing upright.
        figure.Start("coils", skin, gloss: 0.9f, paint: point => Stripe(point.X, point.Z, 4, point.Y * 4) < 0.16f ? stripe : skin);
        figure.Ring(Bone.Pelvis, new(0, 0.07f, -0.03f), 0.19f, 0.075f, 0.01f);
        // The neck ends at 0.44, inside the head, whose underside is at 0.375, so no gap shows.
        figure.Curve(Bone.Chest, new(0.1f, 0.13f, -0.05f), new(-0.2f, 0.26f, 0), new(0, 0.44f, 0.02f), 0.085f, 0.085f, 0.09f);
        figure.Head(skin, Hex("#FFF6B8"), new(0, 0.52f, 0.05f), new(0.2f, 0.145f, 0.18f));
        figure.FanFins(stripe, new(0.17f, 0.53f, 0), 0.12f, -10, 50);
        figure.Start("bolt", Sun, gloss: 1);
        Vector3[] corners = [new(0.22f, 0.1f, -0.1f), new(0.38f, 0.22f, -0.1f), new(0.28f, 0.28f, -0.1f), new(0.42f, 0.45f, -0.1f)];
        // Each piece starts at the corner where the last one ended, so four corners give three
        // pieces. They get thinner towards the tip, from 0.055 to 0.015.
        for (var i = 0; i < 3; i++)
            figure.Cone(Bone.Tail, corners[i], corners[i + 1], 0.055f - i * 0.012f, 0.043f - i * 0.014f, 0.005f);
        return figure;
    }

    public static Figure QueenCoralie() => Octopus(Hex("#FF7A9C"), Sun, 0.14f);

    public static Figure FuriousCoralie() => Octopus(Hex("#A83AD0"), Ice, 0.42f);

    /// <summary>
    /// The value armsRaised is added to 0.25 to give the height of the tips: 0.39 for the calm
    /// queen and 0.67 for the furious one.
    /// </summary>
    private static Figure Octopus(Vector3 skin, Vector3 crown, float armsRaised)
    {
        var figure = Anatomy.New();
        figure.Head(skin, Mix(skin, Cream, 0.55f), new(0, 0.39f, 0), new(0.25f, 0.22f, 0.23f));
        figure.Tentacles(skin, 6, 0.2f, 0.33f, 0.13f, 0.062f);
        // These two arms hang on the ear bones and the six tentacles on the pelvis, so the arms
        // can wave while the others stay put.
        foreach (var side in Body.Sides)
        {
            figure.Start("arm", skin, gloss: 0.8f);
            figure.Curve(Body.Ears(side), new(side * 0.16f, 0.22f, 0), new(side * 0.5f, 0.15f, 0), new(side * 0.4f, 0.25f + armsRaised, 0.03f), 0.055f, 0.05f,
                0.025f);
        }
        figure.Start("pearls", Cream, gloss: 1);
        // Fourteen pearls on a circle of radius 0.18 are about 0.08 apart and 0.072 wide, so they
        // almost touch. More pearls would need a smaller size.
        foreach (var (sin, cos) in Round(14))
            figure.Ball(Bone.Chest, new(sin * 0.18f, 0.2f, cos * 0.18f), new(0.036f), 0.004f);
        // The crown's height is the top of the head, 0.39 + 0.22 = 0.61.
        figure.Crown(crown, Coral, 0.61f, 0.09f);
        return figure;
    }
}
