using Kiv.Tables.Economy.Shops;

namespace Kiv.Client.Models;

/// <summary>A banner on the shop's first page.</summary>
public sealed class ShopBannerData(SCShopBanner.ShopBanner banner)
{
    /// <summary>The address of the picture in each language.</summary>
    public List<PbLanguageText> Urls { get; } = banner.urls;
    public string BillingPID { get; } = banner.pid;
    public string PlacementID { get; } = banner.offerwall_placement;
    public string VietnamPID { get; } = banner.vt_pid;
    public string VietnamPlacementID { get; } = banner.vt_offerwall_placement;

    public string GetBillingPID() => BillingPID;

    public string GetPlacementID() => PlacementID;
}

/// <summary>A slot of the daily shop, and the goods in it.</summary>
public sealed record DailySlotInfo(DailyShopInfo Info, ShopTable.ShopData ShopData)
{
    /// <summary>Returns null for goods that aren't in the table.</summary>
    public static DailySlotInfo? Create(DailyShopInfo? info) => info != null && ShopTable.GetTableRow(info.daily_shop_id) is { } row ? new(info, row) : null;
}
