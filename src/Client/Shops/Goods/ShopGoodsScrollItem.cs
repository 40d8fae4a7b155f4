/*
 * Draws one shop card and turns clicks on it into the callbacks of its data. Init connects the
 * buttons, and the handlers read Data only when clicked, so they act on the goods that the card
 * holds by then. Show works out the price first, because the discount and the red dot depend on
 * it, and fills the state label before the buttons that read it. Some marks also depend on whether
 * the card lies in a section of the recommendations.
 */
using Kiv.Client.Widgets;
using Kiv.Engine.Ui;
using Kiv.Tables;
using Kiv.Tables.Economy.Shops;
using static Kiv.Client.Shops.ShopGoodsScrollItemData.EShopGoodsMode;
using static Kiv.Client.Shops.ShopRowLayoutScrollItemData.EShopRowItemLayoutType;

namespace Kiv.Client.Shops;

/// <summary>The card for a row of the shop's table. All shops and all card templates use it.</summary>
public sealed class ShopGoodsScrollItem : JOVScrollItem<ShopGoodsScrollItemData>
{
    public GoodsPicture Picture = null!;
    public GoodsTag Tag = null!, Discount = null!;
    public PriceTag Price = null!;
    public JOVButton Card = null!, BuyBtn = null!, RequestBtn = null!;
    public JOVText ItemName = null!, StateText = null!, LimitText = null!;
    public SceneObject CheckMark = null!, RedDotTag = null!, Dim = null!, GiftSign = null!;

    private bool CanBuy => Data.LimitString == "" && !Data.ActiveDim;

    public override void Init()
    {
        Card.Clicked += () =>
        {
            (Data.DisplayMode != kOneClickBuy ? Data.PreViewBtn : CanBuy ? Data.BuyBtn : null)?.Invoke(Data);
            // This runs after the callback, so a change that the callback makes to ActiveCheck
            // already counts. The focus stays on the card if the goods are dimmed or carry a state
            // label.
            if ((Data.ActiveCheck || (Data.PreViewBtn == null && BuyBtn.TakesFocus)) && !Data.ActiveDim && StateText.Text == "")
                EventSystem.Current?.LeadOn(BuyBtn.Object);
        };
        // In kReqeustAndPresent mode, the same button sends a present instead of buying.
        BuyBtn.Clicked += () => (Data.DisplayMode == kReqeustAndPresent ? Data.SendPresent : Data.BuyBtn)?.Invoke(Data);
        RequestBtn.Clicked += () => Data.RequestPresent?.Invoke(Data);
    }

    protected override void Show(ShopGoodsScrollItemData goods)
    {
        var row = goods.ShopDescData;
        // The index is the first choice whose period fits the filter, or 1 if none does.
        var (_, price, listPrice) = row.GetOption(ShopUtil.DefaultPurchaseIndex(row, goods.AvaliablePurchaseType));
        // A DynamicPrice of 0 means that the row's price holds. RestPrice overrides both: with a
        // price of 800, a list price of 1000 and a RestPrice of 300, both prices become 300, so
        // GetPriceRateString returns an empty text.
        price = goods.DynamicPrice != 0 ? goods.DynamicPrice : price;
        // Don't show the price of the missing pieces as a discount.
        if (goods.RestPrice > 0)
            price = listPrice = goods.RestPrice;
        Picture.Show(row);
        var section = Object.FindAbove<ShopRowLayoutScrollItem>()?.Data.DisplayLayoutType;
        // For free goods outside a section, the list price is passed as 0. Inside a section it is
        // passed even then.
        Price.Show((EMoneyType)row.SalePriceType, price, price > 0 || section != null ? listPrice : 0, isForSale: section == null);
        // Among the recommendations, only the discount shows a sale. Large cards also have no tag for popular goods.
        var tag = (ETagType)row.TagType;
        Tag.Show(section == null || tag == ETagType.kNew || (tag == ETagType.kPopular && section == kGrid) ? tag : ETagType.kNone);
        Discount.Show(ETagType.kNone, ShopUtil.GetPriceRateString(listPrice, price));
        ItemName.Text = ShopUtil.GetShopItemString(row, row.Name);

        StateText.Text = goods.OwnString;
        LimitText.Text = goods.LimitString;
        LimitText.Object.Parent!.ActiveSelf = goods.LimitString != "";
        StateText.Object.Parent!.ActiveSelf = StateText.Text != "";
        BuyBtn.SetEnable(StateText.Text == "" && CanBuy);
        // The card does the same, so that arrows stop once on each.
        BuyBtn.TakesFocus = goods.DisplayMode != kOneClickBuy;
        // Only the limit counts here, so a dimmed card still accepts a request.
        RequestBtn.SetEnable(goods.LimitString == "");
        RequestBtn.Object.ActiveSelf = StateText.Text == "" && goods.DisplayMode is kBuyAndReqeust or kReqeustAndPresent;
        GiftSign.ActiveSelf = StateText.Text == "" && goods.DisplayMode == kReqeustAndPresent;
        CheckMark.ActiveSelf = goods.ActiveCheck && goods.DisplayMode != kOneClickBuy
            && (row.GetCategory(), row.SubCategory) is not (ShopTableEnums.ECategory.kBenefit, 1);
        Dim.ActiveSelf = goods.ActiveDim;
        // This tests the final price, after DynamicPrice and RestPrice have been applied.
        RedDotTag.ActiveSelf = price == 0 && !goods.ActiveDim && section == null;
    }
}
