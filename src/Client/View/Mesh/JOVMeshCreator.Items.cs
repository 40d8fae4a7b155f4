using System.Numerics;
using Kiv.Tables.Characters;
using static Kiv.Client.View.Mesh.JOVMeshCharacter;
using static Kiv.Tables.Items.ItemTableEnums.ItemType3;

namespace Kiv.Client.View.Mesh;

public sealed partial class JOVMeshCreator
{
    /// <summary>The places whose items are seen on a character.</summary>
    public static readonly IReadOnlyList<EPartsEquipRegion> MeshTypes =
    [
        EPartsEquipRegion.kBody, EPartsEquipRegion.kBodyRear, EPartsEquipRegion.kEffect, EPartsEquipRegion.kHead,
        EPartsEquipRegion.kHeadFront, EPartsEquipRegion.kHeadTop, EPartsEquipRegion.kProps,
    ];

    public static bool IsMeshResource(EPartsEquipRegion region) => MeshTypes.Contains(region);

    /// <summary>What the item looks like on a character; null when it is unknown or not seen there.</summary>
    public ItemResource? CreateItemResource(int itemId)
    {
        if (CharacterPartTable.GetTableRow(itemId) is not { } row)
            return null;
        var region = RegionOf(row);
        var bone = BoneOf(region);
        if (region == EPartsEquipRegion.kNone)
            return null;
        var folder = bone == EBoneType.kNone ? MeshKind.Character.PartsOf(row.RootPath) : $"{row.RootPath}/Accessories/Parts/";
        if (MeshSegment.Load(folder, row.FileName) is not { } segment)
            return null;
        var subMeshes = new List<(MeshSegment, EBoneType)>();
        foreach (var (path, subBone) in new[] { (row.SubMeshPath, row.SubMeshBone), (row.SubMesh2Path, row.SubMesh2Bone) })
            if (AnimationData.IsPresent(path) && MeshSegment.Load(folder, path) is { } subMesh)
                subMeshes.Add((subMesh, (EBoneType)subBone));
        return new(itemId, region, segment, bone, subMeshes);
    }

    /// <summary>Changes what a character wears to the items of the list; places without one go back to what it wore first.</summary>
    public void MatchCharacterMeshByItemList(IEnumerable<int> items, JOVMeshCharacter character)
    {
        var wanted = new Dictionary<EPartsEquipRegion, int>();
        foreach (var item in items)
            if (CharacterPartTable.GetTableRow(item) is { } row)
                wanted[RegionOf(row)] = item;
        foreach (var region in MeshTypes)
        {
            var (next, now) = (wanted.GetValueOrDefault(region), character.GetItem(region));
            if (next == now)
                continue;
            if (next == 0)
                character.RemoveItem(region);
            else if (CreateItemResource(next) is { } item)
                character.AddItem(item);
        }
    }

    /// <summary>Where an accessory hangs on a model, and on which bone if not on its own.</summary>
    internal static (Matrix4x4 Placement, EBoneType Bone) GetPlacement(int modelId, int itemId, IEnumerable<int> worn)
    {
        var rows = CharacterAccessoryTransformTable.Get()?.Rows.Where(row => row.ItemID == itemId).ToList() ?? [];
        var row = worn.Select(other => rows.Find(row => row.ModelID == 0 && row.TargetItemID == other)).FirstOrDefault(row => row != null)
            ?? rows.Find(row => row.ModelID == modelId);
        if (row == null)
            return (Matrix4x4.Identity, EBoneType.kNone);
        var turn = ConvertStringToVector3(row.Rotation) * (MathF.PI / 180);
        var placement = Matrix4x4.CreateScale(ConvertStringToVector3(row.Scale)) * Matrix4x4.CreateFromYawPitchRoll(turn.Y, turn.X, turn.Z);
        placement.Translation = ConvertStringToVector3(row.Position);
        return (placement, (EBoneType)row.TargetBone);
    }

    private static EPartsEquipRegion RegionOf(CharacterPartTable.CharacterPartData row) => row.PartType switch
    {
        "head" => EPartsEquipRegion.kHead,
        "body" => EPartsEquipRegion.kBody,
        "headtop" => EPartsEquipRegion.kHeadTop,
        "headfront" => EPartsEquipRegion.kHeadFront,
        "bodyrear" => EPartsEquipRegion.kBodyRear,
        "effect" => EPartsEquipRegion.kEffect,
        "props" => EPartsEquipRegion.kProps,
        _ => EPartsEquipRegion.kNone,
    };

    private static EBoneType BoneOf(EPartsEquipRegion region) => region switch
    {
        EPartsEquipRegion.kHeadTop => EBoneType.kHeadTop,
        EPartsEquipRegion.kHeadFront => EBoneType.kHeadFront,
        EPartsEquipRegion.kBodyRear => EBoneType.kBodyrear,
        EPartsEquipRegion.kEffect => EBoneType.kHeadtopEffect,
        EPartsEquipRegion.kProps => EBoneType.kRightHand,
        _ => EBoneType.kNone,
    };
}
