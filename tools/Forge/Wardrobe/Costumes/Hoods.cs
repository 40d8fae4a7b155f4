/*
 * Builds the hoods that stand in for a character's head. Each method gets its basic shape from
 * Hood.New, with a function that paints the shell, and adds ears, eyes, teeth or horns to it.
 * Shapes without a colour extend the solid begun last, so those that belong to the shell come
 * directly after Hood.New. Whatever is added inside AddHeadwear counts as headwear, which Costume
 * saves as a separate model on top of the hood.
 */
using System.Numerics;
using Kiv.Forge.Characters.Cast;
using Kiv.Forge.Characters.Solids;
using Kiv.Forge.Wardrobe.Tailoring;
using static Kiv.Forge.Characters.Solids.Colours;
using static Kiv.Forge.Wardrobe.Tailoring.Dyes;

namespace Kiv.Forge.Wardrobe.Costumes;

/// <summary>Costumes for the head. Each has the team's colour around the face and once more on the back.</summary>
internal static class Hoods
{
    public static readonly Vector3 FrogGreen = Hex("#7ED957");
    public static readonly Vector3 SharkBlue = Hex("#6FA3D9");
    public static readonly Vector3 BunnyFur = Hex("#FFF1F0");
    public static readonly Vector3 DragonScales = Hex("#3FCDB4");
    public static readonly Vector3 SpaceWhite = Hex("#F2F6FF");

    public static Figure Frog(Vector3 cloth)
    {
        // Spots are limited to the back of the hood, where z is below -0.1; IsSpot itself looks
        // only at the outline and would also match the front.
        var figure = Hood.New(cloth, point => point.Z < -0.1f && IsSpot(point) ? DarkLeaf : FrogGreen, gloss: 0.8f);
        // Both bulges for the eyes have no colour and join the shell. They need a loop of their
        // own, because the beads of the next loop bring other colours with them.
        foreach (var side in Body.Sides)
            figure.Ball(Bone.Head, new(side * 0.185f, 0.885f, 0.07f), new(0.112f, 0.108f, 0.10f), 0.04f);
        foreach (var side in Body.Sides)
        {
            figure.Bead(Bone.Head, Vector3.One, new(side * 0.185f, 0.895f, 0.125f), new(0.082f, 0.08f, 0.062f));
            figure.Eye(Bone.Head, new(side * 0.178f, 0.895f, 0.165f), 0.046f);
            figure.Bead(Bone.Head, DarkLeaf, new(side * 0.032f, 0.825f, 0.198f), new(0.013f));
        }
        figure.AddHeadwear(() =>
        {
            figure.Start("crown", cloth, gloss: 1);
            figure.Ring(Bone.Head, new(0, 0.92f, -0.04f), 0.07f, 0.026f);
            // Five points stand on the ring, whose middle is at z = -0.04. Their tips are farther
            // out than their roots, 0.105 against 0.07, so the crown opens upwards.
            foreach (var (sin, cos) in Round(5))
                figure.Cone(Bone.Head, new(sin * 0.07f, 0.93f, cos * 0.07f - 0.04f), new(sin * 0.105f, 1.03f, cos * 0.105f - 0.04f), 0.034f, 0.012f, 0.01f);
        });
        return figure;

        static bool IsSpot(Vector3 point) =>
            InOval(point, -0.14f, 0.72f, 0.06f, 0.05f) || InOval(point, 0.13f, 0.62f, 0.075f, 0.06f) || InOval(point, -0.07f, 0.52f, 0.045f, 0.04f);
    }

    /// <summary>A shark's head. The character's face looks out of its mouth.</summary>
    public static Figure Shark(Vector3 cloth)
    {
        // The pale throat covers the part below 0.50, except at the back, where the blue goes all
        // the way down.
        var figure = Hood.New(cloth, point => point.Y < 0.50f && point.Z > -0.05f ? Cream : SharkBlue, gloss: 0.9f);
        figure.Ball(Bone.Head, new(0, 0.845f, 0.16f), new(0.19f, 0.075f, 0.16f), 0.06f, new(-12, 0, 0));
        // Five teeth follow the curve of the upper jaw. The square of i moves the outer ones down
        // and back: the middle one starts at y = 0.772 and z = 0.255, the outermost at 0.704 and
        // 0.199. Their tips lean inwards by 0.009 per step.
        for (var i = -2; i <= 2; i++)
        {
            var root = new Vector3(i * 0.078f, 0.772f - i * i * 0.017f, 0.255f - i * i * 0.014f);
            figure.Rod(Bone.Head, Vector3.One, root, root + new Vector3(i * -0.009f, -0.048f, 0.018f), 0.028f, 0.007f);
        }
        foreach (var side in Body.Sides)
        {
            figure.Eye(Bone.Head, new(side * 0.205f, 0.835f, 0.165f), 0.034f);
            // The side fins hang on the ear bones, so they move as ears do.
            figure.Bead(Body.Ears(side), SharkBlue, new(side * 0.375f, 0.545f, -0.02f), new(0.10f, 0.03f, 0.065f), 0.9f, new(0, 0, side * -35));
        }
        figure.AddHeadwear(() =>
        {
            figure.Start("fin", cloth, gloss: 0.9f);
            figure.Ball(Bone.Hair, new(0, 0.90f, -0.10f), new(0.05f, 0.21f, 0.15f), 0.02f, new(-22, 0, 0));
            // Carves a bite out of the back of the fin, which gives it its hooked shape. It has to
            // follow the ball that it cuts, within the same solid.
            figure.Ball(Bone.Hair, new(0, 0.98f, -0.29f), new(0.12f, 0.11f, 0.11f), 0.02f, carve: true);
        });
        return figure;
    }

    /// <summary>A rabbit's head with one ear up and one folded.</summary>
    public static Figure Bunny(Vector3 cloth)
    {
        var figure = Hood.New(cloth, _ => BunnyFur, gloss: 0.25f);
        // The ears and the bow at their root are headwear; the bow at the back of the neck stays
        // with the hood.
        figure.AddHeadwear(() => AddBunnyEars(figure, cloth));
        figure.Bow(Bone.Head, cloth, new(0, 0.50f, -0.30f), 0.07f);
        return figure;
    }

    private static void AddBunnyEars(Figure figure, Vector3 cloth)
    {
        foreach (var side in Body.Sides)
        {
            var root = new Vector3(side * 0.13f, 0.86f, 0);
            // On the positive side the ear rises to 1.22 and drops to 1.06, which folds it. On the
            // other side it ends at 1.18, above its bend at 1.02, and stands up.
            var (bend, tip) = side > 0 ? (new Vector3(0.17f, 1.22f, 0), new Vector3(0.34f, 1.06f, 0.06f)) : (new(-0.19f, 1.02f, 0), new(-0.17f, 1.18f, 0));
            var front = new Vector3(0, 0, 0.042f);
            figure.Start("ear", BunnyFur, gloss: 0.25f);
            figure.Curve(Bone.Hair, root, bend, tip, 0.048f, 0.074f, 0.042f);
            figure.Start("lining", Rose, gloss: 0.25f);
            // The lining lies in front of the ear, starts 0.06 above its root and stops a tenth
            // before its tip. It is also thinner, so a rim of fur stays visible all around.
            figure.Curve(Bone.Hair, root + front + new Vector3(0, 0.06f, -0.01f), bend + front, Vector3.Lerp(tip, bend, 0.1f) + front * 0.7f,
                0.016f, 0.044f, 0.02f);
        }
        figure.Bow(Bone.Head, cloth, new(-0.17f, 0.875f, 0.115f), 0.06f, 26);
    }

    public static Figure Dragon(Vector3 cloth)
    {
        var figure = Hood.New(cloth, _ => DragonScales, gloss: 0.7f);
        figure.Ball(Bone.Head, new(0, 0.825f, 0.20f), new(0.15f, 0.062f, 0.11f), 0.04f);
        foreach (var side in Body.Sides)
        {
            figure.Bead(Bone.Head, Hex("#118C9C"), new(side * 0.052f, 0.855f, 0.278f), new(0.018f));
            figure.Rod(Bone.Head, Vector3.One, new(side * 0.085f, 0.785f, 0.262f), new(side * 0.082f, 0.735f, 0.275f), 0.024f, 0.007f);
            figure.Eye(Bone.Head, new(side * 0.155f, 0.872f, 0.135f), 0.034f);
            figure.Start("frill", Sun);
            // Three cones from one root form a fan, with tips at heights of 0.59, 0.66 and 0.73.
            foreach (var rise in new[] { -0.06f, 0.01f, 0.08f })
                figure.Cone(Body.Ears(side), new(side * 0.31f, 0.63f, -0.03f), new(side * 0.42f, 0.65f + rise, -0.06f), 0.042f, 0.012f, 0.02f);
        }
        var skull = new Skull(new(0, 0.64f, -0.015f), new(0.338f, 0.268f, 0.292f));
        // The two lower spikes belong to the hood itself, and the two upper ones are headwear like
        // the horns, so the row is split between the two models.
        AddSpikes(24, -10);
        figure.AddHeadwear(() => AddSpikes(92, 58));
        figure.AddHeadwear(() => AddHorns(figure));
        return figure;

        // Places spikes along the middle of the back by their angle above the horizon. The root,
        // at 0.98 of the skull, sits just under its surface, so no gap shows; the tip, at 1.33,
        // stands out and points 6 degrees lower.
        void AddSpikes(params int[] angles)
        {
            foreach (var up in angles)
                figure.Rod(Bone.Head, cloth, skull.At(new(180, up), 0.98f), skull.At(new(180, up - 6), 1.33f), 0.062f, 0.014f);
        }
    }

    private static void AddHorns(Figure figure)
    {
        foreach (var side in Body.Sides)
        {
            figure.Start("horn", Cream, gloss: 0.9f, paint: point => InBand(point.Y, 0.06f, 0.35f) ? Sun : Cream);
            // Each horn swings out from 0.17 to 0.29 and comes back to 0.24 as it rises, so the
            // pair curves inwards at the top.
            figure.Curve(Bone.Head, new(side * 0.17f, 0.85f, -0.02f), new(side * 0.29f, 0.95f, -0.03f), new(side * 0.24f, 1.07f, -0.05f),
                0.058f, 0.044f, 0.012f);
        }
    }

    public static Figure Helmet(Vector3 cloth)
    {
        // A stripe of cloth, 0.11 wide, runs over the middle of the shell down to a height of 0.5,
        // at the front and at the back.
        var figure = Hood.New(cloth, point => MathF.Abs(point.X) < 0.055f && point.Y > 0.5f ? cloth : SpaceWhite, gloss: 1);
        // The band depends on x minus y, which makes the reflection a diagonal streak. Elsewhere
        // the blue gets lighter with height.
        figure.Start("visor", Water, gloss: 1, paint: point =>
            InBand(point.X - point.Y + 0.02f, 0.5f, 0.1f) ? Ice : Mix(Hex("#3558B8"), Water, Step(0.74f, 0.9f, point.Y)));
        figure.Ball(Bone.Head, new(0, 0.665f, 0.025f), new(0.335f, 0.258f, 0.285f), 0.02f);
        // Leaves only the cap of the visor above 0.775, as if it were pushed up, so that the face
        // below stays free. The cut belongs to the visor and comes before the ear pieces.
        figure.CutBelow(0.775f, Bone.Head);
        foreach (var side in Body.Sides)
        {
            figure.Bead(Bone.Head, Steel, new(side * 0.335f, 0.60f, 0), new(0.045f, 0.10f, 0.10f), gloss: 1);
            figure.Bead(Bone.Head, cloth, new(side * 0.37f, 0.60f, 0), new(0.03f, 0.06f, 0.06f), gloss: 1);
        }
        // The aerial and its star share the left ear bone, so they sway together.
        figure.Rod(Bone.EarLeft, Steel, new(0.345f, 0.68f, 0), new(0.37f, 0.94f, 0), 0.016f, 0.012f);
        figure.Star(Bone.EarLeft, Sun, new(0.372f, 0.975f, 0), 0.056f);
        return figure;
    }
}
