using Kiv.Client.Ui.Framework.Lists;
using Kiv.Tables.Economy.Shops;

namespace Kiv.Client.Widgets.Shop;

/// <summary>What a purchase or gift popup is handed: one entry, or several for gifts.</summary>
public sealed class GoodsItems
{
    public GoodsItemInfo ItemInfo { get; } = new();
    public List<GoodsItemInfo> ItemInfos { get; } = [];
}

public sealed class GoodsItemInfo
{
    public ShopGoodsScrollItemData? ItemData { get; private set; }
    public int Count { get; private set; }

    public void Apply(ShopGoodsScrollItemData itemData, int count) => (ItemData, Count) = (itemData, count);
}

/// <summary>A card in a shop.</summary>
public class ShopGoodsScrollItemData : JOVScrollItemData
{
    public required ShopTable.ShopData ShopDescData { get; set; }
}

/// <summary>A line in the bag of a purchase popup.</summary>
public class ShopPurchaseGoodsScrollItemData : JOVScrollItemData
{
    public required ShopTable.ShopData ShopDescData { get; set; }

    /// <summary>The chosen option of the shop's row, 1 to 3.</summary>
    public int PurchaseIndex { get; set; }
    public bool IsPurchasable { get; set; } = true;

    /// <summary>Ticked to be bought.</summary>
    public bool ActiveGoods { get; set; } = true;
}
