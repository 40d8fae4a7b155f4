using Kiv.Engine.Drawing;
using Kiv.Engine.Meshes;

namespace Kiv.Client.Match;

/// <summary>A part that a mesh is drawn with. PERF: most figures are only ever seen large or only small, so each form is read at its first use.</summary>
public sealed class MeshSegment(string path, Texture? texture)
{
    private SkinnedMesh? _plain, _fine;

    /// <summary>The sheet of faces, of which the part shows one.</summary>
    public Texture? Texture => texture;

    /// <param name="fine">With more triangles, for large pictures.</param>
    public SkinnedMesh Of(bool fine) =>
        fine ? _fine ??= JOVResources.Load<SkinnedMesh>($"{path}_fine") ?? Of(fine: false) : _plain ??= JOVResources.Load<SkinnedMesh>(path)!;

    /// <summary>The part called <paramref name="name"/> in a folder such as "Models/Pets/Parts/"; null when there is none.</summary>
    public static MeshSegment? Load(string folder, string name)
    {
        var path = $"{folder}Meshes/mesh_{name}";
        return Host.Current.Resources.Exists(path, SkinnedMesh.Extension) ? new(path, JOVResources.Load<Texture>($"{folder}Textures/tex_{name}")) : null;
    }
}
