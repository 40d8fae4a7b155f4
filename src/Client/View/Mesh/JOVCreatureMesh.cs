using Kiv.Engine.Drawing;
using Kiv.Engine.Meshes;

namespace Kiv.Client.View.Mesh;

/// <summary>A mesh whose parts never change: pets, vehicles and monsters.</summary>
public abstract class JOVCreatureMesh : JOVPartedMesh
{
    private readonly List<MeshSegment> _segments = [];

    public void AddMeshSegment(MeshSegment segment)
    {
        _segments.Add(segment);
        MarkStale();
    }

    protected override Texture? FaceTexture => _segments.Select(segment => segment.Texture).FirstOrDefault(texture => texture != null);

    protected override IEnumerable<SkinnedMesh> GetParts(bool fine) => _segments.Select(segment => fine ? segment.Fine : segment.Mesh);
}
