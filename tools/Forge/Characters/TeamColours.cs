using System.Numerics;
using Kiv.Forge.Drawing;

namespace Kiv.Forge.Characters;

/// <summary>The colours of the teams, by their index.</summary>
internal static class TeamColours
{
    public static IReadOnlyList<Vector3> All { get; } =
        [.. Enum.GetValues<Team>().Select(team => team.Color()).Select(colour => new Vector3(colour.Red, colour.Green, colour.Blue) / 255)];
}
