using Kiv.Tables.Economy.Shops;

namespace Kiv.Client.Shops;

/// <summary>The goods that a purchase popup gets.</summary>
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
    /// <summary>
    /// The buttons on the card. A click on its picture shows the goods on the character, but with kOneClickBuy it buys them.
    /// </summary>
    public enum EShopGoodsMode { kBuy, kBuyAndReqeust, kReqeustAndPresent, kOneClickBuy }

    public required ShopTable.ShopData ShopDescData { get; set; }
    public override object? Subject => ShopDescData.ID;
    public ShopUtil.EPurchaseType AvaliablePurchaseType { get; set; }
    public EShopGoodsMode DisplayMode { get; set; } = EShopGoodsMode.kOneClickBuy;

    /// <summary>True while the character wears the goods.</summary>
    public bool ActiveCheck { get; set; }

    /// <summary>True if the goods are sold out.</summary>
    public bool ActiveDim { get; set; }

    public string OwnString { get; set; } = "";

    /// <summary>The reason why the player can't buy the goods yet.</summary>
    public string LimitString { get; set; } = "";

    /// <summary>The server's price, which replaces the one in the table; 0 if there is none.</summary>
    public int DynamicPrice { get; set; }

    /// <summary>For a set, the price of the pieces that the player doesn't own yet; 0 if they must pay the whole price.</summary>
    public int RestPrice { get; set; }

    public int SlotIndex { get; set; }
    public Action<ShopGoodsScrollItemData>? PreViewBtn { get; set; }
    public Action<ShopGoodsScrollItemData>? BuyBtn { get; set; }
    public Action<ShopGoodsScrollItemData>? RequestPresent { get; set; }
    public Action<ShopGoodsScrollItemData>? SendPresent { get; set; }

    /// <summary>Creates a card that shows whether the player owns the goods, or which level they need.</summary>
    public static ShopGoodsScrollItemData Of(ShopTable.ShopData row, Action<ShopGoodsScrollItemData>? buy = null)
    {
        var (own, limit) = ShopUtil.GetStateStrings(row);
        return new() { ShopDescData = row, ContentsItemId = row.ItemID, OwnString = own, LimitString = limit, BuyBtn = buy };
    }
}

/// <summary>A line in the list of a purchase popup.</summary>
public class ShopPurchaseGoodsScrollItemData : JOVScrollItemData
{
    public required ShopTable.ShopData ShopDescData { get; set; }

    /// <summary>The number of the chosen option in the shop's row, from 1 to 3.</summary>
    public int PurchaseIndex { get; set; }
    public bool IsPurchasable { get; set; } = true;

    /// <summary>True if the line is ticked. Only ticked lines are bought.</summary>
    public bool ActiveGoods { get; set; } = true;

    public ShopUtil.EPurchaseType AvaliablePurchaseType { get; set; }

    /// <summary>True to show only the price of the chosen option, without the other options.</summary>
    public bool IgnorePeriods { get; set; }

    /// <summary>The price that replaces the one in the table; null for the table's price.</summary>
    public int? DynamicPrice { get; set; }

    public string OwnString { get; set; } = "";
    public string LimitString { get; set; } = "";

    /// <summary>The reason why the goods can't be bought or weren't sent.</summary>
    public string PurchaseLimitedString { get; set; } = "";

    /// <summary>True if the player can't change the line any more.</summary>
    public bool ActiveContentsBlock { get; set; }

    /// <summary>True if the player still has to pay for the line.</summary>
    public bool IsOwed { get; set; } = true;

    public bool IsGift { get; init; }

    /// <summary>The id of the friend who gets the gift.</summary>
    public string ReceiverOpenID { get; set; } = "";

    /// <summary>Runs when the player ticks or unticks the line. If null, the line has no tick.</summary>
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
