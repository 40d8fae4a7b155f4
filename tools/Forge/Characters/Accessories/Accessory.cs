using System.Numerics;
using Kiv.Forge.Characters.Creatures;
using Kiv.Forge.Characters.Faces;
using Kiv.Forge.Characters.Solids;

namespace Kiv.Forge.Characters.Accessories;

/// <summary>A thing that any character can wear. Its solids count from the place it hangs on: crown, eyes, back or hand.</summary>
/// <param name="Name">FileName of its row in the part table.</param>
/// <param name="IsBehind">Worn on the back: its picture shows it from there.</param>
public sealed record Accessory(string Name, Func<Vector3, Figure> Build, bool IsBehind = false)
{
    /// <summary>The item id of the first one; the others follow in their order.</summary>
    public const int FirstItem = 120001;

    public static FaceStyle NoFace { get; } = new() { Eye = new(1, 1), EyePlace = new(0, 128), Iris = "#000000", PaleIris = "#000000", Cheek = "#000000" };

    public static IReadOnlyList<Accessory> All { get; } =
    [
        new("party_hat", Hats.PartyHat), new("crown", Hats.Crown), new("beanie", Hats.Beanie), new("flowers", Hats.Flowers), new("chick", Hats.Chick),
        new("sunglasses", Glasses.Round), new("star_glasses", Glasses.Stars), new("goggles", Glasses.Goggles),
        new("wings", Backs.Wings), new("backpack", Backs.Backpack, IsBehind: true), new("balloons", Backs.Balloons),
        new("halo", Hats.Halo), new("lollipop", Hats.Lollipop),
        new("sun_hat", Hats.SunHat), new("duck_ring", Backs.DuckRing),
    ];

    internal static Figure New() => new Frame().Build();
}
