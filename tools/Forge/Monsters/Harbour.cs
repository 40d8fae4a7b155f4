/*
 * Builds the figures of one chapter, each in a method without parameters, which lets MonsterForge
 * keep it in its table and call it again whenever it needs a new figure. A method starts with
 * Anatomy.New, adds the head and other parts, and returns the figure. Order matters where a shape
 * has no colour: it joins the part opened before it, so a cone placed directly after Head becomes
 * a piece of the head. Positions are absolute, so moving a head means moving what sits on it too.
 */
using System.Numerics;
using Kiv.Forge.Characters.Cast;
using Kiv.Forge.Characters.Solids;
using Kiv.Forge.Wardrobe.Tailoring;
using static Kiv.Forge.Characters.Solids.Colours;
using static Kiv.Forge.Wardrobe.Tailoring.Dyes;

namespace Kiv.Forge.Monsters;

/// <summary>The monsters of Driftwood Harbour.</summary>
internal static class Harbour
{
    public static Figure Dart()
    {
        var skin = Hex("#3A6FD8");
        var figure = Anatomy.New();
        figure.Head(skin, Hex("#E0F2FF"), new(0, 0.24f, 0), new(0.21f, 0.2f, 0.24f));
        // Joins the head, which is still the open part, and draws it out backwards to where the
        // tail begins.
        figure.Cone(Bone.Head, new(0, 0.24f, -0.1f), new(0, 0.26f, -0.36f), 0.16f, 0.05f);
        figure.Rod(Bone.Head, Cream, new(0, 0.21f, 0.22f), new(0, 0.2f, 0.58f), 0.04f, 0.014f);
        figure.Start("sail", Hex("#2ED6D0"), gloss: 0.9f);
        // Each rib starts 0.08 farther back than the last and ends 0.06 lower, so the tips fall
        // from 0.66 to 0.48 and the sail leans backwards.
        for (var i = 0; i < 4; i++)
            figure.Cone(Bone.Hair, new(0, 0.38f, 0.06f - i * 0.08f), new(0, 0.66f - i * 0.06f, -0.02f - i * 0.1f), 0.05f, 0.02f, 0.03f);
        figure.Fins(Hex("#2ED6D0"), new(0.28f, 0.15f, -0.03f), new(0.13f, 0.035f, 0.06f), -28);
        figure.FishTail(skin, 0.26f, 0.36f);
        return figure;
    }

    public static Figure Coco()
    {
        var (fur, pale) = (Hex("#B9774A"), Hex("#FFE9C9"));
        var figure = Anatomy.New();
        figure.Bead(Bone.Chest, fur, new(0, 0.17f, 0), new(0.19f, 0.17f, 0.16f), gloss: 0.3f);
        figure.Head(fur, pale, new(0, 0.45f, 0), new(0.23f, 0.18f, 0.19f));
        figure.Bead(Bone.Head, Ink, new(0, 0.425f, 0.19f), new(0.03f, 0.02f, 0.018f));
        // These round ears are fixed to the head, because the ear bones carry the hands that Fins
        // adds below.
        foreach (var side in Body.Sides)
            figure.Bead(Bone.Head, fur * 0.8f, new(side * 0.19f, 0.58f, 0), new(0.05f));
        // Taking the absolute value of X lets one oval mark two dark spots, at 0.03 to the left
        // and right. The limit on Z keeps them on the front of the coconut.
        figure.Start("coconut", Ink, gloss: 0.3f, paint: point =>
            point.Z > 0.2f && InOval(point with { X = MathF.Abs(point.X) }, 0.03f, 0.2f, 0.017f, 0.02f) ? Ink : Hex("#6B4226"));
        figure.Ball(Bone.Chest, new(0, 0.18f, 0.19f), new(0.11f));
        // The hands reach in to X = 0.15 - 0.065 = 0.085, within the coconut's radius of 0.11, so
        // they seem to hold it.
        figure.Fins(fur, new(0.15f, 0.2f, 0.17f), new(0.065f, 0.045f, 0.06f), 20);
        figure.Feet(fur * 0.8f);
        figure.Start("tail", fur * 0.8f, gloss: 0.3f);
        figure.Curve(Bone.Tail, new(0, 0.08f, -0.1f), new(0.25f, 0.02f, -0.25f), new(0.33f, 0.2f, -0.15f), 0.07f, 0.06f, 0.025f);
        return figure;
    }

    public static Figure Pearlie()
    {
        var (shell, lining) = (Hex("#A77BF0"), Hex("#FF9CC4"));
        var figure = Anatomy.New();
        // The cones end at a height of 0.09 with a radius of 0.085, so they reach 0.175, and only
        // their uppermost strip gets the lining.
        figure.Start("lower shell", shell, gloss: 0.9f, paint: point => point.Y > 0.15f ? lining : shell);
        // Nine cones from one centre form a dish with a scalloped edge, wider (0.25) than it is
        // deep (0.19).
        foreach (var (sin, cos) in Round(9))
            figure.Cone(Bone.Pelvis, new(0, 0.08f, 0), new(sin * 0.25f, 0.09f, cos * 0.19f), 0.06f, 0.085f, 0.012f);
        // One fan behind the pearl makes the upper shell. Its angles lie evenly around 90, which
        // keeps it upright: 35, 57, 79, 101, 123 and 145.
        figure.Fan(Bone.Hair, shell, new(0, 0.16f, -0.17f), 0.42f, 35, 145, 6);
        figure.Head(Hex("#FFF6FA"), Hex("#FFD6EC"), new(0, 0.3f, 0.04f), new(0.19f, 0.18f, 0.18f));
        return figure;
    }

    public static Figure Flit()
    {
        var figure = Anatomy.New(0.28f);
        figure.Head(Hex("#1EC8B4"), Hex("#F0FFF6"), new(0, 0.24f, 0), new(0.18f, 0.17f, 0.22f));
        // The lowest rib is level and the highest at 48 degrees, with 16 degrees between them.
        figure.FanFins(Hex("#FFC93C"), new(0.14f, 0.28f, -0.02f), 0.32f, 0, 48, 4);
        figure.FishTail(Hex("#118C9C"), 0.25f, 0.22f);
        return figure;
    }

    public static Figure Tickle()
    {
        var skin = Hex("#7A45C8");
        var figure = Anatomy.New();
        figure.Head(Hex("#9A68E8"), Hex("#D2B4FF"), new(0, 0.24f, 0), new(0.19f));
        // The centre and the radius repeat those of the head, so change them together, or the
        // spikes float or sink in. The lowest tips end about 0.05 above the ground.
        figure.Spikes(skin, Hex("#FF7EB6"), new(0, 0.24f, 0), 0.19f, 0.15f, 26);
        figure.Feet(Rose, 0.09f, 0.06f);
        return figure;
    }

    public static Figure CaptainGull()
    {
        var figure = Anatomy.New(0.3f);
        // Only a strip at the front, 0.08 to each side of the middle, is striped in cream and
        // coral by height. The rest of the coat stays dark.
        figure.Start("coat", Night, gloss: 0.4f, paint: point => MathF.Abs(point.X) < 0.08f && point.Z > 0 ? InBand(point.Y, 0.06f) ? Cream : Coral : Night);
        figure.Ball(Bone.Chest, new(0, 0.19f, 0), new(0.19f, 0.16f, 0.18f));
        figure.Head(Vector3.One, Hex("#E4ECFA"), new(0, 0.44f, 0.02f), new(0.2f, 0.17f, 0.18f));
        // The beak runs from 0.18 to 0.32 along Z, so the limit at 0.29 colours just its tip.
        figure.Start("beak", Sun, gloss: 1, paint: point => point.Z > 0.29f ? Orange : Sun);
        figure.Cone(Bone.Head, new(0, 0.385f, 0.18f), new(0, 0.35f, 0.32f), 0.052f, 0.022f);
        figure.FanFins(Hex("#9FB0D8"), new(0.16f, 0.27f, -0.02f), 0.3f, -18, 32, 4);
        // The brim, the top and the star of the hat share the hair bone, so that they move as one.
        // The star lies at Z = 0.17, right at the front of the top.
        figure.Bead(Bone.Hair, Night, new(0, 0.58f, 0.06f), new(0.18f, 0.032f, 0.18f));
        figure.Bead(Bone.Hair, Vector3.One, new(0, 0.645f, 0), new(0.21f, 0.06f, 0.17f));
        figure.Star(Bone.Hair, Sun, new(0, 0.645f, 0.17f), 0.045f);
        figure.Feet(Orange, 0.09f, 0.06f);
        return figure;
    }

    public static Figure OldBarnacle()
    {
        var (skin, shell) = (Hex("#8FC46A"), Hex("#3F8A78"));
        var figure = Anatomy.New(0.14f);
        // The spots come from a grid in space, so they need no mapping onto the curved shell.
        figure.Start("shell", shell, gloss: 0.7f, paint: point => Anatomy.IsSpot(point, 0.2f, 0.48f) ? Hex("#63B596") : shell);
        figure.Ball(Bone.Chest, new(0, 0.27f, -0.1f), new(0.33f, 0.26f, 0.29f));
        figure.Start("rim", Hex("#F2D08D"), gloss: 0.7f);
        figure.Ring(Bone.Chest, new(0, 0.13f, -0.1f), 0.31f, 0.045f);
        foreach (var (x, y, z) in new[] { (-0.17f, 0.5f, -0.05f), (0.02f, 0.55f, -0.1f), (0.23f, 0.45f, -0.02f) })
        {
            // Each barnacle needs a part of its own, because its paint depends on its height: the
            // one at 0.5 turns coral above 0.555.
            figure.Start("barnacle", Cream, gloss: 0.5f, paint: point => point.Y > y + 0.055f ? Coral : Cream);
            figure.Cone(Bone.Chest, new(x, y - 0.03f, z), new(x * 1.15f, y + 0.04f, z), 0.06f, 0.036f);
        }
        // The head is far forward, at Z = 0.23, so that it looks out of the shell, whose centre is
        // at -0.1.
        figure.Head(skin, Hex("#E4F0B0"), new(0, 0.25f, 0.23f), new(0.18f, 0.15f, 0.15f));
        figure.Start("beard", Cream, gloss: 0.3f);
        figure.Cone(Bone.Head, new(0, 0.12f, 0.32f), new(0, 0.03f, 0.37f), 0.055f, 0.02f);
        figure.Fins(skin, new(0.34f, 0.08f, 0.13f), new(0.14f, 0.05f, 0.08f), -20);
        return figure;
    }
}
