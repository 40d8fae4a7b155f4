using System.Numerics;
using Kiv.Forge.Characters.Solids;
using Kiv.Forge.Characters.Surfaces;

namespace Kiv.Forge.Characters.Models;

/// <summary>A vertex of a model, before it is converted to the game's format.</summary>
/// <param name="Colour">Its own colour, and how far the team's takes its place.</param>
/// <param name="Picture">The place of the picture sheet that shows there.</param>
public readonly record struct Corner(SurfacePoint Point, Vector4 Colour, Vector2? Picture)
{
    public static Corner Lerp(in Corner a, in Corner b, float share) =>
        new(SurfacePoint.Lerp(a.Point, b.Point, share), Vector4.Lerp(a.Colour, b.Colour, share), null);
}

/// <summary>Triangles of one solid with their colours.</summary>
public sealed record ColouredSurface(Solid Solid, List<Corner> Corners, List<int> Triangles);
