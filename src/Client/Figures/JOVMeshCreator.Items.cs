using System.Numerics;
using Kiv.Tables.Characters;
using Kiv.Tables.Items;
using static Kiv.Client.Figures.JOVMeshCharacter;
using static Kiv.Tables.Items.ItemTableEnums.ItemType3;

namespace Kiv.Client.Figures;

public sealed partial class JOVMeshCreator
{
    /// <summary>The regions whose items are visible on a character.</summary>
    public static readonly IReadOnlyList<EPartsEquipRegion> MeshTypes =
    [
        EPartsEquipRegion.kBody, EPartsEquipRegion.kBodyRear, EPartsEquipRegion.kEffect, EPartsEquipRegion.kHead,
        EPartsEquipRegion.kHeadFront, EPartsEquipRegion.kHeadTop, EPartsEquipRegion.kProps,
    ];

    public static bool IsMeshResource(EPartsEquipRegion region) => MeshTypes.Contains(region);

    /// <summary>Returns how an item looks on a character. Null if the item is unknown or not visible on characters.</summary>
    public ItemResource? CreateItemResource(int itemId) => CharacterPartTable.GetTableRow(itemId) is { } row ? ItemResource.Of(row) : null;

    /// <summary>Dresses a character in exactly these items. Regions without an item return to the character's original clothes.</summary>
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

    /// <summary>
    /// Finds the table row that moves an accessory because of another worn item. If there is none, it returns the row for the character's
    /// model. That row fits the character's own hair, so it doesn't count under a hood.
    /// </summary>
    public static CharacterAccessoryTransformTable.CharacterAccessoryTransformData? FindPlacement(int modelId, int itemId, IEnumerable<int> worn)
    {
        var rows = CharacterAccessoryTransformTable.Get()?.Rows.Where(row => row.ItemID == itemId).ToList() ?? [];
        var others = worn.ToList();
        return others.Select(other => rows.Find(row => row.ModelID == 0 && row.TargetItemID == other)).FirstOrDefault(row => row != null)
            ?? (others.Exists(IsHood) ? null : rows.Find(row => row.ModelID == modelId));

        static bool IsHood(int id) => ItemTable.GetTableRow(id) is { } item && item.IsPartsItem() && item.Type3 == (int)EPartsEquipRegion.kHead;
    }

    /// <summary>Returns the position of an accessory on a model. The bone is kNone if the accessory stays on its usual bone.</summary>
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
