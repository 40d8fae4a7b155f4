using System.Numerics;
using static Kiv.Client.Figures.JOVMeshCharacter;

namespace Kiv.Client.Figures;

/// <summary>An item that one character wears.</summary>
/// <param name="Segment">Null for an accessory that consists only of particles.</param>
/// <param name="SubMeshes">Additional parts of the item, such as hair. A part is hidden while another item is attached to the same bone,
/// such as a hat.</param>
internal sealed record WornItem(ItemResource Resource, MeshSegment? Segment, IReadOnlyList<(MeshSegment Segment, EBoneType Bone)> SubMeshes)
{
    public JOVMeshAccessory? Accessory { get; init; }

    /// <summary>The accessory and the additional objects of this item.</summary>
    public List<JOVAttachableObject> Objects { get; } = [];

    public EBoneType Bone { get; init; }

    /// <summary>The position of the item relative to its bone. Other items can change it.</summary>
    public Matrix4x4 Placement { get; set; } = Matrix4x4.Identity;

    /// <summary>The prefix for the names of the item's joints, so that they differ from all other bones of the character.</summary>
    public string JointPrefix => $"{Resource.PartType}/";
}
