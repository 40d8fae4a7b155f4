/*
 * Adds small decorations to a Figure. Start opens a new solid with its colour and gloss, and the
 * Ball, Cone or Box calls after it shape that solid, so the order of calls matters. CutBelow
 * carves from the last solid only and must follow directly on the part it should cut. After Bow or
 * Blossom that part is just the bead in the middle, because both finish with Bead.
 */
using System.Numerics;
using Kiv.Forge.Characters.Cast;
using Kiv.Forge.Characters.Solids;
using static Kiv.Forge.Wardrobe.Tailoring.Dyes;

namespace Kiv.Forge.Wardrobe.Tailoring;

/// <summary>Small parts that many clothes have. All of them face the front.</summary>
internal static class Trimmings
{
    /// <summary>Adds a solid that consists of one ball.</summary>
    public static void Bead(this Figure figure, Bone bone, Vector3 colour, Vector3 centre, Vector3 radii, float gloss = 0.8f, Vector3 turn = default)
    {
        figure.Start("bead", colour, gloss);
        figure.Ball(bone, centre, radii, 0.01f, turn);
    }

    /// <summary>Adds a solid that consists of one rod.</summary>
    public static void Rod(this Figure figure, Bone bone, Vector3 colour, Vector3 from, Vector3 to, float fromRadius, float toRadius)
    {
        figure.Start("rod", colour, gloss: 0.7f);
        figure.Cone(bone, from, to, fromRadius, toRadius, 0.01f);
    }

    /// <summary>Cuts off everything below this height from the last solid.</summary>
    public static void CutBelow(this Figure figure, float height, Bone bone = Bone.Root) =>
        figure.Box(bone, new(0, height - 0.25f, 0), new(0.6f, 0.25f, 0.6f), 0.01f, 0.02f, carve: true);

    public static void Bow(this Figure figure, Bone bone, Vector3 colour, Vector3 centre, float size, float tilt = 0)
    {
        // The tilt is in degrees. The same angle places the loops and turns them, so they stay in
        // line with the bow: at 90 degrees they lie above and below the knot.
        var (sin, cos) = MathF.SinCos(float.DegreesToRadians(tilt));
        figure.Start("bow", colour, gloss: 0.7f);
        foreach (var side in Body.Sides)
            figure.Ball(bone, centre + new Vector3(cos, sin, 0) * side * size, new Vector3(0.95f, 0.78f, 0.5f) * size, 0.01f, new(0, 0, tilt));
        // The knot sits forward by 0.35 of the size, so that it stands out between the loops.
        figure.Bead(bone, colour, centre + new Vector3(0, 0, size * 0.35f), new(size * 0.48f));
    }

    public static void Blossom(this Figure figure, Bone bone, Vector3 colour, Vector3 centre, float size)
    {
        figure.Start("petals", colour, gloss: 0.6f);
        // Round starts at angle 0, where the sine is 0 and the cosine 1. With the sine as x, the
        // first petal points straight up and the others follow 72 degrees apart.
        foreach (var (sin, cos) in Round(5))
            figure.Ball(bone, centre + new Vector3(sin, cos, 0) * size * 0.62f, new Vector3(0.48f, 0.48f, 0.36f) * size, 0.008f);
        // A solid of its own, because the middle has another colour than the petals.
        figure.Bead(bone, Sun, centre + new Vector3(0, 0, size * 0.3f), new(size * 0.38f));
    }

    public static void Star(this Figure figure, Bone bone, Vector3 colour, Vector3 centre, float size)
    {
        figure.Start("star", colour, gloss: 1);
        // Five cones share the centre and narrow from 0.42 to 0.18 of the size, which blends them
        // into a star with blunt tips.
        foreach (var (sin, cos) in Round(5))
            figure.Cone(bone, centre, centre + new Vector3(sin, cos, 0) * size, size * 0.42f, size * 0.18f, 0.01f);
    }

    /// <summary>Adds a shiny button as an eye.</summary>
    public static void Eye(this Figure figure, Bone bone, Vector3 centre, float size)
    {
        // The highlight is painted, not modelled, and is found by x and y alone. For a size of
        // 0.05 it is a circle of radius 0.018, placed 0.015 towards negative x and 0.02 above the
        // centre.
        figure.Start("eye", Ink, gloss: 0.2f, paint: point =>
            InOval(point, centre.X - size * 0.3f, centre.Y + size * 0.4f, size * 0.36f, size * 0.36f) ? Vector3.One : Ink);
        figure.Ball(bone, centre, new Vector3(0.9f, 1.1f, 0.7f) * size, 0.01f);
    }
}
