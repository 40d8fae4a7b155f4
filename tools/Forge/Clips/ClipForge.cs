/*
 * Turns the recipes for characters, vehicles, pets and monsters into clip files, and draws a sheet
 * for checking the characters' movements by eye. Make passes each list of recipes to Write with
 * its folder. DrawClips doesn't read those files but converts the recipes again and plays them on
 * models that it builds itself.
 */
using Kiv.Engine.Meshes;
using Kiv.Forge.Characters.Cast;
using Kiv.Forge.Characters.Faces;
using Kiv.Forge.Characters.Models;
using Kiv.Forge.Characters.Pictures;
using SkiaSharp;

namespace Kiv.Forge.Clips;

/// <summary>Makes the movements of all figures. The models have a separate generator, since they take a hundred times as long.</summary>
internal static class ClipForge
{
    [Forge("clips", "tools/Forge/Characters/Motion", "tools/Forge/Characters/Solids", "src/Engine/Meshes/MeshClip.cs")]
    private static void Make(ForgeContext context)
    {
        Write(context, "characters", Recipes.All);
        Write(context, "vehicles", CreatureRecipes.Rides);
        Write(context, "pets", CreatureRecipes.Pets);
        Write(context, "monsters", MonsterRecipes.All);
    }

    private static void Write(ForgeContext context, string folder, IEnumerable<Recipe> recipes)
    {
        foreach (var recipe in recipes)
        {
            // The recipe's name becomes the file name, so it must be unique within its folder.
            // Different folders can each have a "walk".
            using var file = context.Create($"models/{folder}/animations/{recipe.Name}{MeshClip.Extension}");
            recipe.ToClip().Write(file);
        }
    }

    /// <summary>Draws a strip of pictures for each movement, two in a row, each with another character.</summary>
    [Sheet("clips")]
    private static void DrawClips(ForgeContext context)
    {
        const int Pictures = 8, Width = 100, Height = 130;
        // The strips are drawn in parallel, but AsOrdered keeps them in the order of the recipes.
        var strips = Recipes.All.Index().AsParallel().AsOrdered().Select(one =>
        {
            var character = Character.All[one.Index % Character.All.Count];
            var mesh = new FigureModel(character.Build, character.Face).Make(null, 4000)[0];
            var painter = new MeshPainter(mesh, new FaceImage(character.Face, 128), character.Cloth);
            var strip = new SKBitmap(Pictures * Width, Height);
            using var canvas = new SKCanvas(strip);
            canvas.Clear(SKColor.Parse("#FCECCB"));
            for (var i = 0; i < Pictures; i++)
            {
                // Each picture starts with a new pose, so the time passed to Advance counts from
                // the clip's start.
                var pose = new SkinnedPose(mesh.Bones);
                pose.Play(one.Item.ToClip());
                // The end of a loop equals its start, so it is left out: a loop of 0.8 is shown
                // from 0 to 0.7. Other clips are divided by 7 instead of 8 to show their last
                // pose.
                pose.Advance(one.Item.Length * i / (one.Item.Loops ? Pictures : Pictures - 1));
                using var picture = painter.Draw(pose.Skin, Expression.Neutral,
                    new() { Width = Width, Height = Height, Scale = 77, Centre = new(0, 0.65f), Pitch = 16, Yaw = 35, Outline = 0.038f });
                canvas.DrawBitmap(picture, i * Width, 0, SKSamplingOptions.Default);
            }
            return strip;
        }).ToList();
        // The number of rows is rounded up, so 5 strips get 3 rows.
        using var sheet = new SKBitmap(Pictures * Width * 2, (strips.Count + 1) / 2 * Height);
        using var all = new SKCanvas(sheet);
        foreach (var (i, strip) in strips.Index())
            all.DrawBitmap(strip, i % 2 * Pictures * Width, i / 2 * Height, SKSamplingOptions.Default);
        context.WritePng("clips.png", sheet);
    }
}
