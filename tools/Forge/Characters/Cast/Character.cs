using System.Numerics;
using Kiv.Forge.Characters.Faces;
using Kiv.Forge.Characters.Solids;
using static Kiv.Forge.Characters.Solids.Colours;

namespace Kiv.Forge.Characters.Cast;

/// <summary>One of the characters that players choose from.</summary>
/// <param name="Cloth">What it wears while it belongs to no team.</param>
/// <param name="Build">Makes its solids with clothes of the given colour.</param>
public sealed record Character(int Id, string Name, Vector3 Cloth, Func<Vector3, Figure> Build, FaceStyle Face)
{
    public static IReadOnlyList<Character> All { get; } =
    [
        new(1, "tiko", Hex("#FF6B6B"), Tiko.Build, new()
        {
            Eye = new(24, 34), EyePlace = new(53, 131), Iris = "#3FBF6A", PaleIris = "#B6F27A",
            Brow = "#2E7A45", BrowWidth = 8, Cheek = "#FF7A6B", Mouth = 176,
        }),
        new(2, "twirla", Hex("#8E6BFF"), Twirla.Build, new()
        {
            Eye = new(25, 33), EyePlace = new(54, 131), Iris = "#8E6BFF", PaleIris = "#E9B8FF",
            Brow = "#F3B7D4", BrowWidth = 7, Cheek = "#E8564F", Mouth = 176, HasLashes = true,
        }),
        new(3, "olo", Hex("#1EC8C0"), Olo.Build, new()
        {
            Eye = new(22, 28), EyePlace = new(65, 134), Iris = "#E0567F", PaleIris = "#FFB2C6",
            Brow = "#D9627F", BrowWidth = 6, Cheek = "#FF7F9A", Mouth = 160, MouthSize = 1.25f,
        }),
        new(4, "pebble", Hex("#FF9F45"), Pebble.Build, new()
        {
            Eye = new(20, 27), EyePlace = new(60, 117), Iris = "#A8632B", PaleIris = "#FFC46B",
            Brow = "#7A4A26", BrowWidth = 9, Cheek = "#FF8A5C", Mouth = 172, HasCatMouth = true,
        }),
    ];
}
