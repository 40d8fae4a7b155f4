using System.Numerics;
using Kiv.Forge.Characters.Solids;

namespace Kiv.Forge.Characters.Surfaces;

/// <summary>A point on a solid in the resting pose.</summary>
public record struct SurfacePoint(Vector3 Position, Vector3 Normal)
{
    public BonePull Pull;

    /// <summary>1 on a free surface, and 0 deep in a corner.</summary>
    public float Open;

    /// <summary>1 if the sky is visible, and 0 in full shadow.</summary>
    public float Sky;

    /// <summary>Whether the point is inside another solid, where it can't be seen.</summary>
    public bool Buried;

    public static SurfacePoint Lerp(in SurfacePoint a, in SurfacePoint b, float share) =>
        new(Vector3.Lerp(a.Position, b.Position, share), Vector3.Normalize(Vector3.Lerp(a.Normal, b.Normal, share)))
        {
            Pull = BonePull.Lerp(a.Pull, b.Pull, share),
            Open = Colours.Mix(a.Open, b.Open, share),
            Sky = Colours.Mix(a.Sky, b.Sky, share),
            Buried = a.Buried && b.Buried,
        };
}

/// <summary>The triangles of one solid. Seen from outside, their corners go counter-clockwise.</summary>
public sealed record Surface(Solid Solid, List<SurfacePoint> Points, List<int> Triangles);
