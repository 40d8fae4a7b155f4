/*
 * Measures what it costs to build a crowd of animated characters and to run frames with them, on a
 * headless host whose clock moves only when Frame advances it. Run takes the cost of an empty
 * scene first and subtracts it from the later frame figures, so nothing may be built before that.
 * Build puts everything under one parent, so that a single Destroy clears the crowd.
 */
using System.Numerics;
using Kiv.Client.Figures;
using Kiv.Engine.Content;
using Kiv.Engine.Drawing;
using Kiv.Engine.Platform;
using Kiv.Engine.Scene;
using Kiv.Tables;

namespace Kiv.Bench;

/// <summary>Measures sixteen dressed characters with their pets.</summary>
internal static class MeshBench
{
    private const int Players = 16;

    [Bench("meshes")]
    private static void Run(Report report)
    {
        var time = new SteppedTime();
        using var host = new Host(
            new HostOptions(new HeadlessPlatform { Device = new RecordingDevice() }, Resources.OfProgram(), new Preferences()) { Time = time });
        GameTables.Load(host.Resources);
        new SceneObject("Camera").Add<Camera>().Height = 20;

        void Frame()
        {
            time.Advance(TimeSpan.FromSeconds(1 / 60.0));
            host.RunFrame();
        }
        var (idle, idleBytes) = (Report.MedianMs(200, Frame), Report.AllocatedBytes(200, Frame));
        SceneObject? all = null;
        // Each sample includes removing the previous crowd and two frames. The last crowd stays in
        // the scene, and the frame figures below measure it.
        report.Add("meshes.build_ms", Report.MedianMs(9, () =>
        {
            all?.Destroy();
            Frame();
            all = Build();
            Frame();
        }), "ms");
        report.Add("meshes.frame_ms", Report.MedianMs(600, Frame) - idle, "ms");
        report.Add("meshes.frame_bytes", Report.AllocatedBytes(600, Frame) - idleBytes, "bytes");
    }

    private static SceneObject Build()
    {
        var all = new SceneObject("Players");
        for (var i = 0; i < Players; i++)
        {
            // Types run from 1 to 12 and then repeat, so i = 12 gets type 1 again.
            var character = JOVMeshCreator.Instance.CreateCharacter(1 + i % 12)!;
            character.SetParent(all);
            character.Transform.Position = new Vector3(i - 8, 0, 0);
            // The three ranges don't overlap: i = 7 wears 120003, 120007 and 120010.
            foreach (var item in new[] { 120001 + i % 5, 120006 + i % 3, 120009 + i % 3 })
                character.AddItem(JOVMeshCreator.Instance.CreateItemResource(item)!);
            character.SetTeamColor(i % 8);
            character.SetShadow(JOVPartedMesh.EShadowType.kIngame);
            character.PlayAnimation(JOVMeshCharacter.EState.kWalk);
            var pet = JOVMeshCreator.Instance.CreatePet(1);
            pet.SetParent(all);
            pet.PlayAnimation(JOVMeshPet.EState.kWalk);
        }
        return all;
    }
}
