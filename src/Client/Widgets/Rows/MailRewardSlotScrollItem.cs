/*
 * Shows rewards as icons, either one to a row or several side by side. A record is made from an
 * item id and a count, and MailRewardSlotScrollItem passes both to its RewardIcon.
 * RewardGroupScrollItem has no drawing of its own: it hands each record of its group to a nested
 * reward row.
 */
using Kiv.Engine.Drawing;
using Kiv.Tables.Items;

namespace Kiv.Client.Widgets;

/// <summary>One reward in a mail or in another list of rewards.</summary>
public sealed class MailRewardSlotScrollItemData : JOVScrollItemData
{
    public int ItemID { get; set; }

    /// <summary>For an item that expires, the number of minutes. 0 means that it never expires.</summary>
    public int ItemCount { get; set; }
    public string ItemName { get; set; } = "";
    public bool CanShowTooltip { get; set; } = true;
    public Action<MailRewardSlotScrollItemData>? OnClickEvent { get; set; }

    public Sprite? ItemImage => UIResourceWrapper.LoadItemSprite(ItemID);
    public bool IsSmallSizeType => IsSmallSizeItemType(ItemID);

    public static MailRewardSlotScrollItemData Create(PbItem item) => Create(item.item_id, item.count_delta);

    /// <summary>
    /// Looks the name up once, here, whereas ItemImage and IsSmallSizeType are worked out from
    /// ItemID at each read.
    /// </summary>
    public static MailRewardSlotScrollItemData Create(int itemID, int count) =>
        new() { ItemID = itemID, ItemCount = count, ItemName = DataTableWrapper.NameOf(ItemTable.GetTableRow(itemID)) };

    public static bool IsSmallSizeItemType(int itemID) => ItemTable.GetItemType(itemID) is EItemType1.kMoney or EItemType1.kMegaphone;
}

public sealed class MailRewardSlotScrollItem : JOVScrollItem<MailRewardSlotScrollItemData>
{
    public RewardIcon Icon = null!;
    public JOVText? RewardItemNameText;

    protected override void Show(MailRewardSlotScrollItemData data)
    {
        Icon.Show(data.ItemID, data.ItemCount);
        Icon.HasTooltip = data.CanShowTooltip;
        // Assigned and not added, so that a reused row drops the handler of its earlier record.
        // The lambda holds the record it was made for.
        Icon.OnClick = () => data.OnClickEvent.SafeInvoke(data);
        RewardItemNameText?.Text = data.ItemName;
    }
}

public sealed class RewardGroupScrollItemData : JOVScrollItemData
{
    public List<MailRewardSlotScrollItemData> RewardItemDatas { get; } = [];
}

/// <summary>Several rewards in one row. Rewards without a place in the row aren't shown.</summary>
public sealed class RewardGroupScrollItem : JOVScrollItem<RewardGroupScrollItemData>
{
    public MailRewardSlotScrollItem[] RewardItems = [];

    protected override void Show(RewardGroupScrollItemData data)
    {
        foreach (var (index, slot) in RewardItems.Index())
        {
            // Slots beyond the list are switched off and must not be refreshed, because the index
            // would be out of range. With 4 slots and 2 rewards, slots 0 and 1 are filled, and 2
            // and 3 are hidden.
            slot.Object.ActiveSelf = index < data.RewardItemDatas.Count;
            if (slot.Object.ActiveSelf)
                slot.RefreshItemView(data.RewardItemDatas[index]);
        }
    }
}
