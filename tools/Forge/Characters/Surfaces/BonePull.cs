using System.Numerics;
using Kiv.Forge.Characters.Solids;

namespace Kiv.Forge.Characters.Surfaces;

/// <summary>Up to four bones and how strongly each pulls; the strengths add up to 1, the strongest comes first.</summary>
public readonly record struct BonePull(int A, int B, int C, int D, Vector4 Strength)
{
    // Shapes whose surface lies farther from the point than this leave it alone.
    private const float Softness = 0.05f;

    public static BonePull At(Solid solid, Vector3 point)
    {
        var distances = solid.Shapes.Where(shape => !shape.Carves).Select(shape => (shape.Bone, Distance: shape.Distance(point))).ToList();
        var nearest = distances.Min(one => one.Distance);
        Span<float> strengths = stackalloc float[Enum.GetValues<Bone>().Length];
        foreach (var (bone, distance) in distances)
        {
            var near = MathF.Max(1 - (distance - nearest) / Softness, 0);
            strengths[(int)bone] = MathF.Max(strengths[(int)bone], near * near);
        }
        return Strongest(strengths);
    }

    public static BonePull Lerp(in BonePull a, in BonePull b, float share)
    {
        if (a == b)
            return a;
        Span<float> strengths = stackalloc float[Enum.GetValues<Bone>().Length];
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
            bones[i] = strengths[best] > 0 ? best : bones[0];
            strengths[best] = 0;
        }
        return new(bones[0], bones[1], bones[2], bones[3], strength / Vector4.Dot(strength, Vector4.One));
    }
}
