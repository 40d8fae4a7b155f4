using System.Numerics;
using static Kiv.Forge.Characters.Solids.Colours;

namespace Kiv.Forge.Wardrobe.Tailoring;

/// <summary>Colours and patterns that many clothes share.</summary>
internal static class Dyes
{
    public static readonly Vector3 Cream = Hex("#FFF9EC");
    public static readonly Vector3 Sun = Hex("#FFD23F");
    public static readonly Vector3 Gold = Hex("#F2A11E");
    public static readonly Vector3 Orange = Hex("#FF8A3D");
    public static readonly Vector3 Coral = Hex("#FF6B6B");
    public static readonly Vector3 Rose = Hex("#FF9CC4");
    public static readonly Vector3 Grape = Hex("#8E6BFF");
    public static readonly Vector3 Water = Hex("#2FB7F0");
    public static readonly Vector3 Ice = Hex("#BDF0FF");
    public static readonly Vector3 Leaf = Hex("#5BD66B");
    public static readonly Vector3 DarkLeaf = Hex("#27A35C");
    public static readonly Vector3 Wood = Hex("#B98A54");
    public static readonly Vector3 Steel = Hex("#B8C4E0");
    public static readonly Vector3 Ink = Hex("#2B2350");
    public static readonly Vector3 Night = Hex("#454079");

    /// <summary>Whether the point lies in an oval, seen from the front or from behind.</summary>
    public static bool InOval(Vector3 point, float x, float y, float halfWidth, float halfHeight) =>
        new Vector2((point.X - x) / halfWidth, (point.Y - y) / halfHeight).Length() < 1;

    /// <summary>Whether the value is inside a band. Bands repeat at this distance, and each fills this share of it.</summary>
    public static bool InBand(float value, float distance, float share = 0.5f) => (value / distance + 100) % 1 < share;

    /// <summary>The sine and cosine of evenly spread angles. The first angle is 0, or a part of a step farther.</summary>
    public static IEnumerable<(float Sin, float Cos)> Round(int count, float shift = 0) =>
        Enumerable.Range(0, count).Select(i => MathF.SinCos((i + shift) * MathF.Tau / count));
}
