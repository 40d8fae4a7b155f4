using System.Numerics;
using Kiv.Forge.Characters;
using Kiv.Forge.Characters.Cast;
using Kiv.Forge.Characters.Creatures;
using Kiv.Forge.Characters.Models;
using Kiv.Forge.Characters.Solids;
using static Kiv.Forge.Characters.Solids.Colours;

namespace Kiv.Forge.Monsters;

/// <summary>The creatures of Monster Mode.</summary>
internal static class MonsterForge
{
    private static readonly Creature[] All =
    [
        new("monsters", "gloop", Gloop, new()
        {
            Eye = new(24, 30), EyePlace = new(52, 122), Iris = "#B02E8F", PaleIris = "#FFD98A", Brow = "#4B2C86", BrowWidth = 10, Cheek = "#FF7EB6",
            Mouth = 174, MouthSize = 1.5f,
        }),
    ];

    [Forge("monsters", "tools/Forge/Characters", "src/Engine/Meshes")]
    private static void Make(ForgeContext context) => Parallel.ForEach(All, monster =>
    {
        ModelForge.Save(context, monster.Folder, monster.Name, new FigureModel(monster.Build, monster.Face).Make(null, 6000, 1500));
        ModelForge.SaveFace(context, monster.Folder, monster.Name, monster.Face);
    });

    /// <summary>A blob of ink with two horns.</summary>
    private static Figure Gloop(Vector3 cloth)
    {
        var (dark, light) = (Hex("#7C55E0"), Hex("#BDA0FF"));
        var figure = new Frame { Hips = 0.1f, Neck = new(0, 0.2f, 0), Wing = new(0.24f, 0.22f, 0) }.Build();
        figure.Start("body", dark, gloss: 1, face: true, paint: point => Mix(dark, light, Step(0.05f, 0.5f, point.Y)));
        figure.Ball(Bone.Pelvis, new(0, 0.13f, 0), new(0.31f, 0.13f, 0.28f));
        figure.Ball(Bone.Head, new(0, 0.29f, 0), new(0.26f, 0.23f, 0.24f), 0.1f);
        figure.Curve(Bone.Hair, new(0, 0.48f, 0), new(0, 0.62f, -0.02f), new(0.06f, 0.63f, -0.07f), 0.07f, 0.04f, 0.015f, 0.06f);
        foreach (var side in Body.Sides)
        {
            figure.Start("arm", Mix(dark, light, 0.3f), gloss: 1);
            figure.Ball(Body.Ears(side), new(side * 0.31f, 0.21f, 0.04f), new(0.08f, 0.05f, 0.055f), 0.02f, new(0, 0, side * -20));
            figure.Start("horn", Hex("#FFF3DC"), gloss: 0.8f);
            figure.Cone(Bone.Head, new(side * 0.15f, 0.46f, 0.03f), new(side * 0.21f, 0.57f, 0.04f), 0.048f, 0.014f);
        }
        figure.Face = new(new(0, 0.29f, 0), 0.25f, 0.26f);
        return figure;
    }
}
