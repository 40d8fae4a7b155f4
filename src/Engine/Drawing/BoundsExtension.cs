using System.Numerics;
using Kiv.Common;
using Kiv.Engine.Scene;

namespace Kiv.Engine.Drawing;

/// <summary>Measures what objects draw. The boxes can be larger than what is seen, because renderers only estimate their size.</summary>
public static class BoundsExtension
{
    /// <summary>Returns the smallest box that contains both boxes.</summary>
    public static Bounds Merge(this Bounds self, Bounds other) => Bounds.Between(Vector3.Min(self.Min, other.Min), Vector3.Max(self.Max, other.Max));

    /// <summary>Returns the box around everything that the object and its descendants draw.</summary>
    public static Bounds GetRendererBounds(this SceneObject? self, bool includeInactive = false) => CalcBound(self?.FindAll<Renderer>(includeInactive));

    /// <summary>Returns the box around all renderers. Renderers without a known size are left out. Without any renderer the box is empty.</summary>
    public static Bounds CalcBound(IEnumerable<Renderer>? renderers)
    {
        Bounds? all = null;
        foreach (var renderer in renderers ?? [])
            if (renderer.Bounds is { } area)
                all = all?.Merge(BoxOf(renderer, area)) ?? BoxOf(renderer, area);
        return all ?? default;
    }

    private static Bounds BoxOf(Renderer renderer, Rect area)
    {
        var depth = renderer.Transform.World.M43;
        return Bounds.Between(new Vector3(area.Min, depth), new Vector3(area.Max, depth));
    }
}
