/*
 * Offers goods as gifts in two ways: the basket button passes everything that the character is
 * trying on, and the button on a card passes that card's goods alone. The step that goes with them
 * decides what the gift popup lets the player do.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Platform;

namespace Kiv.Client.Shops;

/// <summary>The gift shop. It ignores which goods the player owns, and their level, because the goods are for a friend.</summary>
public sealed class PanelImplNewPresentShop(StageImplShop shop, ProxyData_Shop view) : ShopPanelImplBase(shop, view)
{
    protected override IReadOnlyList<EShopCategory> Tabs { get; } = [EShopCategory.kSet, EShopCategory.kCostume, EShopCategory.kDecoration];

    protected override bool SellsGifts => true;

    public override void OpenShop(StOpenShopData data)
    {
        base.OpenShop(data);
        // The outfit is read and copied at the click, not when the shop opens. With kPresent the
        // player can untick pieces, but can't ask for them.
        Proxy.BasketPurchase.Value = () => OpenPresent([.. Fitting.CurrentPreviewEquips], PopupImplPresent.EPresentPopupStep.kPresent);
        OfferwallWrapper.RequestContent("enter_giftshop");
    }

    protected override List<JOVScrollItemData> CreateRows() =>
    [
        .. Page.Rows(SelectCharacterID).Where(row => row.IsOnGift).Select(row => new ShopGoodsScrollItemData
        {
            ShopDescData = row, ContentsItemId = row.ItemID, AvaliablePurchaseType = ShopUtil.EPurchaseType.kPermanent, BuyBtn = BuyBtnAction,
        }),
    ];

    /// <summary>
    /// With kPresentAll the player can either send these goods or ask a friend for them.
    /// </summary>
    protected override void BuyBtnAction(ShopGoodsScrollItemData goods) => OpenPresent([goods.ShopDescData], PopupImplPresent.EPresentPopupStep.kPresentAll);
}
