/*
 * Writes the characters' meshes, animations, face textures and pictures through a ForgeContext.
 * MakeModels and the first DrawPortraits are the entry points, marked with the Forge attribute,
 * and the other methods serve them. Models go from a FigureModel through Save to a fine and a
 * plain mesh file, and portraits go from a FigurePainter through DrawWhole to PNG files.
 * Characters, accessories and creatures are handled in parallel and share the context, so each has
 * to write to paths of its own.
 */
using Kiv.Engine.Meshes;
using Kiv.Forge.Characters.Accessories;
using Kiv.Forge.Characters.Cast;
using Kiv.Forge.Characters.Creatures;
using Kiv.Forge.Characters.Faces;
using Kiv.Forge.Characters.Models;
using Kiv.Forge.Characters.Motion;
using Kiv.Forge.Characters.Pictures;
using SkiaSharp;

namespace Kiv.Forge.Characters;

/// <summary>What the game gets of the characters.</summary>
internal static class Generators
{
    /// <summary>
    /// DrawWhole puts whole figures and silhouettes into the first folder, and heads into the
    /// second.
    /// </summary>
    private const string Slots = "ui/commons/characters/image/slice";
    private const string Match = "ui/jovscenes/ingame/image/slice";

    [Forge("characters", "src/Engine/Meshes", "src/Engine/Platform/Vertex.cs")]
    private static void MakeModels(ForgeContext context)
    {
        foreach (var (folder, recipes) in new[] { ("characters", Recipes.All), ("vehicles", CreatureRecipes.Rides), ("pets", CreatureRecipes.Pets) })
            foreach (var recipe in recipes)
                Write(context, $"models/{folder}/animations/{recipe.Name}{MeshClip.Extension}", recipe.ToClip().Write);
        using var shadow = DrawShadow();
        context.WritePng("models/characters/shadows/shadow_ui.png", shadow);
        context.WriteText("models/characters/shadows/shadow_ui.sprite", "density=128");
        Parallel.ForEach(Character.All, character =>
        {
            // One model serves all three parts, because its constructor sculpts the whole figure
            // and cuts its colour borders. Make then only picks out the part's surfaces. The
            // numbers of triangles are for the whole figure: a part with a quarter of them aims
            // for 6000 and 1000.
            var model = new FigureModel(character.Build, character.Face);
            // Fine ones for the lobby, where a character is ten times as large.
            foreach (var part in Enum.GetValues<FigurePart>())
                Save(context, "characters", $"{character.Name}_{part}".ToLowerInvariant(), model.Make(part, 24000, 4000));
            SaveFace(context, "characters", $"{character.Name}_head", character.Face);
        });
        // An accessory is made in one piece, since null selects every part, so it gets the full
        // 3000 and 900 triangles. It has no face texture to save.
        Parallel.ForEach(Accessory.All, accessory =>
            Save(context, "accessories", accessory.Name, new FigureModel(accessory.Build, Accessory.NoFace).Make(null, 3000, 900)));
        Parallel.ForEach(Creature.All, creature =>
        {
            // The seat is passed on to the model's rig, for creatures that carry a rider.
            Save(context, creature.Folder, creature.Name, new FigureModel(creature.Build, creature.Face, creature.Seat).Make(null, 9000, 3000));
            SaveFace(context, creature.Folder, creature.Name, creature.Face);
        });
    }

    private static void Save(ForgeContext context, string folder, string part, IReadOnlyList<SkinnedMesh> meshes)
    {
        // The order of the list decides the names: the first mesh is the fine one. Callers have to
        // ask for the larger number first, since Make simplifies each level from the one before
        // and can't bring back detail.
        Write(context, $"models/{folder}/parts/meshes/mesh_{part}_fine{SkinnedMesh.Extension}", meshes[0].Write);
        Write(context, $"models/{folder}/parts/meshes/mesh_{part}{SkinnedMesh.Extension}", meshes[1].Write);
    }

    private static void SaveFace(ForgeContext context, string folder, string part, FaceStyle style)
    {
        using var face = FaceSheet.Draw(style, 256);
        context.WritePng($"models/{folder}/parts/textures/tex_{part}.png", face);
    }

    [Forge("portraits")]
    private static void DrawPortraits(ForgeContext context)
    {
        Parallel.ForEach(Character.All, character => DrawPortraits(context, character));
        // The creature is chosen by its place in the list but the file name is fixed, so another
        // first creature would end up in pim.png.
        var pim = Creature.All[0];
        using var picture = new FigurePainter(pim.Build(default), new FaceImage(pim.Face, 512)).Draw(Poses.Stand, Expression.Neutral,
            new() { Width = 320, Height = 320, Scale = 480, Centre = new(0, 0.27f), Yaw = -18, Pitch = 8, LiveLight = true });
        context.WritePng("ui/commons/pets/image/slice/pim.png", picture);
    }

    private static void DrawPortraits(ForgeContext context, Character character)
    {
        var painter = new FigurePainter(character.Build(character.Cloth), new FaceImage(character.Face, 512));
        DrawWhole(context, painter, character.Name);
        // The index counts from 0, so the teams' pictures end in _0, _1 and so on. Only the figure
        // is built again for each colour.
        foreach (var (team, colour) in Teams.Colours.Index())
            DrawWhole(context, painter.In(character.Build(colour)), $"{character.Name}_{team}");
    }

    private static void DrawWhole(ForgeContext context, FigurePainter painter, string name)
    {
        using var whole = painter.Draw(Poses.Stand, Expression.Neutral,
            new() { Width = 320, Height = 360, Scale = 270, Centre = new(0, 0.58f), Yaw = -18, Pitch = 8, LiveLight = true, Samples = 2 });
        context.WritePng($"{Slots}/{name}.png", whole);
        using var head = painter.Draw(Poses.Stand, Expression.Neutral,
            new() { Width = 96, Height = 96, Scale = 112, Centre = new(0, 0.74f), Yaw = -8, Pitch = 8, LiveLight = true, Outline = 0.03f });
        context.WritePng($"{Match}/ingame_top_{name}.png", head);
        // An underscore marks a team's picture, which needs no silhouette because the colour
        // doesn't change the outline. A character whose own name had an underscore would get none
        // either.
        if (!name.Contains('_'))
            context.WritePng($"{Slots}/{name}_silhouette.png", Silhouette(whole));
    }

    /// <summary>A soft oval, as wide as a figure is high.</summary>
    private static SKBitmap DrawShadow()
    {
        var bitmap = new SKBitmap(128, 64);
        using var canvas = new SKCanvas(bitmap);
        using var paint = new SKPaint { IsAntialias = true };
        var colour = SKColor.Parse("#5546B8");
        // The opacity falls from 42% in the middle to 26% at 70% of the radius and to nothing at
        // the rim, so the circle has no visible edge.
        paint.Shader = SKShader.CreateRadialGradient(new(64, 64), 50, [colour.WithAlpha(107), colour.WithAlpha(66), colour.WithAlpha(0)], [0, 0.7f, 1], SKShaderTileMode.Clamp);
        canvas.Clear(SKColors.Transparent);
        // Halving the height turns the circle and its gradient into an oval of 100 by 50 pixels
        // around (64, 32). This has to come before the circle is drawn.
        canvas.Scale(1, 0.5f);
        canvas.DrawCircle(64, 64, 50, paint);
        return bitmap;
    }

    private static SKBitmap Silhouette(SKBitmap picture)
    {
        var shadow = new SKBitmap(picture.Info);
        using var canvas = new SKCanvas(shadow);
        // SrcIn keeps the picture's alpha and replaces its colours with this one, so soft edges
        // stay soft.
        using var paint = new SKPaint { ColorFilter = SKColorFilter.CreateBlendMode(SKColor.Parse("#22304D"), SKBlendMode.SrcIn) };
        canvas.Clear(SKColors.Transparent);
        canvas.DrawBitmap(picture, 0, 0, SKSamplingOptions.Default, paint);
        return shadow;
    }

    private static void Write(ForgeContext context, string path, Action<Stream> write)
    {
        // The stream is closed even if writing fails.
        using var file = context.Create(path);
        write(file);
    }
}
