/*
 * Creates a starfish figure with a suit, a cape and five rays around Middle. Build asks Body for a
 * base figure with its own tail position, because the cape hangs from the tail bone, then adds
 * clothes and star and sets the Face. AddStar and Skin both use Way to turn an angle into a
 * direction: one places the rays, the other paints spots along them. The ray angles are therefore
 * written in both methods and have to agree.
 */
using System.Numerics;
using Kiv.Forge.Characters.Solids;
using static Kiv.Forge.Characters.Solids.Colours;

namespace Kiv.Forge.Characters.Cast;

/// <summary>A starfish with a cape.</summary>
public static class Nova
{
    private static readonly Vector3 Gold = Hex("#FFD45E");
    private static readonly Vector3 Tip = Hex("#FF8F5A");
    private static readonly Vector3 Cream = Hex("#FFF3C9");
    /// <summary>
    /// Centre of the star, from which the rays, the spots and the colour gradient are measured.
    /// Moving it shifts them together, but not the Face, which has its own position.
    /// </summary>
    private static readonly Vector3 Middle = new(0, 0.655f, 0);

    public static Figure Build(Vector3 cloth)
    {
        var body = new Body { Arm = Gold, Hand = Tip, Leg = Gold, Shoe = cloth, Sole = Cream, HandRadius = 0.046f };
        // Puts the tail bone at the back of the neck instead of the hip. The cape's curves start
        // right there, at y 0.35 and z -0.10, so the cape swings from its upper edge.
        var figure = body.Build(tail: new(Bone.Chest, new(0, 0.35f, -0.09f)));
        AddClothes(figure, cloth);
        AddStar(figure);
        figure.Face = new(new(0, 0.610f, 0), 0.290f, 0.29f);
        return figure;
    }

    private static void AddClothes(Figure figure, Vector3 cloth)
    {
        figure.Start("suit", Cream, gloss: 0.6f, paint: point => point.Y > 0.215f ? Cream : cloth, print: new(0, 0.186f, 0.042f));
        figure.Ball(Bone.Chest, new(0, 0.285f, 0), new(0.108f, 0.105f, 0.095f), 0.05f);
        figure.Ball(Bone.Pelvis, new(0, 0.185f, 0), new(0.132f, 0.084f, 0.114f), 0.06f);
        foreach (var side in Body.Sides)
            figure.Cone(Body.Legs(side), new(side * 0.070f, 0.165f, 0), new(side * 0.077f, 0.120f, 0), 0.070f, 0.074f, 0.035f);

        figure.Start("collar", cloth, gloss: 0.7f);
        figure.Ring(Bone.Chest, new(0, 0.360f, 0.005f), 0.090f, 0.036f, 0.02f, new(8, 0, 0), new(1.1f, 1, 1));
        figure.Start("cape", cloth, gloss: 0.7f);
        // The folds start 0.05 apart and end 0.17 apart, so the cape fans out, and they are thick
        // enough to overlap into one cloth.
        foreach (var fold in (int[])[-1, 0, 1])
            figure.Curve(Bone.Tail, new(fold * 0.05f, 0.35f, -0.10f), new(fold * 0.11f, 0.27f, -0.18f), new(fold * 0.17f, 0.13f, -0.21f),
                0.040f, 0.062f, 0.050f, 0.05f);
        figure.Start("bow", Tip, gloss: 0.8f);
        foreach (var side in Body.Sides)
            figure.Ball(Bone.Chest, new(side * 0.044f, 0.345f, 0.112f), new(0.042f, 0.032f, 0.022f), 0.01f, new(0, 0, side * 14));
        figure.Ball(Bone.Chest, new(0, 0.345f, 0.120f), new(0.020f, 0.022f, 0.020f), 0.01f);
    }

    /// <summary>
    /// Adds two rays at the sides and two beside the chin. The ray at the top is part of the hair, since hats replace it.
    /// </summary>
    private static void AddStar(Figure figure)
    {
        figure.Start("head", Gold, gloss: 0.8f, face: true, paint: Skin);
        figure.Ball(Bone.Head, Middle + new Vector3(0, -0.015f, 0), new(0.266f, 0.226f, 0.240f), 0.06f);
        // Angles count from the positive x axis towards the top: 166 is 180 - 14 and 226 is 180 +
        // 46, so the rays mirror each other. The side rays hang on the ear bones and can move
        // apart from the head, while the lower two are fixed to it.
        foreach (var (turn, length, bone) in new[]
        {
            (14f, 0.350f, Body.Ears(1)), (166f, 0.350f, Body.Ears(-1)), (-46f, 0.350f, Bone.Head), (226f, 0.350f, Bone.Head),
        })
        {
            // Begins 0.13 from the middle, well inside the head's ball, so that ray and head blend
            // without a seam.
            figure.Cone(bone, Middle + Way(turn) * 0.13f, Middle + Way(turn) * length, 0.138f, 0.050f, 0.09f);
        }
        figure.Start("top ray", Gold, gloss: 0.8f, paint: Skin);
        figure.Curve(Bone.Hair, Middle + new Vector3(0, 0.135f, 0), Middle + new Vector3(-0.030f, 0.31f, 0), Middle + new Vector3(0.060f, 0.400f, 0.010f),
            0.165f, 0.092f, 0.040f);
    }

    private static Vector3 Way(float degrees)
    {
        var (sin, cos) = MathF.SinCos(float.DegreesToRadians(degrees));
        return new(cos, sin, 0);
    }

    /// <summary>Gold, redder towards the tips, with a row of pale spots along each ray.</summary>
    private static Vector3 Skin(Vector3 point)
    {
        var away = new Vector2(point.X - Middle.X, point.Y - Middle.Y);
        // The four angles from AddStar plus 90 for the top ray. An angle changed there needs the
        // same change here, or the spots leave the ray.
        foreach (var turn in (float[])[90, 14, 166, -46, 226])
            for (var i = 0; i < 3; i++)
            {
                // The spots lie 0.262, 0.312 and 0.362 from the middle and shrink outwards, with
                // radii 0.021, 0.017 and 0.013. Depth is ignored, so they appear on the back as
                // well.
                var place = Way(turn) * (0.262f + 0.050f * i);
                if (Vector2.Distance(away, new(place.X, place.Y)) < 0.021f - 0.004f * i)
                    return Cream;
            }
        return Mix(Gold, Tip, Step(0.28f, 0.46f, away.Length()));
    }
}
