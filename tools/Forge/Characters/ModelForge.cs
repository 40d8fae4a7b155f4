/*
 * Writes the meshes and face textures of characters and creatures, and the two flat pictures that
 * lie under figures. MakeModels is the entry point: it draws the shadow and the team ring one
 * after the other, then handles the characters and the creatures in parallel. Each of them builds
 * its own FigureModel, whose meshes go through Save and whose face goes through SaveFace. The
 * threads share only the context, so paths must differ between them.
 */
using Kiv.Engine.Meshes;
using Kiv.Forge.Characters.Cast;
using Kiv.Forge.Characters.Creatures;
using Kiv.Forge.Characters.Faces;
using Kiv.Forge.Characters.Models;
using SkiaSharp;

namespace Kiv.Forge.Characters;

/// <summary>Makes the characters' models for the game.</summary>
internal static class ModelForge
{
    [Forge("characters", "tools/Forge/Drawing", "src/Engine/Meshes", "src/Engine/Platform/Vertex.cs")]
    private static void MakeModels(ForgeContext context)
    {
        using var shadow = DrawShadow();
        context.WritePng("models/cv_00001/characters/shadows/shadow_ui.png", shadow);
        context.WriteText("models/cv_00001/characters/shadows/shadow_ui.sprite", "density=128");
        using var ring = DrawTeamRing();
        context.WritePng("models/characters/shadows/team_ring.png", ring);
        context.WriteText("models/characters/shadows/team_ring.sprite", "density=128");
        Parallel.ForEach(Character.All, character =>
        {
            // The constructor calls Build twice, with black and with white cloth, to find out what
            // takes the team's colour. It throws if the two figures differ in their number of
            // solids.
            var model = new FigureModel(character.Build, character.Face);
            // Also makes a version with more detail for the lobby, where characters are ten times as large.
            foreach (var part in Enum.GetValues<FigurePart>())
                Save(context, "characters", $"{character.Name}_{part}".ToLowerInvariant(), model.Make(part, 24000, 4000));
            // The texture gets the same ending as the mesh of the head part, whose name comes from
            // FigurePart.Head in lower case.
            SaveFace(context, "characters", $"{character.Name}_head", character.Face);
        });
        Parallel.ForEach(Creature.All, creature =>
        {
            // Null stands for the whole figure, so head, hair and body end up in one mesh.
            Save(context, creature.Folder, creature.Name, new FigureModel(creature.Build, creature.Face, creature.Seat).Make(null, 9000, 3000));
            SaveFace(context, creature.Folder, creature.Name, creature.Face);
        });
    }

    public static void Save(ForgeContext context, string folder, string part, IReadOnlyList<SkinnedMesh> meshes)
    {
        // Expects at least two meshes, the more detailed one first. Further ones would be ignored.
        Write(context, $"models/{folder}/parts/meshes/mesh_{part}_fine{SkinnedMesh.Extension}", meshes[0].Write);
        Write(context, $"models/{folder}/parts/meshes/mesh_{part}{SkinnedMesh.Extension}", meshes[1].Write);
    }

    public static void SaveFace(ForgeContext context, string folder, string part, FaceStyle style)
    {
        using var face = FaceSheet.Draw(style, 256);
        context.WritePng($"models/{folder}/parts/textures/tex_{part}.png", face);
    }

    /// <summary>The shadow is a soft oval, as wide as a figure is high.</summary>
    private static SKBitmap DrawShadow()
    {
        var bitmap = new SKBitmap(128, 64);
        using var canvas = new SKCanvas(bitmap);
        using var paint = new SKPaint { IsAntialias = true };
        var colour = SKColor.Parse("#5546B8");
        paint.Shader = SKShader.CreateRadialGradient(new(64, 64), 50, [colour.WithAlpha(107), colour.WithAlpha(66), colour.WithAlpha(0)], [0, 0.7f, 1],
            SKShaderTileMode.Clamp);
        canvas.Clear(SKColors.Transparent);
        // The canvas is squashed to half its height, so the circle around (64, 64) lands in the
        // middle of the bitmap, at (64, 32).
        canvas.Scale(1, 0.5f);
        canvas.DrawCircle(64, 64, 50, paint);
        return bitmap;
    }

    /// <summary>The ring is white, since the game tints it. Its darker rim keeps it visible on every ground.</summary>
    private static SKBitmap DrawTeamRing()
    {
        var bitmap = new SKBitmap(128, 64);
        using var canvas = new SKCanvas(bitmap);
        canvas.Clear(SKColors.Transparent);
        // The order matters: the wide dark stroke comes first and the opaque white one covers its
        // middle. This leaves a rim of (12 - 7.5) / 2 = 2.25 pixels on both sides.
        foreach (var (colour, width) in new[] { (new SKColor(110, 110, 130, 200), 12f), (SKColors.White, 7.5f) })
        {
            using var paint = new SKPaint { IsAntialias = true, IsStroke = true, StrokeWidth = width, Color = colour };
            // Half of the wider stroke lies outside the oval, so the ring reaches 56 pixels
            // sideways and 29 up and down. That still fits into 128 by 64, but larger radii or
            // strokes could be cut off.
            canvas.DrawOval(64, 32, 50, 23, paint);
        }
        return bitmap;
    }

    private static void Write(ForgeContext context, string path, Action<Stream> write)
    {
        using var file = context.Create(path);
        write(file);
    }
}
