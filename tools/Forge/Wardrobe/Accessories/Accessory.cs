using System.Numerics;
using Kiv.Forge.Characters;
using Kiv.Forge.Characters.Creatures;
using Kiv.Forge.Characters.Faces;
using Kiv.Forge.Characters.Models;
using Kiv.Forge.Characters.Motion;
using Kiv.Forge.Characters.Pictures;
using Kiv.Forge.Characters.Solids;
using Kiv.Forge.Wardrobe.Tailoring;

namespace Kiv.Forge.Wardrobe.Accessories;

/// <summary>
/// A thing that any character can wear. Its solids are placed relative to the point where it is attached: crown, eyes, back or hand.
/// </summary>
/// <param name="Name">FileName in its row of the part table.</param>
/// <param name="Team">The team whose colour it has, on every character and in its icon.</param>
/// <param name="Yaw">How many degrees it is turned in its icon.</param>
internal sealed record Accessory(int Item, string Name, Func<Vector3, Figure> Build, int Team = 0, float Yaw = -20)
{
    private const float Behind = 160;

    /// <summary>Turns a weapon for its icon, since a weapon in a resting hand points down.</summary>
    private static readonly Pose Aimed = new Pose().Turn(Bone.Root, -105);

    private static readonly Pose WingsUp = new Pose().Turn(Bone.EarLeft, 0, 0, 38).Turn(Bone.EarRight, 0, 0, -38);

    private static readonly Accessory[] All =
    [
        new(120001, "party_hat", Hats.PartyHat), new(120002, "crown", Hats.Crown, 1), new(120003, "beanie", Hats.Beanie),
        new(120004, "flowers", Hats.Flowers, 7), new(120005, "chick", Hats.Chick, 4), new(120014, "sun_hat", Hats.SunHat, 5),
        new(120016, "propeller_cap", Caps.Propeller), new(120017, "pirate_hat", Caps.Pirate), new(900103, "imp_horns", Caps.Horns),
        new(900203, "winged_circlet", Caps.Circlet, 1), new(900303, "slouch_hat", Caps.Slouch), new(900403, "turban", Caps.Turban, 4),

        new(120006, "sunglasses", Glasses.Round, 5), new(120007, "star_glasses", Glasses.Stars, 3), new(120008, "goggles", Glasses.Goggles, 6),
        new(120018, "funny_nose", Glasses.FunnyNose), new(120019, "bubble_gum", Glasses.BubbleGum),

        new(120009, "wings", Backs.Wings, 4), new(120010, "backpack", Backs.Backpack, 1, Behind), new(120011, "balloons", Backs.Balloons),
        new(120015, "duck_ring", Backs.DuckRing, Yaw: -40), new(120020, "jetpack", Packs.Rockets, 0, Behind),
        new(120021, "windup_key", Packs.Key, Yaw: 115), new(120022, "surfboard", Packs.Surfboard, 6, Behind),
        new(900105, "imp_wings", Packs.BatWings, Yaw: -10) { IconPose = WingsUp },
        new(900205, "angel_wings", Packs.Feathers, Yaw: -10) { IconPose = WingsUp },

        new(120013, "lollipop", Props.Lollipop, 7), new(120023, "lily_leaf", Props.LilyLeaf), new(120024, "carrot", Props.Carrot),
        new(120025, "pinwheel", Props.Pinwheel, 1), new(120026, "lantern", Props.Lantern), new(120027, "bubble_wand", Props.BubbleWand, 4),

        new(120012, "halo", Charms.Halo), new(123001, "rain_cloud", Charms.RainCloud, Yaw: -8),
        new(123002, "fish_school", Charms.Fish, Yaw: -12) { IconSolids = 3 },

        new(120901, "squirt_gun", Weapons.SquirtGun, Yaw: 70) { IconPose = Aimed },
        new(120902, "foam_blaster", Weapons.FoamBlaster, Yaw: 70) { IconPose = Aimed },
        new(120903, "watering_can", Weapons.WateringCan, Yaw: 70) { IconPose = Aimed },
    ];

    public Pose IconPose { get; init; } = new();

    /// <summary>The number of its solids that the icon shows.</summary>
    public int IconSolids { get; init; } = int.MaxValue;

    /// <summary>Creates an empty figure. It may have a root, a pair of wings (the ears) and one more part (the tail).</summary>
    /// <param name="wing">The point around which the left wing turns.</param>
    public static Figure New(Vector3 wing = default, Vector3 tail = default) => new Frame { Wing = wing, Tail = tail }.Build();

    [Forge("accessories", "tools/Forge/Characters", "tools/Forge/Wardrobe/Tailoring", "tools/Forge/Wardrobe/Decals.cs", "tools/Forge/Drawing",
        "src/Engine/Meshes", "content/tables/json/characterpart.json")]
    private static void Make(ForgeContext context) => Parallel.ForEach(All, accessory =>
    {
        Figure InOwnColour(Vector3 _) => accessory.Build(TeamColours.All[accessory.Team]);
        var model = new FigureModel(Decals.GetPart(accessory.Item).TakesTeam ? accessory.Build : InOwnColour, FaceStyle.None);
        ModelForge.Save(context, "accessories", accessory.Name, model.Make(null, 4000, 900));
        var figure = InOwnColour(default);
        var painter = new FigurePainter(figure.With(figure.Solids.Take(accessory.IconSolids)), new FaceImage(FaceStyle.None, 8), cell: 0.009f)
        {
            Decals = Decals.On(accessory.Item),
        };
        ItemIcon.Write(context, accessory.Item, painter, accessory.IconPose, accessory.Yaw, pitch: 14);
    });
}
