using Kiv.Common;
using static Kiv.Tables.Items.ItemTableEnums.ItemType3;

namespace Kiv.Tables.Items;

/// <summary>Everything that players can own, win, buy or spend.</summary>
[Served(AtLogin = true)]
public sealed class ItemTable()
    : KeyedTable<ItemTable, int, ItemTable.ItemData>("Item", "vk_item.json", row => row.ID)
{
    private Dictionary<int, ItemData> _skillPieces = [];

    /// <summary>Returns the item for the pieces of a skill. If there are several, returns the last one.</summary>
    public ItemData? GetSkillPiece(int skillId) => _skillPieces.GetValueOrDefault(skillId);

    /// <summary>Returns the item whose icon is used for this one, or null if there is none.</summary>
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

    /// <summary>Returns the kind of an item, or kNone if the item doesn't exist.</summary>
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
        /// <summary>The meaning of the next two columns depends on this type.</summary>
        [ValueOf<EItemType1>] public int Type1 { get; init; }
        public int Type2 { get; init; }
        public int Type3 { get; init; }
        /// <summary>How many of the item a player can have.</summary>
        public int MaxCount { get; init; }
        /// <summary>For a core, the grade also decides how it grows.</summary>
        [ValueOf<EItemGrade>] public int Grade { get; init; }
        public int CostumePoint { get; init; }
        [TextKey] public string Desc { get; init; } = "";
        /// <summary>Another item whose icon is used for this one.</summary>
        [RowOf<ItemTable>] public int OverrideIconID { get; init; }
        /// <summary>The number that is printed on the icon. If it is below 1, there is none.</summary>
        public int SeasonNo { get; init; }

        public bool IsPartsItem() => Type1 == (int)EItemType1.kEquip;

        public bool CheckBalloonItem() => IsPartsItem() && Type3 == (int)EPartsEquipRegion.kBubble;

        public bool IsWearable() => (EItemType1)Type1 is EItemType1.kEquip or EItemType1.kProfileBorder;

        public bool IsExpirable() => IsWearable() || (EItemType1)Type1 is EItemType1.kBoost or EItemType1.kEmoticon;

        /// <summary>
        /// Returns the character for whom the item is; 0 for all characters. Returns null if the item isn't for characters.
        /// </summary>
        public int? GetDedicatedCharacterID() => IsPartsItem() || Type1 == (int)EItemType1.kEmoticon ? Type2 : null;
    }
}
