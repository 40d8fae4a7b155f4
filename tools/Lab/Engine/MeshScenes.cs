/*
 * Builds a test scene that draws one mesh many times with different material settings. Meshes
 * places the figures. Add gives each one the shared Figure mesh, a blue team colour and a thin
 * outline, and returns the renderer so that the caller can override a single setting. MakeFigure
 * joins ellipsoids into that mesh and ties each to one of three bones. Sway runs once per figure
 * and moves those bones, so the bone numbers in MakeFigure must match the indices that Sway fills.
 */
using System.Collections;
using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Engine.Platform;
using Kiv.Engine.Scene;

namespace Kiv.Lab.Engine;

internal static class MeshScenes
{
    /// <summary>
    /// Shows a skinned figure in team colours, and the same figure tinted, whitened, transparent, without an outline, and between boxes.
    /// </summary>
    [LabScene("Engine/Meshes")]
    private static void Meshes(Host host)
    {
        var camera = new SceneObject("Camera").Add<Camera>();
        camera.Background = Color.Parse("#DDF5BC");
        camera.Height = 6;
        camera.LeastWidth = 10.6f;
        string[] teams = ["#FF5A5F", "#3E8BFF", "#35C46A", "#FFC933", "#A06BFF", "#FF8A3D"];
        for (var i = 0; i < teams.Length; i++)
            Add(-4.4f + i * 1.75f, 0.6f, 0, i).Material.Set("_TeamColor", Color.Parse(teams[i]));

        Add(-4.4f, -2, 0, 1).Material.Set("_Tint", Color.Parse("#FF3040A0"));
        Add(-2.65f, -2, 0, 2).Material.Set("_Overlay", Color.White.WithAlpha(0.75f));
        Add(-0.9f, -2, 0, 3).Material.Set("_Alpha", 0.45f);
        Add(0.85f, -2, 0, 4).Material.Set("_Outline", 0f);

        var box = new Sprite(Pictures.Panel(64, "#E0A060", "#5A3A2A"));
        for (var i = 0; i < 3; i++)
        {
            var crate = new SceneObject("Box").Add<SpriteRenderer>();
            // Lower z is nearer to the camera. The outer boxes at z -1 are in front of the figure
            // at z 0 and the middle box at z 1 is behind it, so the group shows whether sprites
            // and meshes sort together by depth.
            crate.Transform.Position = new Vector3(2.6f + i, -1.9f + i % 2 * 0.4f, i % 2 == 0 ? -1 : 1);
            crate.Sprite = box;
        }
        Add(3.4f, -2, 0, 5);
    }

    private static MeshRenderer Add(float x, float y, float z, int phase)
    {
        var renderer = new SceneObject("Figure").Add<MeshRenderer>();
        renderer.Transform.Position = new Vector3(x, y, z);
        (renderer.Vertices, renderer.Indices) = Figure;
        renderer.Material.Set("_TeamColor", Color.Parse("#3E8BFF"));
        renderer.Material.Set("_Outline", 0.035f);
        renderer.StartRoutine(Sway(renderer, phase));
        return renderer;
    }

    private static IEnumerator Sway(MeshRenderer renderer, float phase)
    {
        var bones = new Matrix4x4[3];
        // Skin is set once, and the loop then rewrites the same array in place. Code that makes a
        // new array must assign Skin again.
        renderer.Skin = bones;
        while (true)
        {
            // The phase shifts the sine waves, so figures with different phases don't move in
            // step.
            var time = (float)renderer.Host.Clock.Time * 4 + phase;
            var turn = Matrix4x4.CreateRotationY(MathF.Sin(time / 3) * 0.9f);
            bones[0] = turn;
            // System.Numerics applies the left matrix first, so the head tilts about a point at
            // height 0.8 in the rest pose and then turns with the body. In the other order, the
            // tilt axis would stay fixed while the figure turned.
            bones[1] = Matrix4x4.CreateRotationZ(MathF.Sin(time) * 0.15f, new Vector3(0, 0.8f, 0)) * turn;
            bones[2] = Matrix4x4.CreateRotationZ(MathF.Sin(time * 1.5f) * 0.6f, new Vector3(0, 0.65f, 0)) * turn;
            yield return null;
        }
    }

    private static readonly (MeshVertex[] Vertices, int[] Indices) Figure = MakeFigure();

    private static (MeshVertex[] Vertices, int[] Indices) MakeFigure()
    {
        var solids = new Solids();
        solids.Add(new(0, 0.45f, 0), new(0.3f, 0.38f, 0.26f), Color.Parse("#808080"), team: true, bone: 0);
        solids.Add(new(0, 1.1f, 0), new(0.48f, 0.42f, 0.4f), Color.Parse("#FFCB9E"), team: false, bone: 1);
        // This solid is slightly wider than the head, rises above it and sits 0.06 further back.
        // It covers the top of the head, while the face still comes through in front at the height
        // of the eyes.
        solids.Add(new(0, 1.22f, 0.06f), new(0.51f, 0.4f, 0.42f), Color.Parse("#808080"), team: true, bone: 1);
        foreach (var side in new[] { -1, 1 })
        {
            solids.Add(new(side * 0.17f, 1.05f, -0.38f), new(0.06f, 0.09f, 0.05f), Color.Parse("#2B2350"), team: false, bone: 1);
            solids.Add(new(side * 0.36f, 0.5f, -0.08f), new(0.11f, 0.18f, 0.11f), Color.Parse("#FFCB9E"), team: false, bone: 2);
            solids.Add(new(side * 0.14f, 0.08f, -0.04f), new(0.13f, 0.1f, 0.18f), Color.Parse("#7A4B2A"), team: false, bone: 0);
        }
        return solids.ToMesh();
    }
}
