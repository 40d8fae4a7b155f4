using Kiv.Client.WebImages;
using Kiv.Tables.Economy.Shops;
using static Kiv.Client.Shops.ShopRowLayoutScrollItemData;
using static Kiv.Client.Shops.ShopRowLayoutScrollItemData.EShopRowItemLayoutType;

namespace Kiv.Client.Shops;

// The page with recommendations: banners that change automatically, and below them a section for each kind of goods.
public sealed partial class PanelImplNewShop
{
    /// <summary>The most cards in a section. They fill two rows, so that no list inside the page needs to scroll.</summary>
    private const int MostSingleGoods = 12;

    private WebImageDownloader? _bannerPictures;

    protected override void FillPage(bool keepsPosition)
    {
        if (SelectNewShopCategory != EShopCategory.kRecommend)
        {
            base.FillPage(keepsPosition);
            return;
        }

        // Hide the store's products if the tabs of the store are hidden too.
        var sellsInStore = Tabs.Contains(EShopCategory.kPackage);
        // Each day, goods with the same number in the table come in another order. What the player owns makes room for the rest.
        var dice = new Random(DateOnly.FromDateTime(DateTimeUtility.GetDailyResetTime()).DayNumber);
        var goods = ShopTable.Get()!.Rows.Where(row => row.IsOnSale && row.IsRecommend)
            .OrderBy(row => row.OrderRecommend).ThenBy(_ => dice.Next()).Select(CreateCard).OrderBy(card => card.OwnString != "").ToList();
        List<JOVScrollItemData> banners = sellsInStore ? [.. CreateBanners()] : [];
        Proxy.BannerTextureActive.Value = banners.Count > 0;
        Proxy.BannerList.SetValueExtension(banners, new StRefreshConfig(keepsPosition));
        ShopRowLayoutScrollItemData[] sections =
        [
            Section(kHrizontal, "SHOP:WORD_SPECIAL_GOODS", goods.Where(IsSet)),
            Section(kGrid, "SHOP:WORD_TAGGED_GOODS", goods.Where(static card => !IsSet(card)).Take(MostSingleGoods)),
            Section(kPackage, "SHOP:TAB_PACKAGE", sellsInStore ? CreatePackageGoodList().Where(package => package.Product.Item.IsRecommended) : []),
        ];
        foreach (var (row, section) in Proxy.Sections.Zip(sections))
        {
            row.Object.ActiveSelf = section.Cards.Count > 0;
            row.RefreshItemView(section);
        }

        static ShopRowLayoutScrollItemData Section(EShopRowItemLayoutType layout, string title, IEnumerable<JOVScrollItemData> cards) =>
            new() { DisplayLayoutType = layout, LayoutTitle = I18N.Get(title), Cards = [.. cards] };
    }

    private static bool IsSet(ShopGoodsScrollItemData card) => card.ShopDescData.Category == (int)ShopTableEnums.ECategory.kSet;

    private ShopGoodsScrollItemData CreateCard(ShopTable.ShopData row)
    {
        var card = ShopGoodsScrollItemData.Of(row, BuyBtnAction);
        var pieces = ShopUtil.GetItemIds(row).ConvertAll(ShopPurchaseGoodsScrollItemData.Of);
        if (pieces.Exists(piece => piece.OwnString != ""))
            card.RestPrice = pieces.Where(piece => piece.OwnString == "").Sum(piece => piece.Price);
        return card;
    }

    private IEnumerable<ShopBannerScrollItemData> CreateBanners()
    {
        _bannerPictures ??= WebImageDownloader.Create();
        return DataManager.User.CustomData.ShopBannerList.Value.Select(banner => ShopBannerScrollItemData.Of(banner, _bannerPictures));
    }
}
