using Kiv.Client.Platform;
using Kiv.Client.Tutorials;
using Kiv.Client.WebImages;
using Kiv.Engine.Drawing;
using Kiv.Engine.Ui;

namespace Kiv.Client.Shops;

/// <summary>A banner for an offer. If it names both a product and a place for offers, a click on it sells the product.</summary>
public sealed class ShopBannerScrollItemData : JOVScrollItemData
{
    public const int BANNER_WIDTH = 748, BANNER_HEIGHT = 168;

    public Texture? Banner { get; init; }
    public string PlacementID { get; init; } = "";
    public string BillingPID { get; init; } = "";
    public override object? Subject => BillingPID;
    public bool IsAvailableForPurchase => PlacementID != "" && BillingPID != "";
    public StoreProduct? Product => IsAvailableForPurchase ? StoreProduct.Find(row => row.PID == BillingPID) : null;

    /// <summary>
    /// Creates the banner, with its picture in the player's language if there is one. The picture's address is a web address or the path of a
    /// resource.
    /// </summary>
    public static ShopBannerScrollItemData Of(ShopBannerData banner, WebImageDownloader? downloader)
    {
        var address = banner.Urls.Find(url => url.language_type == I18N.ToServerType(I18N.Locale))?.text ?? "";
        return new()
        {
            Banner = address.Contains("://") ? downloader?.GetTexture(address, BANNER_WIDTH, BANNER_HEIGHT) : JOVResources.Load<Texture>(address),
            BillingPID = banner.GetBillingPID(), PlacementID = banner.GetPlacementID(),
        };
    }

    /// <summary>Offers the banner's product at once, because there is no list of offers to open first.</summary>
    public void Execute()
    {
        if (TutorialManager.Instance.IsRunning || Product is not { IsSoldOut: false } product)
            return;
        OfferwallWrapper.RequestContent(PlacementID);
        product.Buy(showsContents: true);
    }
}

public sealed class ShopBannerScrollItem : JOVScrollItem<ShopBannerScrollItemData>
{
    public JOVRawImage BannerImage = null!;
    public JOVButton ExecuteButton = null!;
    public JOVText OfferName = null!, PriceLabel = null!, RestrictionLabel = null!;

    public override void Init() => ExecuteButton.Clicked += () => Data.Execute();

    protected override void Show(ShopBannerScrollItemData banner)
    {
        var product = banner.Product;
        BannerImage.Texture = banner.Banner;
        ExecuteButton.Object.ActiveSelf = banner.IsAvailableForPurchase;
        ExecuteButton.SetEnable(product is { IsSoldOut: false });
        OfferName.Text = product?.Name ?? "";
        PriceLabel.Text = product?.PriceText ?? "";
        RestrictionLabel.Text = product is { Item.PurchaseCount: > 0 and var limit } ? I18N.Format("CASHHOP:WORD_PURCHASE_LIMIT", product.Bought, limit) : "";
    }
}

/// <summary>
/// Shows one banner at a time, with a dot for each. The banners change automatically, but not while the player points at them or has the
/// focus on them.
/// </summary>
public sealed class BannerStrip : Component, IUpdate, IPointerEnter, IPointerExit
{
    private const float CONST_AUTO_SNAP_PERIOD_SECOND = 5, CONST_LINEAR_DURATION_SECOND = 0.2f;

    private float _elapsed;
    private bool _isPointedAt;

    public JOVScrollView List = null!;
    public JOVButton[] Pages = [];
    public JOVImage[] Dots = [];

    public int ShowBannerIndex => (int)MathF.Round(List.ScrollPosition / ShopBannerScrollItemData.BANNER_WIDTH);

    private bool HasFocus => EventSystem.Current is { ShowsFocus: true, Selected: { } selected } && selected.IsBelow(Object);

    public void OnPointerEnter(PointerEvent pointer) => _isPointedAt = true;

    public void OnPointerExit(PointerEvent pointer) => _isPointedAt = false;

    public void Update()
    {
        var count = List.NumberOfItems;
        _elapsed = List.IsTweening || _isPointedAt || HasFocus ? 0 : _elapsed + Host.Clock.Delta;
        if (_elapsed >= CONST_AUTO_SNAP_PERIOD_SECOND && count > 1)
            BannerScrollSnap((ShowBannerIndex + 1) % count);
        foreach (var (index, dot) in Dots.Index())
        {
            Pages[index].Object.ActiveSelf = index < count;
            dot.Color = dot.Color with { A = index == ShowBannerIndex % Dots.Length ? 1 : 0.3f };
        }
    }

    protected override void OnStart()
    {
        foreach (var (index, page) in Pages.Index())
            page.Clicked += () => BannerScrollSnap(index);
    }

    protected override void OnDisable() => _isPointedAt = false;

    private void BannerScrollSnap(int index)
    {
        _elapsed = 0;
        List.JumpToDataIndex(index, new StJumpDataConfig(false, 0, ETweenType.kLinear, CONST_LINEAR_DURATION_SECOND, null));
    }
}
