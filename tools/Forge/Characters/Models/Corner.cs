using System.Numerics;
using Kiv.Forge.Characters.Solids;
using Kiv.Forge.Characters.Surfaces;

namespace Kiv.Forge.Characters.Models;

/// <summary>A vertex of a model before it is converted to the game's format.</summary>
/// <param name="Colour">The vertex's own colour. The fourth value says how much the team's colour replaces it.</param>
/// <param name="Picture">The place on the picture sheet that is shown here.</param>
public readonly record struct Corner(SurfacePoint Point, Vector4 Colour, Vector2? Picture)
{
    public static Corner Lerp(in Corner a, in Corner b, float share) =>
        new(SurfacePoint.Lerp(a.Point, b.Point, share), Vector4.Lerp(a.Colour, b.Colour, share), null);
}

/// <summary>The triangles of one solid, with their colours.</summary>
public sealed record ColouredSurface(Solid Solid, List<Corner> Corners, List<int> Triangles);
