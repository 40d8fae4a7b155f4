/*
 * Lists the monsters with their name, builder and face, and makes their files from that table.
 * Make handles the entries in parallel and writes a model, a face and a portrait for each, while
 * DrawSheet puts the portraits on one picture for a quick look. Both get the portraits from
 * DrawPortrait, which looks a monster up by name and builds a new figure at each call.
 */
using Kiv.Forge.Characters;
using Kiv.Forge.Characters.Faces;
using Kiv.Forge.Characters.Models;
using Kiv.Forge.Characters.Pictures;
using Kiv.Forge.Characters.Solids;
using SkiaSharp;

namespace Kiv.Forge.Monsters;

/// <summary>The monsters of Monster Mode, in the order of their rows in the model table.</summary>
internal static class MonsterForge
{
    /// <summary>
    /// The base of the other styles, so a change here also reaches those that don't override the
    /// value. Static fields are set from top to bottom, so this must stay above Sweet and Fiery,
    /// and all three above the table.
    /// </summary>
    private static readonly FaceStyle Cheeky = new()
    {
        Eye = new(25, 31), EyePlace = new(54, 116), Iris = "#3A3A8F", PaleIris = "#A8ECFF", Brow = "#3A2A66", BrowWidth = 9, Cheek = "#FF7EB6",
        Mouth = 174, MouthSize = 1.4f,
    };

    private static readonly FaceStyle Sweet = Cheeky with { BrowWidth = 0, Iris = "#8F2E6B", PaleIris = "#FFC8E6" };
    private static readonly FaceStyle Fiery = Cheeky with { Iris = "#8F3A1E", PaleIris = "#FFD98A", Cheek = "#FF5A6B" };

    /// <summary>
    /// A name is both the key for DrawPortrait and part of the file names, so it must be unique: a
    /// second entry with the same name would get the portrait of the first. Keep the order in step
    /// with the model table.
    /// </summary>
    private static readonly (string Name, Func<Figure> Build, FaceStyle Face)[] All =
    [
        ("blip", Shallows.Blip, Cheeky), ("big_blip", Shallows.BigBlip, Cheeky with { Lid = 0.25f, MouthSize = 1.8f }), ("pinch", Shallows.Pinch, Fiery),
        ("bobbin", Shallows.Bobbin, Sweet), ("squirt", Shallows.Squirt, Fiery), ("lily", Shallows.Lily, Sweet with { EyePlace = new(76, 88), MouthSize = 2 }),
        ("king_pinch", Shallows.KingPinch, Fiery with { BrowWidth = 14, Brow = "#FFF3DC", EyePlace = new(54, 104), Mouth = 196 }),
        ("big_huff", Shallows.BigHuff, Cheeky with { MouthSize = 0.9f }), ("big_huff_2", Shallows.PricklyHuff, Fiery with { BrowWidth = 14, Lid = 0.2f }),
        ("dart", Harbour.Dart, Cheeky with { Lid = 0.2f, EyePlace = new(62, 108), Mouth = 0 }), ("coco", Harbour.Coco, Fiery with { HasCatMouth = true }),
        ("pearlie", Harbour.Pearlie, Sweet with { HasLashes = true }), ("flit", Harbour.Flit, Cheeky),
        ("tickle", Harbour.Tickle, Sweet with { MouthSize = 1.9f }),
        ("captain_gull", Harbour.CaptainGull, Cheeky with { BrowWidth = 13, Lid = 0.2f, Mouth = 0 }),
        ("old_barnacle", Harbour.OldBarnacle, Fiery with { Brow = "#FFFFFF", BrowWidth = 17, Lid = 0.35f }),
        ("smudge", Reef.Smudge, Sweet with { Lid = 0.3f }), ("glim", Reef.Glim, Fiery with { MouthSize = 2 }), ("roe", Reef.Roe, Sweet with { MouthSize = 1 }),
        ("zigzag", Reef.Zigzag, Fiery with { Lid = 0.2f, MouthSize = 2 }), ("queen_coralie", Reef.QueenCoralie, Sweet with { HasLashes = true, Lid = 0.25f }),
        ("queen_coralie_2", Reef.FuriousCoralie, Fiery with { HasLashes = true, BrowWidth = 12 }), ("goldie", Shallows.Goldie, Sweet),
    ];

    /// <summary>
    /// Entries run at the same time and share only the context and the table, so a builder must not
    /// change anything static.
    /// </summary>
    [Forge("monsters", "tools/Forge/Characters", "tools/Forge/Wardrobe/Tailoring", "src/Engine/Meshes")]
    private static void Make(ForgeContext context) => Parallel.ForEach(All, monster =>
    {
        ModelForge.Save(context, "monsters", monster.Name, new FigureModel(_ => monster.Build(), monster.Face).Make(null, 6000, 2000));
        ModelForge.SaveFace(context, "monsters", monster.Name, monster.Face);
        // Builds the figure anew instead of sharing the one in the model. The bitmap is released
        // once it has been written.
        using var portrait = DrawPortrait(monster.Name);
        context.WritePng($"monstermode/portraits/{monster.Name}.png", portrait);
    });

    [Sheet("monsters")]
    private static void DrawSheet(ForgeContext context)
    {
        // Six columns and four rows give 24 places, and the table has 23 entries. From the 25th
        // on, pictures would land below the sheet, so add a row first.
        using var sheet = new SKBitmap(6 * 224, 4 * 224);
        using var canvas = new SKCanvas(sheet);
        canvas.Clear(SKColor.Parse("#FCECCB"));
        // Portraits are drawn in parallel, but AsOrdered returns them in the order of the table,
        // and this thread alone paints the sheet. Entry 22 goes to column 4 and row 3, at (896,
        // 672).
        foreach (var (i, picture) in All.AsParallel().AsOrdered().Select(monster => DrawPortrait(monster.Name)).Index())
            canvas.DrawBitmap(picture, i % 6 * 224, i / 6 * 224, SKSamplingOptions.Default);
        context.WritePng("monsters.png", sheet);
    }

    public static SKBitmap DrawPortrait(string name)
    {
        // Throws if no monster has this name.
        var (_, build, face) = All.First(monster => monster.Name == name);
        // The size of 224 is also the size of a place on the sheet, so change both together.
        return new FigurePainter(build(), new FaceImage(face, 256)).Draw(new(), Expression.Neutral,
            new() { Width = 224, Height = 224, Scale = 200, Centre = new(0, 0.34f), Yaw = -18, Pitch = 12, LiveLight = true, Samples = 2 });
    }
}
