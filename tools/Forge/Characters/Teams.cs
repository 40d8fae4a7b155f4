/*
 * Converts eight hex codes to vectors once. An entry's position is its team's index, so changing
 * the order gives teams other colours.
 */
using System.Numerics;

namespace Kiv.Forge.Characters;

/// <summary>The colours of the teams, by their index.</summary>
internal static class Teams
{
    public static IReadOnlyList<Vector3> Colours { get; } =
    [
        Solids.Colours.Hex("#FF5A5F"), Solids.Colours.Hex("#3D8BFF"), Solids.Colours.Hex("#35C46B"), Solids.Colours.Hex("#FFC52E"),
        Solids.Colours.Hex("#9B6BFF"), Solids.Colours.Hex("#FF8A3D"), Solids.Colours.Hex("#1EC8C0"), Solids.Colours.Hex("#FF7EB6"),
    ];
}
