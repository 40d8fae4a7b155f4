using Kiv.Client.Shops;
using Kiv.Tables;
using Kiv.Tables.Economy.Passes;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Match;
using Kiv.Tables.Monster;
using R3;

namespace Kiv.Client.Net;

// A host can change prices while players are in the shop. So before each purchase, the client asks once more what the goods cost.
public sealed partial class KivGameServerManager
{
    /// <summary>
    /// For a window that shows what the request costs. Returns the action that buys. If the server has sent another price since the window
    /// opened, the action buys nothing, and tells the player that there are new prices.
    /// </summary>
    /// <param name="otherwise">Runs if nothing was bought, for example to close the window with the old price.</param>
    public Action AtShownPrice(object request, Action buy, Action? otherwise = null)
    {
        var read = FindPrice(request)?.Read;
        var shown = read?.Invoke();
        return () =>
        {
            if (Equals(shown, read?.Invoke()))
            {
                buy();
                return;
            }
            Notifier.ShowLine(ErrorCode.EC_FILE_UPDATED.ConvertToI18N(), 1.5f);
            otherwise?.Invoke();
        };
    }

    /// <summary>
    /// Sends the purchase if the price is still the one that the player has seen. If not, nothing is bought, and the caller gets
    /// <see cref="ErrorCode.EC_FILE_UPDATED"/>, whose text says that there are new prices.
    /// </summary>
    private IDisposable BuyAtShownPrice<TReply>(
        object request, RequestEntry update, Func<object?> readPrice, Func<IDisposable> buy, Action<TReply> refuse)
        where TReply : class
    {
        // The player may close the window before the price has arrived.
        Watcher?.OnAsked(request);
        var (shown, sent) = (readPrice(), new CompositeDisposable());
        sent.Add(SendReliableMessageComplex([update], () =>
        {
            if (Equals(shown, readPrice()))
                sent.Add(buy());
            else
                Refuse(ErrorCode.EC_FILE_UPDATED);
        }, () => Refuse(SessionClosed), MessageTable.TypeOf(typeof(TReply))));
        return sent;

        void Refuse(ErrorCode code)
        {
            var reply = (TReply)Replies.Create(typeof(TReply), code);
            Watcher?.OnArriving();
            if (code != SessionClosed)
                Dispatch(reply);
            refuse(reply);
            Watcher?.OnAnswered(request, reply);
        }
    }

    /// <summary>
    /// For a purchase, returns the request that brings its price up to date, and a function that reads the price. Returns null for all other
    /// requests, and for goods whose price can't change while the server runs.
    /// </summary>
    private (RequestEntry Update, Func<object?> Read)? FindPrice(object request)
    {
        var user = DataManager.User.ServerData;
        return request switch
        {
            CSShopBuy buy => In<ShopTable>(table => PricesOf(buy.id.Select(table.GetRow).Zip(buy.subtype))),
            CSSendGift gift => In<ShopTable>(table => PricesOf(gift.id.Select(table.GetRow).Zip(gift.subtype))),
            CSDailyShopBuy buy => In<ShopTable>(table => PricesOf(
                ShopUtil.GetItemIds(table.GetRow(user.DailyShopInfos.Value.Find(info => info.slot == buy.slot)?.daily_shop_id ?? 0))
                    .Select(static goods => ((ShopTable.ShopData?)goods, goods.GetDefaultChoice())))),
            CSDailyShopRefresh => In<DailyShopConfigTable>(table => table.Row.GetRefreshPrice(user.DailyShopRefreshCount)),
            CSBuyEventShop buy => (Entry<CSShowEventShop, SCShowEventShop>(new(), HandleCSSCShowEventShop),
                () => user.EventShop.Value.products.Find(product => product.shop_id == buy.shop_id) is { } goods
                    ? (goods.price_type, goods.discount_price) : null),
            CSDrawDiscountRate { is_first: false } => (Entry<CSShowEventShop, SCShowEventShop>(new(), HandleCSSCShowEventShop),
                () => (user.EventShopDrawDiscountPriceType.Value, user.EventShopDrawDiscountPrice.Value)),
            CSBuyPremiumBubblePass buy => (RequestEntry.Of<SCShowBubblePass>(new CSShowBubblePass(), HandleReplyCSSCShowBubblePass),
                () => buy.type == BubblePassStatus.BUBBLE_PASS_PREMIUM
                    ? Pass.PriceInfo.Value.premium_real_price : Pass.PriceInfo.Value.premium_plus_real_price),
            CSBuyBubblePoint => In<ConfigBubblePassTable>(static table => table.GetPointPrice(1)),
            CSOpenBubblePointBox { extra_bubble_point: > 0 } =>
                In<ConfigBubblePassTable>(static table => (table.GetPointPrice(1), table.GetPointsPerBox())),
            CSDrawShopGacha { use_ticket: false } draw => In<GachaTable>(table =>
                table.GetRow((int)draw.gacha_type) is { } row ? (row.GetMoney(), row.Price) : null),
            CSMMDrawShopGacha { use_ticket: false } draw => In<MMCoreGachaTable>(table =>
                table.GetRow((int)draw.gacha_type) is { } row ? (row.GetMoney(), row.Price) : null),
            CSMMShopBuy buy => In<MMShopTable>(table => table.GetRow(buy.id) is { } row ? (row.SalePriceType, row.SalePrice) : null),
            CSBuyPackageBox buy => (RequestEntry.Of<SCPackageBoxData>(new CSPackageBoxData(), HandleReplyCSSCPackageBoxData),
                () => DataManager.PackageShop.ServerData.PackageBoxData.Value.running_package_info
                    .Find(one => one.package_id == buy.package_id) is { } box ? (box.price_type, box.price) : null),
            CSTreasureIslandChargeDice => In<InGameConfigTable>(static table =>
                (table.Row.TreasureIslandDicePurchaseType, table.Row.TreasureIslandDicePurchaseValue)),
            _ => null,
        };

        static (RequestEntry, Func<object?>)? In<T>(Func<T, object?> read) where T : Table<T> =>
            Table<T>.Get() is { } table ? (TableUpdate.Check(table), () => read(Table<T>.Get()!)) : null;
    }

    /// <summary>The prices as a text, which can be compared.</summary>
    private static string PricesOf(IEnumerable<(ShopTable.ShopData? Row, int Choice)> goods) =>
        string.Join(' ', goods.Select(static one => $"{one.Row?.SalePriceType}:{one.Row?.GetOption(one.Choice).Price}"));
}
