using Kiv.Tables.Items;
using static Kiv.Tables.Items.ItemTableEnums.ItemType3;

namespace Kiv.Client.Widgets;

/// <summary>An item of the player's inventory in a list.</summary>
public class InventorySlotScrollItemData : JOVScrollItemData
{
    public int ItemID { get; set; }

    /// <summary>The id of the only character who can use the item, or 0 for all characters.</summary>
    public int CharacterId { get; set; }
    public bool IsNew { get; set; }
    public bool IsUsing { get; set; }
    public Action<InventorySlotScrollItemData>? OnSelectAction { get; set; }
}

public sealed class CharacterAutoEmojiScrollItemData : InventorySlotScrollItemData
{
    /// <summary>The item id of the entry for "no emoji".</summary>
    public const int NOT_EQUIP_ID = -1;

    public EPartsEquipRegion PartType { get; set; }
    public string NameText { get; set; } = "";
    public bool Selected { get; set; }
}

public sealed class CharacterAutoEmojiScrollItem : JOVScrollItem<CharacterAutoEmojiScrollItemData>
{
    public JOVButton MainButton = null!;
    public JOVText LabelAutoEmojiName = null!, LabelExpireTime = null!, CostumePointText = null!;
    public SceneObject CostumePointRoot = null!, NewTag = null!;
    public SceneObject[] GradeObjs = [];

    public override void Init() => MainButton.Clicked += () =>
    {
        // Stored in a variable, because the handler may assign another record to this row.
        var data = Data;
        if (data.Selected)
            return;
        data.OnSelectAction?.Invoke(data);
        data.Selected = true;
    };

    protected override void Show(CharacterAutoEmojiScrollItemData data)
    {
        var item = ItemTable.GetTableRow(data.ItemID);
        (MainButton.IsChosen, LabelAutoEmojiName.Text, NewTag.ActiveSelf) = (data.Selected, data.NameText, data.IsNew);
        CostumePointRoot.ActiveSelf = item != null;
        CostumePointText.Text = $"{item?.CostumePoint}";
        LabelExpireTime.Text = item == null ? ""
            : DataManager.Inventory.GetPartItemById(item.ID) is { CanExpire: true } owned
                ? DateTimeUtility.LeftTimeToString(ServerTime.Until(owned.ExpiresOn))
                : I18N.Get("SHOP:WORD_SHELF_LIFE_PERMANENT");
        foreach (var (index, mark) in GradeObjs.Index())
            mark.ActiveSelf = item?.Grade == index + 1;
    }
}
