/*
 * Fills the shop's cards for gems and for packages or special offers. Data objects carry the
 * product details and the click action, and the matching scroll items copy them into labels,
 * pictures and tags in Show. The gem card gets finished texts, while the package card reads its
 * StoreProduct when it is shown. For gems sold for real money, a click leads to StoreProduct.Buy.
 * A card for an advertisement is also refreshed in Update, which overrules what Show wrote.
 */
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables;
using Kiv.Tables.Economy.Shops;

namespace Kiv.Client.Shops;

public sealed class MoneyShopGoodsScrollItemData : JOVScrollItemData
{
    /// <summary>
    /// True for gems that the player gets for watching an advertisement. The card's button and texts then show the advertisement's state.
    /// </summary>
    public bool IsRewardedAd { get; init; }

    public string Name { get; init; } = "";
    public string PriceText { get; init; } = "";
    public string BonusText { get; init; } = "";
    public ETagType ETagType { get; init; }

    /// <summary>Replaces the usual text of the label.</summary>
    public string TagText { get; init; } = "";
    public Sprite? GoodsImage { get; init; }

    /// <summary>The price in gems; null if the product costs real money.</summary>
    public int? Gems { get; init; }
    public EMoneyType Money { get; init; } = EMoneyType.kDiamond;
    public bool IsSoldOut { get; init; }
    public Action? OnClickAction { get; init; }

    /// <summary>Creates a card that sells gems for real money.</summary>
    public static MoneyShopGoodsScrollItemData Of(StoreProduct product)
    {
        // The same name goes to the card and to Buy, so a confirmation popup names the amount of
        // gems and not the product's usual name.
        var name = I18N.Format("CASHSHOP:PRODUCT_DIAMOND_COUNT", product.Item.DiaAmount);
        // Texts and the sold-out state are worked out once here, so a later purchase becomes
        // visible only through a new object. The remaining count appears only if the product has a
        // limit, has no badge and isn't sold out: with a limit of 3 and 1 bought, the text gets 2.
        return new()
        {
            ContentsItemId = product.Row.ID,
            Name = name,
            PriceText = product.PriceText,
            IsSoldOut = product.IsSoldOut,
            BonusText = product.BonusText,
            ETagType = (ETagType)product.Item.BadgeType,
            TagText = product is { Item: { PurchaseCount: > 0, BadgeType: 0 }, IsSoldOut: false }
                ? I18N.Format(product.IsFree ? "CASHSHOP:WORD_GIFTS_LEFT" : "COMMON:WORD_PURCHASE_COUNT_LEFT",
                    product.Item.PurchaseCount - product.Bought) : "",
            GoodsImage = product.Picture,
            OnClickAction = () => product.Buy(showsContents: false, name),
        };
    }
}

public sealed class MoneyShopGoodsScrollItem : JOVScrollItem<MoneyShopGoodsScrollItemData>, IUpdate
{
    public JOVText NameLabel = null!, BonusLabel = null!, PriceLabel = null!;
    public JOVImage GoodsImage = null!;
    public JOVButton PurchaseButton = null!;
    public GoodsTag Tag = null!;
    public PriceTag Price = null!;

    /// <summary>
    /// Data is read at the click, not at the subscription, so this one handler runs the action of
    /// whichever offer the card holds then.
    /// </summary>
    public override void Init() => PurchaseButton.Clicked += () => Data.OnClickAction.SafeInvoke();

    public void Update()
    {
        // The pattern also rejects null, so a card without data stops here.
        if (Data is not { IsRewardedAd: true })
            return;
        var state = DataManager.User.CustomData.TimeRewardRewardedAdState.Value.RenderSource;
        var daily = ConfigPromotionTable.GetTableRow("Promotion:DailyPromotionCount")?.IntValue ?? 0;
        ShowBonus(state.ShowRemainCount ? I18N.Format("CASHSHOP:WORD_DAILY_FREE_DIAMOND", daily, state.RemainCount) : "");
        PriceLabel.Text = state.RemainAdTimeText != "" ? state.RemainAdTimeText : I18N.Get("CASHSHOP:WORD_FREE_DIAMOND");
        // One flag drives both the button and the tag, so the card is marked as new exactly while
        // it can be pressed.
        PurchaseButton.SetEnable(state.ShowNewTag);
        Tag.Show(state.ShowNewTag ? ETagType.kNew : ETagType.kNone);
    }

    protected override void Show(MoneyShopGoodsScrollItemData offer)
    {
        NameLabel.Text = offer.Name;
        PriceLabel.Text = offer.PriceText;
        GoodsImage.Sprite = offer.GoodsImage;
        PurchaseButton.SetEnable(!offer.IsSoldOut);
        PurchaseButton.IsDefault = offer.Gems == null;
        // The separate price display is only for offers in gems. Real-money offers hide it and
        // rely on PriceLabel.
        Price.Object.ActiveSelf = offer.Gems != null;
        if (offer.Gems is { } gems)
            Price.Show(offer.Money, gems);
        ShowBonus(offer.BonusText);
        Tag.Show(offer.ETagType, offer.TagText);
    }

    /// <summary>
    /// Switches off the label's parent, not just the label, so nothing around an empty bonus text
    /// stays visible.
    /// </summary>
    private void ShowBonus(string text) => (BonusLabel.Text, BonusLabel.Object.Parent!.ActiveSelf) = (text, text != "");
}

/// <summary>
/// Holds the product itself, so the price and the number bought are looked up each time the card is
/// shown.
/// </summary>
public sealed class ShopPackageGoodScrollItemData : JOVScrollItemData
{
    public required StoreProduct Product { get; init; }
    public Action? OnClickAction { get; init; }

    /// <summary>The limit of purchases in a special offer; null for the product's usual limit.</summary>
    public int? Limit { get; init; }
}

/// <summary>The card of a package or a special offer.</summary>
public sealed class ShopPackageGoodScrollItem : JOVScrollItem<ShopPackageGoodScrollItemData>
{
    public JOVText NameLabel = null!, CountLabel = null!, PriceLabel = null!, GemsLabel = null!;
    public JOVImage GoodsImage = null!;
    public JOVButton PurchaseButton = null!;
    public GoodsTag Tag = null!, SaleTag = null!;
    public ItemStrip ProductItems = null!;
    public SceneObject NewRedDotTag = null!, Dim = null!, GemIcon = null!;

    public override void Init() => PurchaseButton.Clicked += () => Data.OnClickAction.SafeInvoke();

    protected override void Show(ShopPackageGoodScrollItemData package)
    {
        var (product, item) = (package.Product, package.Product.Item);
        // The limit of a special offer takes precedence over the product's own. With a limit of 3
        // and 1 bought, 2 are left; buying more than the limit still gives 0, which the checks
        // below depend on.
        var left = Math.Max(0, (package.Limit ?? item.PurchaseCount) - product.Bought);
        NameLabel.Text = product.Name;
        GoodsImage.Sprite = product.Picture;
        PriceLabel.Text = product.PriceText;
        CountLabel.Text = package.Limit is { } limit ? I18N.Format("CASHHOP:WORD_PURCHASE_LIMIT", product.Bought, limit)
            : I18N.Format("COMMON:WORD_PURCHASE_COUNT_LEFT", left);
        // Show the number in large letters if the product contains only gems, because nothing else distinguishes these products.
        var areGemsOnly = item.PackID.Length == 0;
        (GemIcon.ActiveSelf, GemsLabel.Text) = (areGemsOnly, areGemsOnly ? $"{item.DiaAmount}" : "");
        ProductItems.Show(areGemsOnly ? [] : item.GetGoods());
        // A special offer has its own label, which replaces the badge and the discount.
        Tag.Show(package.Limit == null ? (ETagType)item.BadgeType : ETagType.kNone);
        // A special offer shows the text for its DiscountTag, if it has one. Other products show a
        // percentage, such as -20% for a DiscountValue of 20, but not if they are free.
        SaleTag.Show(ETagType.kNone, package.Limit != null ? (item.DiscountTag == "" ? "" : I18N.Get(item.DiscountTag))
            : item.DiscountValue > 0 && !product.IsFree ? $"-{item.DiscountValue}%" : "");
        (NewRedDotTag.ActiveSelf, Dim.ActiveSelf) = (product.IsGift && left > 0, left == 0);
        PurchaseButton.SetEnable(left > 0);
    }
}
