using static Kiv.Client.View.Mesh.JOVMeshCharacter;
using static Kiv.Tables.Items.ItemTableEnums.ItemType3;

namespace Kiv.Client.View.Mesh;

/// <summary>What a character wears in one place: a head, a body, a hat.</summary>
/// <param name="Bone">Where a thing hangs that isn't part of the body.</param>
/// <param name="SubMeshes">Parts that disappear under anything that hangs on their bone, as hair does under a hat.</param>
public sealed record ItemResource(int ItemID, EPartsEquipRegion PartType, MeshSegment Segment, EBoneType Bone,
    IReadOnlyList<(MeshSegment Segment, EBoneType Bone)> SubMeshes)
{
    public bool IsAccessory => PartType is not (EPartsEquipRegion.kHead or EPartsEquipRegion.kBody);
}
