using System.Numerics;
using Kiv.Tables.Characters;
using static Kiv.Client.Match.JOVMeshCharacter;
using static Kiv.Tables.Items.ItemTableEnums.ItemType3;

namespace Kiv.Client.Match;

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
    public ItemResource? CreateItemResource(int itemId) => CharacterPartTable.GetTableRow(itemId) is { } row ? ItemResource.Of(row) : null;

    /// <summary>Changes what a character wears to the items of the list; places without one go back to what it wore first.</summary>
    public void MatchCharacterMeshByItemList(IEnumerable<int> items, JOVMeshCharacter character)
    {
        var wanted = new Dictionary<EPartsEquipRegion, ItemResource>();
        foreach (var item in items.Select(CreateItemResource).OfType<ItemResource>())
            wanted[item.PartType] = item;
        foreach (var region in MeshTypes)
            if (wanted.TryGetValue(region, out var item))
            {
                if (item.ItemID != character.GetItem(region))
                    character.AddItem(item);
            }
            else if (character.ItemIdentifiers.Contains(character.GetItem(region)))
            {
                character.RemoveItem(region);
            }
    }

    /// <summary>The row that moves an accessory beside the first of the worn items that has one, else the row for the model.</summary>
    public static CharacterAccessoryTransformTable.CharacterAccessoryTransformData? FindPlacement(int modelId, int itemId, IEnumerable<int> worn)
    {
        var rows = CharacterAccessoryTransformTable.Get()?.Rows.Where(row => row.ItemID == itemId).ToList() ?? [];
        return worn.Select(other => rows.Find(row => row.ModelID == 0 && row.TargetItemID == other)).FirstOrDefault(row => row != null)
            ?? rows.Find(row => row.ModelID == modelId);
    }

    /// <summary>Where an accessory hangs on a model, and on which bone if not on its own.</summary>
    internal static (Matrix4x4 Placement, EBoneType Bone) GetPlacement(int modelId, int itemId, IEnumerable<int> worn)
    {
        var row = FindPlacement(modelId, itemId, worn);
        if (row == null)
            return (Matrix4x4.Identity, EBoneType.kNone);
        var turn = ConvertStringToVector3(row.Rotation) * (MathF.PI / 180);
        var placement = Matrix4x4.CreateScale(ConvertStringToVector3(row.Scale)) * Matrix4x4.CreateFromYawPitchRoll(turn.Y, turn.X, turn.Z);
        placement.Translation = ConvertStringToVector3(row.Position);
        return (placement, (EBoneType)row.TargetBone);
    }
}
