using Kiv.Common;
using static Kiv.Tables.Items.ItemTableEnums.ItemType3;

namespace Kiv.Tables.Items;

/// <summary>Everything that a player can own, win, buy or spend.</summary>
public sealed class ItemTable()
    : KeyedTable<ItemTable, int, ItemTable.ItemData>("Item", "vk_item.json", row => row.ID)
{
    private Dictionary<int, ItemData> _skillPieces = [];

    /// <summary>The item that holds pieces of the skill; the last one when there are several.</summary>
    public ItemData? GetSkillPiece(int skillId) => _skillPieces.GetValueOrDefault(skillId);

    /// <summary>The item whose icon shows this one, or null when there is none.</summary>
    public ItemData? GetIconItem(int id)
    {
        var visited = new HashSet<int>();
        var item = GetRow(id);
        while (item is { OverrideIconID: > 0 } && visited.Add(item.ID))
            item = GetRow(item.OverrideIconID);
        if (item is not { OverrideIconID: > 0 })
            return item;
        Debug.LogError($"Item {id}: its OverrideIconID leads round in a circle.");
        return null;
    }

    /// <summary>The kind of the item, kNone for one that doesn't exist.</summary>
    public static EItemType1 GetItemType(int id) => (EItemType1)(GetTableRow(id)?.Type1 ?? 0);

    protected override void OnRowsReplaced()
    {
        _skillPieces = [];
        foreach (var row in Rows.Where(row => row.Type1 == (int)EItemType1.kSkillPiece))
            _skillPieces[row.Type2] = row;
    }

    public sealed class ItemData
    {
        public int ID { get; init; }
        [TextKey] public string Name { get; init; } = "";
        /// <summary>An EItemType1 value. The meaning of the next two depends on it.</summary>
        public int Type1 { get; init; }
        public int Type2 { get; init; }
        public int Type3 { get; init; }
        /// <summary>The most that a player may hold.</summary>
        public int MaxCount { get; init; }
        /// <summary>An EItemGrade value; for a core the grade that sets its growth.</summary>
        public int Grade { get; init; }
        public int CostumePoint { get; init; }
        [TextKey] public string Desc { get; init; } = "";
        /// <summary>The item whose icon is shown for this one.</summary>
        [RowOf<ItemTable>] public int OverrideIconID { get; init; }
        /// <summary>Printed on the icon; none below 1.</summary>
        public int SeasonNo { get; init; }

        public bool IsPartsItem() => Type1 == (int)EItemType1.kEquip;

        public bool CheckBalloonItem() => IsPartsItem() && Type3 == (int)EPartsEquipRegion.kBubble;

        public bool IsWearable() => (EItemType1)Type1 is EItemType1.kEquip or EItemType1.kProfileBorder;

        public bool IsExpirable() => IsWearable() || (EItemType1)Type1 is EItemType1.kBoost or EItemType1.kEmoticon;

        /// <summary>The character that an item belongs to, 0 for all; null for items that are not for characters.</summary>
        public int? GetDedicatedCharacterID() => IsPartsItem() || Type1 == (int)EItemType1.kEmoticon ? Type2 : null;
    }
}
