using Kiv.Engine.Meshes;
using Kiv.Forge.Characters.Cast;
using Kiv.Forge.Characters.Faces;
using Kiv.Forge.Characters.Models;
using Kiv.Forge.Characters.Motion;
using Kiv.Forge.Characters.Pictures;
using SkiaSharp;

namespace Kiv.Forge.Characters;

/// <summary>Pictures to judge the characters by.</summary>
internal static class Sheets
{
    [Sheet("turnaround")]
    private static void DrawTurnaround(ForgeContext context)
    {
        foreach (var character in Character.All)
        {
            var painter = new FigurePainter(character.Build(character.Cloth), new FaceImage(character.Face, 512));
            using var sheet = new SKBitmap(1400, 480);
            using var canvas = new SKCanvas(sheet);
            canvas.Clear(SKColor.Parse("#B0E8FC"));
            foreach (var (i, yaw) in new float[] { 0, -38, -90, 180 }.Index())
                canvas.DrawBitmap(painter.Draw(Poses.Stand, Expression.Neutral, new() { Width = 350, Height = 480, Scale = 348, Centre = new(0, 0.55f), Yaw = yaw, Pitch = 7, LiveLight = true }), i * 350, 0, SKSamplingOptions.Default);
            context.WritePng($"characters/{character.Name}.png", sheet);
        }
    }

    [Sheet("models")]
    private static void DrawModels(ForgeContext context)
    {
        foreach (var character in Character.All)
        {
            var model = new FigureModel(character.Build);
            using var sheet = new SKBitmap(1400, 480);
            using var canvas = new SKCanvas(sheet);
            canvas.Clear(SKColor.Parse("#B0E8FC"));
            var face = new FaceImage(character.Face, 512);
            foreach (var (i, size) in new[] { 100000, 12000, 4000, 2000 }.Index())
            {
                var start = System.Diagnostics.Stopwatch.GetTimestamp();
                var mesh = SkinnedMesh.Join(model.Head(size * 6 / 10), model.Body(size * 4 / 10));
                Console.WriteLine($"{character.Name} {mesh.Indices.Length / 3} triangles, {mesh.Vertices.Length} vertices, {System.Diagnostics.Stopwatch.GetElapsedTime(start).TotalSeconds} s");
                var pose = new SkinnedPose(mesh.Bones);
                canvas.DrawBitmap(new MeshPainter(mesh, face, character.Cloth).Draw(pose.Skin, Expression.Neutral, new() { Width = 350, Height = 480, Scale = 348, Centre = new(0, 0.55f), Yaw = -20, Pitch = 7 }), i * 350, 0, SKSamplingOptions.Default);
            }
            context.WritePng($"models/{character.Name}.png", sheet);
        }
    }
}
