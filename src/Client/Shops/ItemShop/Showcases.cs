/*
 * Draws the promotions and the sections of the recommendations. A banner's data finds its product
 * in the store, and its list item shows the picture, the button and the purchase limit from that.
 * A section's item holds one list for each layout, activates the one its data names and gives it
 * the cards.
 */
using Kiv.Client.Platform;
using Kiv.Client.Tutorials;
using Kiv.Client.Ui.Framework.Controls;
using Kiv.Client.Ui.Framework.Lists;
using Kiv.Client.Ui.Framework.Texts;
using Kiv.Engine.Drawing;
using Kiv.Engine.Scene;
using Kiv.Tables.Texts;

namespace Kiv.Client.Shops;

/// <summary>A promotion. One that names both a product and a placement of the offer wall sells that product.</summary>
public sealed class ShopBannerScrollItemData : JOVScrollItemData
{
    public const int BANNER_WIDTH = 748, BANNER_HEIGHT = 168;

    public Texture? Banner { get; init; }
    public string PlacementID { get; init; } = "";
    public string BillingPID { get; init; } = "";
    /// <summary>
    /// A banner with only one of the two IDs, or neither, is just a picture: Product is null and
    /// Show hides the button.
    /// </summary>
    public bool IsAvailableForPurchase => PlacementID != "" && BillingPID != "";
    /// <summary>
    /// Searched again at each read, so that Show and Execute judge the product as it is at that
    /// moment.
    /// </summary>
    public StoreProduct? Product => IsAvailableForPurchase ? StoreProduct.Find(row => row.PID == BillingPID) : null;

    /// <summary>Only a product with a limit that isn't reached opens its placement.</summary>
    public void Execute()
    {
        // A missing product fails the pattern as well. While a tutorial runs, a click does
        // nothing.
        if (!TutorialManager.Instance.IsRunning && Product is { IsSoldOut: false, Item.PurchaseCount: > 0 })
            OfferwallWrapper.RequestContent(PlacementID);
    }
}

public sealed class ShopBannerScrollItem : JOVScrollItem<ShopBannerScrollItemData>
{
    public JOVRawImage BannerImage = null!;
    public JOVButton ExecuteButton = null!;
    public JOVText RestrictionLabel = null!;

    /// <summary>
    /// Data is read at the click, so this one subscription serves whichever banner the item shows
    /// by then.
    /// </summary>
    public override void Init() => ExecuteButton.Clicked += () => Data.Execute();

    protected override void Show(ShopBannerScrollItemData banner)
    {
        // Read once, because each access searches the store. Without a product, the button is
        // disabled and both numbers of the label are 0.
        var product = banner.Product;
        (BannerImage.Texture, ExecuteButton.Object.ActiveSelf) = (banner.Banner, banner.IsAvailableForPurchase);
        ExecuteButton.SetEnable(product is { IsSoldOut: false });
        RestrictionLabel.Text = I18N.Format("CASHHOP:WORD_PURCHASE_LIMIT", product?.Bought ?? 0, product?.Item.PurchaseCount ?? 0);
    }
}

/// <summary>One section of a page of recommendations.</summary>
public sealed class ShopRowLayoutScrollItemData : JOVScrollItemData
{
    /// <summary>
    /// The values are indexes into Layouts, so kBanner needs its list at 2 and kPackage at 3. A new
    /// or moved value needs the same change in that array.
    /// </summary>
    public enum EShopRowItemLayoutType { kHrizontal, kGrid, kBanner, kPackage }

    public EShopRowItemLayoutType DisplayLayoutType { get; init; } = EShopRowItemLayoutType.kGrid;
    public bool IsUseBackground { get; init; } = true;
    public string LayoutTitle { get; init; } = "";

    /// <summary>Goods, banners or packages, as the layout says.</summary>
    public List<JOVScrollItemData> Cards { get; init; } = [];
}

public sealed class ShopRowLayoutScrollItem : JOVScrollItem<ShopRowLayoutScrollItemData>
{
    public SceneObject Background = null!;
    public JOVText Title = null!;

    /// <summary>In the order of the layout types.</summary>
    public JOVScrollView[] Layouts = [];

    protected override void Show(ShopRowLayoutScrollItemData section)
    {
        (Background.ActiveSelf, Title.Text) = (section.IsUseBackground, section.LayoutTitle);
        foreach (var (index, layout) in Layouts.Index())
            layout.Object.ActiveSelf = index == (int)section.DisplayLayoutType;
        var shown = Layouts[(int)section.DisplayLayoutType];
        shown.Init();
        // The cards must be assigned before ReloadData, which builds the list from them.
        shown.DataListField = new() { Value = section.Cards };
        shown.ReloadData();
    }
}
