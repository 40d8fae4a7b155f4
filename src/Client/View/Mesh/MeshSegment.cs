using Kiv.Client.Util;
using Kiv.Engine.Drawing;
using Kiv.Engine.Meshes;

namespace Kiv.Client.View.Mesh;

/// <summary>A part that a mesh is drawn with.</summary>
/// <param name="Fine">The same part with more triangles, for large pictures.</param>
/// <param name="Texture">The sheet of faces, of which the part shows one.</param>
public sealed record MeshSegment(string ResourceName, SkinnedMesh Mesh, SkinnedMesh Fine, Texture? Texture)
{
    public SkinnedMesh Of(bool fine) => fine ? Fine : Mesh;

    /// <summary>The part called <paramref name="name"/> in a folder such as "Models/Pets/Parts/"; null when there is none.</summary>
    public static MeshSegment? Load(string folder, string name)
    {
        if (JOVResources.Load<SkinnedMesh>($"{folder}Meshes/mesh_{name}") is not { } mesh)
            return null;
        var fine = JOVResources.Load<SkinnedMesh>($"{folder}Meshes/mesh_{name}_fine") ?? mesh;
        return new(name, mesh, fine, JOVResources.Load<Texture>($"{folder}Textures/tex_{name}"));
    }
}
