/*
 * Builds things worn on the face, with the wearer looking along positive Z. A method fills an
 * empty figure part by part, mostly with one pass per side to mirror the shapes, and returns it.
 * Round, Stars and FunnyNose finish with AddBridge, which joins the two halves and adds the arms,
 * so their rims must lie where its fixed coordinates expect them. The only shared state is the
 * read-only colour Dark.
 */
using System.Numerics;
using Kiv.Forge.Characters.Cast;
using Kiv.Forge.Characters.Solids;
using Kiv.Forge.Wardrobe.Tailoring;
using static Kiv.Forge.Characters.Solids.Colours;
using static Kiv.Forge.Wardrobe.Tailoring.Dyes;

namespace Kiv.Forge.Wardrobe.Accessories;

/// <summary>Things for the face.</summary>
internal static class Glasses
{
    private static readonly Vector3 Dark = Hex("#3B3468");

    public static Figure Round(Vector3 cloth)
    {
        var figure = Accessory.New();
        foreach (var side in Body.Sides)
        {
            // Paints a slanted glint on the lens. For a side of 1 it covers X from 0.099 to 0.127
            // at height 0, and it shifts by 0.03 at height 0.05. The slope isn't multiplied by
            // side, so both glints lean the same way.
            figure.Start("lens", Dark, gloss: 1, paint: point =>
                point.X - point.Y * 0.6f + 0.004f - side * 0.115f is > -0.012f and < 0.016f ? Hex("#8C84C8") : Dark);
            figure.Ball(Bone.Root, new(side * 0.118f, 0, 0.010f), new(0.088f, 0.082f, 0.020f), 0.01f, new(0, side * 22, 0));
            figure.Start("frame", cloth, gloss: 1);
            // A ring lies flat until the 90 degrees stand it up. Its Z scale then acts on the
            // height: 0.088 * 0.94 is about 0.083, close to the lens height of 0.082. The 22
            // degrees match the lens.
            figure.Ring(Bone.Root, new(side * 0.118f, 0, 0.012f), 0.088f, 0.017f, 0.01f, new(90, side * 22, 0), new(1, 1, 0.94f));
        }
        AddBridge(figure, cloth);
        return figure;
    }

    public static Figure Stars(Vector3 cloth)
    {
        var figure = Accessory.New();
        foreach (var side in Body.Sides)
        {
            var middle = new Vector3(side * 0.120f, 0.002f, 0.006f);
            figure.Start("star", cloth, gloss: 1);
            figure.Ball(Bone.Root, middle, new(0.070f, 0.070f, 0.020f), 0.02f);
            // The points of the star are 72 degrees apart, and the first one points up because
            // sine goes to X. Points bend back the further they reach sideways: the first by 0,
            // the second by about 0.019.
            for (var i = 0; i < 5; i++)
            {
                var (x, y) = MathF.SinCos(i * MathF.Tau / 5);
                figure.Cone(Bone.Root, middle, middle + new Vector3(x * 0.112f, y * 0.112f, -MathF.Abs(x) * 0.02f), 0.046f, 0.018f, 0.02f);
            }
            figure.Start("lens", Dark, gloss: 1);
            figure.Ball(Bone.Root, middle + new Vector3(0, 0, 0.042f), new(0.060f, 0.057f, 0.018f), 0.01f);
        }
        AddBridge(figure, cloth);
        return figure;
    }

    /// <summary>Diving goggles. Their frame leaves room for nose and mouth, and fits into the opening of every hood.</summary>
    public static Figure Goggles(Vector3 cloth)
    {
        var figure = Accessory.New();
        // The glass is only a highlight, so that the eyes stay visible.
        figure.Rod(Bone.Root, Vector3.One, new(0.115f, 0.06f, 0.025f), new(0.160f, 0.015f, 0.015f), 0.011f, 0.011f);
        figure.Start("rubber", cloth, gloss: 0.9f);
        foreach (var side in Body.Sides)
        {
            // The four curves form one half of the rim, and the end of one is the start of the
            // next. The outer ends have X 0, where the two halves meet. Change a shared point in
            // both calls, or the rim gets a gap.
            AddRim(new(0, 0.085f), new(0.19f, 0.105f), new(0.195f, 0));
            AddRim(new(0.195f, 0), new(0.195f, -0.10f), new(0.118f, -0.10f));
            AddRim(new(0.118f, -0.10f), new(0.07f, -0.10f), new(0.06f, -0.06f));
            AddRim(new(0.06f, -0.06f), new(0.05f, -0.025f), new(0, -0.025f));

            void AddRim(Vector2 from, Vector2 bend, Vector2 to) =>
                figure.Curve(Bone.Root, OnFace(from), OnFace(bend), OnFace(to), 0.016f, 0.016f, 0.016f);

            // Bends a flat place around the face: depth falls with the square of X, from 0.02 at
            // the middle to about -0.041 at X 0.195. Side flips only X, so the halves stay
            // symmetric.
            Vector3 OnFace(Vector2 place) => new(side * place.X, place.Y, 0.02f - 1.6f * place.X * place.X);
        }
        figure.Start("snorkel", Hex("#FFD23F"), gloss: 1);
        figure.Curve(Bone.Root, new(-0.18f, -0.13f, -0.02f), new(-0.36f, -0.10f, -0.08f), new(-0.335f, 0.25f, -0.13f), 0.024f, 0.026f, 0.028f);
        return figure;
    }

    /// <summary>Glasses with a false nose and a moustache.</summary>
    public static Figure FunnyNose(Vector3 cloth)
    {
        var (figure, brown) = (Accessory.New(), Hex("#6B4430"));
        foreach (var side in Body.Sides)
        {
            figure.Start("frame", Dark, gloss: 1);
            figure.Ring(Bone.Root, new(side * 0.124f, 0, 0.012f), 0.090f, 0.013f, 0.01f, new(90, side * 22, 0));
            figure.Start("brow", brown);
            figure.Curve(Bone.Root, new(side * 0.05f, 0.10f, 0.04f), new(side * 0.13f, 0.15f, 0.03f), new(side * 0.22f, 0.09f, -0.02f),
                0.020f, 0.030f, 0.012f);
            figure.Start("moustache", brown);
            // Only the moustache hangs on Bone.Tail, so it can move while nose, brows and frame
            // stay put.
            figure.Curve(Bone.Tail, new(side * 0.02f, -0.10f, 0.04f), new(side * 0.11f, -0.17f, 0.04f), new(side * 0.18f, -0.10f, 0), 0.024f, 0.036f, 0.010f);
        }
        figure.Bead(Bone.Root, Hex("#FF8A7A"), new(0, -0.05f, 0.065f), new(0.052f, 0.050f, 0.056f), gloss: 1);
        AddBridge(figure, Dark);
        return figure;
    }

    public static Figure BubbleGum(Vector3 cloth)
    {
        var figure = Accessory.New(tail: new(0, -0.12f, 0));
        figure.Start("gum", Rose, gloss: 1, paint: point => Mix(Hex("#FF7EB6"), Hex("#FFD0E6"), Step(-0.2f, -0.05f, point.Y)));
        // The bubble's back lies at Z 0.007 and the neck below ends at 0.04, so the two overlap
        // and look joined. Both hang on Bone.Tail at the mouth, which keeps them together when
        // that bone moves.
        figure.Ball(Bone.Tail, new(0, -0.135f, 0.105f), new(0.098f), 0.02f);
        figure.Cone(Bone.Tail, new(0, -0.12f, -0.01f), new(0, -0.125f, 0.04f), 0.020f, 0.036f, 0.03f);
        return figure;
    }

    /// <summary>
    /// Adds the piece over the nose and the two arms that run back past the head. It starts a part
    /// of its own, so it doesn't matter which part the caller had open. The middle piece ends at X
    /// 0.040, about where rims centred near 0.12 with a radius near 0.09 have their inner edge.
    /// </summary>
    private static void AddBridge(Figure figure, Vector3 cloth)
    {
        figure.Start("bridge", cloth, gloss: 1);
        figure.Cone(Bone.Root, new(-0.040f, 0.012f, 0.026f), new(0.040f, 0.012f, 0.026f), 0.013f, 0.013f, 0.01f);
        foreach (var side in Body.Sides)
            figure.Cone(Bone.Root, new(side * 0.200f, 0.010f, -0.030f), new(side * 0.275f, 0.015f, -0.200f), 0.014f, 0.012f, 0.01f);
    }
}
