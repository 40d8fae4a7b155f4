/*
 * Lays out many renderings on large sheets so that they can be compared by eye. The turnaround and
 * creature sheets draw the sculpted figures through FigurePainter, while the model sheets build
 * real meshes and draw them through MeshPainter. Positions on the sheets are fixed pixel steps
 * that must match the cameras' widths and heights.
 */
using Kiv.Engine.Meshes;
using Kiv.Forge.Characters.Cast;
using Kiv.Forge.Characters.Creatures;
using Kiv.Forge.Characters.Faces;
using Kiv.Forge.Characters.Models;
using Kiv.Forge.Characters.Motion;
using Kiv.Forge.Characters.Pictures;
using SkiaSharp;

namespace Kiv.Forge.Characters;

/// <summary>Draws pictures by which you can judge the characters.</summary>
internal static class Sheets
{
    /// <summary>Shows each character large from three sides, and as small as in a match. There are six on a page.</summary>
    [Sheet("turnaround")]
    private static void DrawTurnaround(ForgeContext context)
    {
        foreach (var (number, page) in Character.All.Chunk(6).Index())
        {
            // AsOrdered keeps the characters' order although they are drawn in parallel, since the
            // position in the list decides the place on the page.
            var pictures = page.AsParallel().AsOrdered().Select(DrawTurnaround).ToList();
            using var sheet = new SKBitmap(1920, 1080);
            using var canvas = new SKCanvas(sheet);
            // Two columns and three rows fill the page: picture 3 goes to x = 960, y = 360.
            foreach (var (i, picture) in pictures.Index())
                canvas.DrawBitmap(picture, i % 2 * 960, i / 2 * 360, SKSamplingOptions.Default);
            context.WritePng($"turnaround_{number + 1}.png", sheet);
        }
    }

    /// <summary>
    /// Three large views of 290 pixels take up 870, and the last 90 hold the small ones. The caller
    /// owns the returned bitmap.
    /// </summary>
    private static SKBitmap DrawTurnaround(Character character)
    {
        var painter = new FigurePainter(character.Build(character.Cloth), new FaceImage(character.Face, 512), character.Team);
        var sheet = new SKBitmap(960, 360);
        using var canvas = new SKCanvas(sheet);
        canvas.Clear(SKColor.Parse("#B0E8FC"));
        void Draw(Pose pose, Camera camera, int x, int y)
        {
            using var picture = painter.Draw(pose, Expression.Neutral, camera);
            canvas.DrawBitmap(picture, x, y, SKSamplingOptions.Default);
        }
        foreach (var (i, yaw) in new float[] { 0, -38, 180 }.Index())
            Draw(Poses.Stand, new() { Width = 290, Height = 360, Scale = 270, Centre = new(0, 0.56f), Yaw = yaw, Pitch = 8, LiveLight = true }, i * 290, 0);
        // Only the running pose is turned by 50 degrees. The small pictures start at y = 5, 120
        // and 235, so the last one ends at 345 of 360.
        foreach (var (i, pose) in new[] { Poses.Stand, Poses.Run, Poses.Trapped }.Index())
            Draw(pose, new() { Width = 90, Height = 110, Scale = 77, Centre = new(0, 0.58f), Yaw = i == 1 ? 50 : 0, Pitch = 16, Outline = 0.038f }, 870,
                i * 115 + 5);
        return sheet;
    }

    [Sheet("models")]
    private static void DrawModels(ForgeContext context)
    {
        foreach (var character in Character.All)
        {
            // Build is passed as a method, not called here, so the model can build the figure
            // itself.
            var model = new FigureModel(character.Build, character.Face);
            using var sheet = new SKBitmap(1400, 480);
            using var canvas = new SKCanvas(sheet);
            canvas.Clear(SKColor.Parse("#B0E8FC"));
            var face = new FaceImage(character.Face, 512);
            // Four sizes of the same model stand side by side, 350 pixels each. The size is only
            // what is asked of Make; the console shows how many triangles really came out.
            foreach (var (i, size) in new[] { 100000, 12000, 4000, 2000 }.Index())
            {
                // The time covers Make alone, as it is read before the mesh is drawn.
                var start = System.Diagnostics.Stopwatch.GetTimestamp();
                var mesh = model.Make(null, size)[0];
                Console.WriteLine($"{character.Name} {mesh.Indices.Length / 3} triangles, {mesh.Vertices.Length} vertices, {System.Diagnostics.Stopwatch.GetElapsedTime(start).TotalSeconds} s");
                // No pose is set, so the mesh is drawn with the matrices that a new SkinnedPose
                // starts with.
                var pose = new SkinnedPose(mesh.Bones);
                canvas.DrawBitmap(new MeshPainter(mesh, face, character.Cloth).Draw(pose.Skin, Expression.Neutral,
                    new() { Width = 350, Height = 480, Scale = 348, Centre = new(0, 0.55f), Yaw = -20, Pitch = 7 }), i * 350, 0, SKSamplingOptions.Default);
            }
            context.WritePng($"models/{character.Name}.png", sheet);
        }
    }

    [Sheet("creatures")]
    private static void DrawCreatures(ForgeContext context)
    {
        // Each creature has a row of 300 pixels, and five views of 320 fill the width of 1600.
        using var sheet = new SKBitmap(1600, Creature.All.Count * 300);
        using var canvas = new SKCanvas(sheet);
        canvas.Clear(SKColor.Parse("#B0E8FC"));
        foreach (var (row, creature) in Creature.All.Index())
        {
            // The colours repeat after eight rows, so the ninth creature gets the first one again.
            // Without a team number, no sign is printed.
            var painter = new FigurePainter(creature.Build(TeamColours.All[row % 8]), new FaceImage(creature.Face, 512));
            foreach (var (column, yaw) in new float[] { 0, -38, -90, 150, 45 }.Index())
            {
                // Pets are drawn larger and around a lower centre than the other creatures, so
                // sizes can't be compared between the two kinds.
                using var picture = painter.Draw(new(), Expression.Neutral, new() { Width = 320, Height = 300, Scale = creature.Folder == "pets" ? 420
                    : 300, Centre = new(0, creature.Folder == "pets" ? 0.26f : 0.34f), Yaw = yaw, Pitch = 13, LiveLight = true, Samples = 2 });
                canvas.DrawBitmap(picture, column * 320, row * 300, SKSamplingOptions.Default);
            }
        }
        context.WritePng("creatures.png", sheet);
    }
}
