using System.Numerics;
using static Kiv.Client.Match.JOVMeshCharacter;

namespace Kiv.Client.Match;

/// <summary>An item on one character.</summary>
/// <param name="Segment">Null for an accessory that is all particles.</param>
/// <param name="SubMeshes">Further parts; they disappear under anything that hangs on their bone, as hair does under a hat.</param>
internal sealed record WornItem(ItemResource Resource, MeshSegment? Segment, IReadOnlyList<(MeshSegment Segment, EBoneType Bone)> SubMeshes)
{
    public JOVMeshAccessory? Accessory { get; init; }

    /// <summary>Its accessory and its additional objects.</summary>
    public List<JOVAttachableObject> Objects { get; } = [];

    public EBoneType Bone { get; init; }

    /// <summary>Where it hangs, counted from its bone; other items may move it.</summary>
    public Matrix4x4 Placement { get; set; } = Matrix4x4.Identity;

    /// <summary>Keeps the names of its joints apart from the figure's bones and from those of other items.</summary>
    public string JointPrefix => $"{Resource.PartType}/";
}
