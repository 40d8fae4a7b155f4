/*
 * Collects segments in the order they are added and hands them to the base class as the parts of
 * one mesh.
 */
using Kiv.Engine.Drawing;

namespace Kiv.Client.Figures;

/// <summary>The mesh of a pet, a vehicle or a monster. Its parts never change.</summary>
public abstract class JOVCreatureMesh : JOVPartedMesh
{
    private readonly List<MeshSegment> _segments = [];

    public void AddMeshSegment(MeshSegment segment)
    {
        _segments.Add(segment);
        MarkStale();
    }

    public void AddAdditionalObject(JOVAdditionalObject? additional)
    {
        if (additional != null)
            Attach(additional);
    }

    /// <summary>
    /// The earliest added segment with a texture decides, so the order of AddMeshSegment calls
    /// matters. Null if none has one.
    /// </summary>
    protected override Texture? FaceTexture => _segments.Select(segment => segment.Texture).FirstOrDefault(texture => texture != null);

    private protected override IEnumerable<MeshPart> GetParts(bool fine) => _segments.Select(segment => new MeshPart(segment.Of(fine)));

    private protected override void ForgetParts() => _segments.Clear();
}
