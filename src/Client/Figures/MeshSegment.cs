using Kiv.Engine.Drawing;
using Kiv.Engine.Meshes;

namespace Kiv.Client.Figures;

/// <summary>
/// One visible part of a mesh. PERF: it exists in a plain and a detailed version. Each version is loaded when it is first needed, because
/// most characters only need one of them.
/// </summary>
public sealed class MeshSegment(string path, Texture? texture)
{
    private SkinnedMesh? _plain, _fine;

    /// <summary>The texture with all faces, of which the part shows one at a time.</summary>
    public Texture? Texture => texture;

    /// <param name="fine">True for the version with more triangles, for large pictures.</param>
    public SkinnedMesh Of(bool fine) =>
        fine ? _fine ??= JOVResources.Load<SkinnedMesh>($"{path}_fine") ?? Of(fine: false) : _plain ??= JOVResources.Load<SkinnedMesh>(path)!;

    /// <summary>
    /// Loads the part <paramref name="name"/> from a folder such as "Models/Pets/Parts/". Returns null if it doesn't exist.
    /// </summary>
    public static MeshSegment? Load(string folder, string name)
    {
        var path = $"{folder}Meshes/mesh_{name}";
        return Host.Current.Resources.Exists(path, SkinnedMesh.Extension) ? new(path, JOVResources.Load<Texture>($"{folder}Textures/tex_{name}")) : null;
    }
}
