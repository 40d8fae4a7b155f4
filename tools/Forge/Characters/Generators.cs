using Kiv.Engine.Meshes;
using Kiv.Forge.Characters.Cast;
using Kiv.Forge.Characters.Faces;
using Kiv.Forge.Characters.Models;
using Kiv.Forge.Characters.Motion;
using Kiv.Forge.Characters.Pictures;
using SkiaSharp;

namespace Kiv.Forge.Characters;

/// <summary>What the game gets of the characters.</summary>
internal static class Generators
{
    private const string Parts = "models/characters/parts";
    private const string Slots = "ui/commons/characters/image/slice";
    private const string Match = "ui/jovscenes/ingame/image/slice";

    [Forge("characters", "src/Engine/Meshes", "src/Engine/Platform/Vertex.cs")]
    private static void MakeModels(ForgeContext context)
    {
        foreach (var recipe in Recipes.All)
            Write(context, $"models/characters/animations/{recipe.Name}{MeshClip.Extension}", recipe.ToClip().Write);
        using var shadow = DrawShadow();
        context.WritePng("models/characters/shadows/shadow_ui.png", shadow);
        context.WriteText("models/characters/shadows/shadow_ui.sprite", "density=128");
        Parallel.ForEach(Character.All, character =>
        {
            var model = new FigureModel(character.Build);
            // Fine ones for the lobby, where a character is ten times as large.
            Save(context, $"{character.Name}_head", model.Head(7500, 2400));
            Save(context, $"{character.Name}_body", model.Body(4500, 1600));
            using var face = FaceSheet.Draw(character.Face, 256);
            context.WritePng($"{Parts}/textures/tex_{character.Name}_head.png", face);
        });
    }

    private static void Save(ForgeContext context, string part, IReadOnlyList<SkinnedMesh> meshes)
    {
        Write(context, $"{Parts}/meshes/mesh_{part}_fine{SkinnedMesh.Extension}", meshes[0].Write);
        Write(context, $"{Parts}/meshes/mesh_{part}{SkinnedMesh.Extension}", meshes[1].Write);
    }

    [Forge("portraits")]
    private static void DrawPortraits(ForgeContext context) => Parallel.ForEach(Character.All, character =>
    {
        var painter = new FigurePainter(character.Build(character.Cloth), new FaceImage(character.Face, 512));
        DrawWhole(context, painter, character.Name);
        foreach (var (team, colour) in Teams.Colours.Index())
            DrawWhole(context, painter.In(character.Build(colour)), $"{character.Name}_{team}");
    });

    private static void DrawWhole(ForgeContext context, FigurePainter painter, string name)
    {
        using var whole = painter.Draw(Poses.Stand, Expression.Neutral,
            new() { Width = 320, Height = 360, Scale = 270, Centre = new(0, 0.58f), Yaw = -18, Pitch = 8, LiveLight = true });
        context.WritePng($"{Slots}/{name}.png", whole);
        using var head = painter.Draw(Poses.Stand, Expression.Neutral,
            new() { Width = 96, Height = 96, Scale = 112, Centre = new(0, 0.74f), Yaw = -8, Pitch = 8, LiveLight = true, Outline = 0.03f });
        context.WritePng($"{Match}/ingame_top_{name}.png", head);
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
        paint.Shader = SKShader.CreateRadialGradient(new(64, 64), 50, [colour.WithAlpha(107), colour.WithAlpha(66), colour.WithAlpha(0)], [0, 0.7f, 1], SKShaderTileMode.Clamp);
        canvas.Clear(SKColors.Transparent);
        canvas.Scale(1, 0.5f);
        canvas.DrawCircle(64, 64, 50, paint);
        return bitmap;
    }

    private static SKBitmap Silhouette(SKBitmap picture)
    {
        var shadow = new SKBitmap(picture.Info);
        using var canvas = new SKCanvas(shadow);
        using var paint = new SKPaint { ColorFilter = SKColorFilter.CreateBlendMode(SKColor.Parse("#22304D"), SKBlendMode.SrcIn) };
        canvas.Clear(SKColors.Transparent);
        canvas.DrawBitmap(picture, 0, 0, SKSamplingOptions.Default, paint);
        return shadow;
    }

    private static void Write(ForgeContext context, string path, Action<Stream> write)
    {
        using var file = context.Create(path);
        write(file);
    }
}
