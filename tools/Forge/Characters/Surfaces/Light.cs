using System.Numerics;
using Kiv.Forge.Characters.Solids;

namespace Kiv.Forge.Characters.Surfaces;

/// <summary>Calculates how much light reaches a point of a figure.</summary>
public static class Light
{
    /// <summary>How open the surroundings of a point are: 1 on a free surface, and 0 deep in a corner.</summary>
    public static float Openness(ReadOnlySpan<Solid> solids, in SurfacePoint point)
    {
        var (blocked, total, weight) = (0f, 0f, 1f);
        for (var i = 1; i <= 5; i++)
        {
            var away = 0.012f * i * i;
            var distance = Distance(solids, point.Position + point.Normal * away);
            blocked += Math.Clamp((away - distance) / away, 0, 1) * weight;
            total += weight;
            weight *= 0.82f;
        }
        return 1 - blocked / total;
    }

    /// <summary>How much of the sky is visible from a point: 1 if nothing is above it. Shadows have soft edges.</summary>
    public static float Sky(ReadOnlySpan<Solid> solids, in SurfacePoint point)
    {
        var direction = Vector3.Normalize(point.Normal * 0.45f + new Vector3(0, 1, 0.25f));
        var (seen, along) = (1f, 0.03f);
        for (var i = 0; i < 9 && along <= 0.6f; i++)
        {
            var distance = Distance(solids, point.Position + point.Normal * 0.012f + direction * along);
            seen = MathF.Min(seen, Math.Clamp(0.5f + 0.5f * distance / (along * 0.42f), 0, 1));
            along += MathF.Max(0.025f, distance * 0.8f);
        }
        return seen;
    }

    // PERF: a distant solid is approximated by its bounding sphere.
    private static float Distance(ReadOnlySpan<Solid> solids, Vector3 point)
    {
        var nearest = float.MaxValue;
        foreach (var solid in solids)
        {
            var ball = Vector3.Distance(point, solid.Centre) - solid.Reach;
            if (ball < nearest)
                nearest = MathF.Min(nearest, ball > 0.35f ? ball : solid.Distance(point));
        }
        return nearest;
    }
}
