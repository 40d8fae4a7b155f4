/*
 * Finds which bones move a surface point, and blends two such results for points in between. At
 * measures the distance from the point to the solid's added shapes and turns it into a strength
 * for each bone, while Lerp adds up the shares of two pulls. Both collect strengths in a table
 * indexed by bone and let Strongest reduce it to four.
 */
using System.Numerics;
using Kiv.Forge.Characters.Solids;

namespace Kiv.Forge.Characters.Surfaces;

/// <summary>How strongly up to four bones move a point. The strengths add up to 1, and the largest comes first.</summary>
public readonly record struct BonePull(int A, int B, int C, int D, Vector4 Strength)
{
    // Shapes whose surface is farther than this from the point don't influence it.
    private const float Softness = 0.05f;

    /// <summary>
    /// Bone values are used as indices into tables of this length, so they must run from 0 without
    /// gaps.
    /// </summary>
    private static readonly int BoneCount = Enum.GetValues<Bone>().Length;

    public static BonePull At(Solid solid, Vector3 point)
    {
        Span<float> strengths = stackalloc float[BoneCount];
        var nearest = float.MaxValue;
        foreach (var shape in solid.Shapes)
            if (!shape.Carves)
                nearest = MathF.Min(nearest, shape.Distance(point));
        foreach (var shape in solid.Shapes)
        {
            if (shape.Carves)
                continue;
            // The nearest shape gets 1. A shape 0.025 farther away gets 0.5, squared to 0.25, so
            // after scaling the two bones have 0.8 and 0.2.
            var near = MathF.Max(1 - (shape.Distance(point) - nearest) / Softness, 0);
            // Shapes of the same bone don't add up, or a bone made of many shapes would pull
            // harder.
            strengths[(int)shape.Bone] = MathF.Max(strengths[(int)shape.Bone], near * near);
        }
        return Strongest(strengths);
    }

    public static BonePull Lerp(in BonePull a, in BonePull b, float share)
    {
        if (a == b)
            return a;
        Span<float> strengths = stackalloc float[BoneCount];
        a.AddTo(strengths, 1 - share);
        b.AddTo(strengths, share);
        return Strongest(strengths);
    }

    private void AddTo(Span<float> strengths, float share)
    {
        strengths[A] += Strength.X * share;
        strengths[B] += Strength.Y * share;
        strengths[C] += Strength.Z * share;
        strengths[D] += Strength.W * share;
    }

    private static BonePull Strongest(Span<float> strengths)
    {
        Span<int> bones = stackalloc int[4];
        var strength = Vector4.Zero;
        for (var i = 0; i < 4; i++)
        {
            var best = 0;
            for (var bone = 1; bone < strengths.Length; bone++)
                if (strengths[bone] > strengths[best])
                    best = bone;
            strength[i] = strengths[best];
            // Unused places repeat the strongest bone with strength 0, so they stay valid indices
            // and change nothing.
            bones[i] = strengths[best] > 0 ? best : bones[0];
            strengths[best] = 0;
        }
        return new(bones[0], bones[1], bones[2], bones[3], strength / Vector4.Dot(strength, Vector4.One));
    }
}
