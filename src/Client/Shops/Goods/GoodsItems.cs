using Kiv.Tables.Economy.Shops;

namespace Kiv.Client.Shops;

/// <summary>What a purchase popup is handed.</summary>
public sealed class GoodsItems
{
    public GoodsItemInfo ItemInfo { get; } = new();

    public static GoodsItems Of(ShopGoodsScrollItemData goods)
    {
        var items = new GoodsItems();
        items.ItemInfo.Apply(goods, 1);
        return items;
    }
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
    /// <summary>The card's buttons. A click on its picture previews, but buys in the last mode.</summary>
    public enum EShopGoodsMode { kBuy, kBuyAndReqeust, kReqeustAndPresent, kOneClickBuy }

    public required ShopTable.ShopData ShopDescData { get; set; }
    public ShopUtil.EPurchaseType AvaliablePurchaseType { get; set; }
    public EShopGoodsMode DisplayMode { get; set; } = EShopGoodsMode.kOneClickBuy;

    /// <summary>It is being tried on.</summary>
    public bool ActiveCheck { get; set; }

    /// <summary>Sold out.</summary>
    public bool ActiveDim { get; set; }

    public string OwnString { get; set; } = "";

    /// <summary>Why it can't be bought yet.</summary>
    public string LimitString { get; set; } = "";

    /// <summary>False where the player has no purchase left.</summary>
    public bool IsBuyable { get; set; } = true;

    /// <summary>The server's price in place of the table's; 0 for none.</summary>
    public int DynamicPrice { get; set; }

    /// <summary>What the missing pieces of a set cost a player who owns others of it; 0 for the whole price.</summary>
    public int RestPrice { get; set; }

    public int SlotIndex { get; set; }
    public Action<ShopGoodsScrollItemData>? PreViewBtn { get; set; }
    public Action<ShopGoodsScrollItemData>? BuyBtn { get; set; }
    public Action<ShopGoodsScrollItemData>? RequestPresent { get; set; }
    public Action<ShopGoodsScrollItemData>? SendPresent { get; set; }

    /// <summary>A card that says whether the player owns the goods, or is too low for them.</summary>
    public static ShopGoodsScrollItemData Of(ShopTable.ShopData row, Action<ShopGoodsScrollItemData>? buy = null)
    {
        var (own, limit) = ShopUtil.GetStateStrings(row);
        return new() { ShopDescData = row, ContentsItemId = row.ItemID, OwnString = own, LimitString = limit, BuyBtn = buy };
    }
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

    public ShopUtil.EPurchaseType AvaliablePurchaseType { get; set; }

    /// <summary>Shows the one price of the chosen option, and no others to choose from.</summary>
    public bool IgnorePeriods { get; set; }

    /// <summary>In place of the table's price.</summary>
    public int? DynamicPrice { get; set; }

    public string OwnString { get; set; } = "";
    public string LimitString { get; set; } = "";

    /// <summary>Why it can't be bought, or wasn't given.</summary>
    public string PurchaseLimitedString { get; set; } = "";

    /// <summary>Nothing on it can be changed any more.</summary>
    public bool ActiveContentsBlock { get; set; }

    /// <summary>The player still has to pay it.</summary>
    public bool IsOwed { get; set; } = true;

    /// <summary>Of a gift.</summary>
    public string ReceiverOpenID { get; set; } = "";

    /// <summary>Without it the line can't be unticked.</summary>
    public Action<ShopPurchaseGoodsScrollItemData>? BuyCheckBtn { get; set; }

    public Action? OnChangedPeriodInfo { get; set; }
    public bool IsCharged => IsPurchasable && ActiveGoods;
    public int Price => DynamicPrice ?? ShopDescData.GetOption(PurchaseIndex).Price;

    public static ShopPurchaseGoodsScrollItemData Of(ShopTable.ShopData row)
    {
        var (own, limit) = ShopUtil.GetStateStrings(row);
        var isOpen = own == "" && limit == "";
        return new()
        {
            ShopDescData = row, PurchaseIndex = row.GetDefaultChoice(), OwnString = own, LimitString = limit, IsPurchasable = isOpen, ActiveGoods = isOpen,
        };
    }
}
