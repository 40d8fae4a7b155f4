/*
 * Lists the heads and bodies that can be worn, and turns each into a model and an item icon. An
 * entry's Build makes the figure for a given cloth colour: the model maker receives the function
 * itself, while the icon uses InOwnColour, which calls it with the colour of the entry's team.
 * Heads and bodies are handled in two parallel loops, with one extra hood, made from a whole
 * character, saved between them.
 */
using System.Numerics;
using Kiv.Forge.Characters;
using Kiv.Forge.Characters.Cast;
using Kiv.Forge.Characters.Faces;
using Kiv.Forge.Characters.Models;
using Kiv.Forge.Characters.Motion;
using Kiv.Forge.Characters.Pictures;
using Kiv.Forge.Characters.Solids;
using Kiv.Forge.Wardrobe.Tailoring;

namespace Kiv.Forge.Wardrobe.Costumes;

/// <summary>A head or body that replaces the character's own.</summary>
/// <param name="Team">The team whose colour its icon shows.</param>
internal sealed record Costume(int Item, string Name, Func<Vector3, Figure> Build, int Team)
{
    /// <summary>
    /// Build must work for any cloth colour, and Team must be a valid index into TeamColours.All.
    /// </summary>
    private static readonly Costume[] Heads =
    [
        new(120101, "frog_hood", Hoods.Frog, 0), new(120102, "shark_hood", Hoods.Shark, 5), new(120103, "bunny_hood", Hoods.Bunny, 1),
        new(120104, "dragon_hood", Hoods.Dragon, 5), new(120105, "space_helmet", Hoods.Helmet, 0),
    ];

    private static readonly Costume[] Bodies =
    [
        new(120201, "frog_suit", Suits.Frog, 0), new(120202, "shark_suit", Suits.Shark, 5), new(120203, "bunny_suit", Suits.Bunny, 1),
        new(120204, "dragon_suit", Suits.Dragon, 5), new(120205, "space_suit", Suits.Space, 0),
        new(120206, "hula_skirt", Gowns.Hula, 0), new(120207, "tutu", Gowns.Tutu, 4), new(900102, "imp_suit", Suits.Imp, 4),
        new(900202, "angel_robe", Gowns.Robe, 1), new(900302, "long_coat", Gowns.Coat, 0), new(900402, "merchant_vest", Gowns.Merchant, 4),
    ];

    [Forge("costumes", "tools/Forge/Characters", "tools/Forge/Wardrobe/Tailoring", "tools/Forge/Wardrobe/Decals.cs", "tools/Forge/Drawing",
        "src/Engine/Meshes", "content/tables/json/characterpart.json")]
    private static void Make(ForgeContext context)
    {
        var model = Character.All[0];
        // Made once, before the loops, and shared by all icons.
        var face = new FaceImage(model.Face, 256);
        Parallel.ForEach(Heads, head =>
        {
            var hood = new FigureModel(head.Build, FaceStyle.None);
            ModelForge.Save(context, "characters", head.Name, hood.Make(FigurePart.Head, 10000, 1700));
            // Headwear goes into a second model with the suffix _top. A hood without any gets no
            // such file, rather than an empty one.
            if (head.InOwnColour().Solids.Any(solid => solid.IsHeadwear))
                ModelForge.Save(context, "characters", $"{head.Name}_top", hood.Make(FigurePart.Hair, 10000, 1700));
            var wearer = model.Build(model.Cloth);
            // A hood has no face of its own, so the icon borrows the solids with a face from the
            // first character and puts the hood around them.
            var worn = wearer.With([.. wearer.Solids.Where(solid => solid.HasFace), .. head.InOwnColour().Solids]);
            ItemIcon.Write(context, head.Item, new FigurePainter(worn, face) { Decals = Decals.On(head.Item) }, new(), yaw: -16, pitch: 8);
        });
        // The hood that hunters wear in tag.
        ModelForge.Save(context, "characters", "crab_hood", new FigureModel(CrabWithoutFace, FaceStyle.None).Make(FigurePart.Head, 24000, 4000));
        Parallel.ForEach(Bodies, body =>
        {
            ModelForge.Save(context, "characters", body.Name, new FigureModel(body.Build, FaceStyle.None).Make(null, 10000, 1700));
            // Opposite angles lift both arms away from the body, so that they don't hide its sides
            // in the icon.
            var pose = new Pose().Turn(Bone.ArmLeft, 0, 0, 24).Turn(Bone.ArmRight, 0, 0, -24);
            var painter = new FigurePainter(body.InOwnColour(), face, body.Team, cell: 0.01f) { Decals = Decals.On(body.Item) };
            ItemIcon.Write(context, body.Item, painter, pose, yaw: -26, pitch: 8);
        });
    }

    /// <summary>
    /// Drops the solids that carry the face, so that the wearer's own face can take their place in
    /// the hood.
    /// </summary>
    private static Figure CrabWithoutFace(Vector3 cloth)
    {
        var crab = Crab.Build(cloth);
        return crab.With(crab.Solids.Where(solid => !solid.HasFace));
    }

    private Figure InOwnColour() => Build(TeamColours.All[Team]);
}
