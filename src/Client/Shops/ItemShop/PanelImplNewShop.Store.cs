/*
 * Builds the cards for packages, gems and exchanges, and answers whether something free is
 * waiting, for the red dots. Each package or exchange card carries its own click action, so the
 * page needs no knowledge of how it is paid for. Paid packages go to the store through Buy, while
 * free ones are claimed from the game server. Exchanges ask for confirmation, go out through
 * ShopUtil.Send and end in OnExchanged.
 */
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables.Economy.Shops;

namespace Kiv.Client.Shops;

// The pages for packages and for money.
public sealed partial class PanelImplNewShop
{
    /// <summary>Whether there is a free package that the player hasn't taken yet, not even once.</summary>
    public static bool HasAvailableFreePackageItem() => CreatePackageGoodList().Any(static card => card.Product is { IsFree: true, Bought: 0 });

    /// <summary>
    /// One gift is enough here, whereas the note in EachSecond needs all products on the page to be
    /// free.
    /// </summary>
    public static bool HasFreeGems => StoreProduct.OnPage(EBillingDisplayType.kDiamondShop).Any(static product => product.IsGift);

    /// <summary>
    /// The query runs anew each time it is enumerated, so it reflects the products at that moment.
    /// HasAvailableFreePackageItem stops at the first match.
    /// </summary>
    internal static IEnumerable<ShopPackageGoodScrollItemData> CreatePackageGoodList() =>
        from product in StoreProduct.OnPage(EBillingDisplayType.kPackageShop)
        where product.Item.IsInPackagePage(BillingShopItemTable.Seasonal)
        select new ShopPackageGoodScrollItemData
        {
            Product = product,
            ContentsItemId = product.Item.ID,
            OnClickAction = product.Item.IsFree
                ? () => StageImplBilling.Instance.Claim(product, onDone => ClaimFreePackage(product, onDone))
                : () => product.Buy(showsContents: true),
        };

    /// <summary>
    /// Nothing is paid here, so the receipt and the currency stay empty.
    /// </summary>
    private static void ClaimFreePackage(StoreProduct product, Action onDone) => Server.SendCSSCMoneyShopBuy(new CSMoneyShopBuy
    {
        id = product.Row.ID, pid = product.Row.PID, receipt = "", localized_item_title = product.Name, currency_code = "",
        payment_type = BillingDataEnumExtension.PaymentType,
    }, reply =>
    {
        if (reply.result == ErrorCode.EC_OK)
            new PopupImplCommonReward(reply.rewards, title: I18N.Get("PIECE:WORD_UPGRADE_COMPLETE_1")).Show();
        else
            Tell.Box("MAILBOX:WORD_RECEIVE_FAIL");
        // This runs after success and failure alike, because Claim handed over onDone to learn
        // that the request has ended.
        onDone();
    });

    private static IEnumerable<MoneyShopGoodsScrollItemData> CreateGemList() =>
        StoreProduct.OnPage(EBillingDisplayType.kDiamondShop).Select(MoneyShopGoodsScrollItemData.Of);

    /// <summary>
    /// The argument 0 stands where CreateRows passes the selected character, so the selection
    /// doesn't affect this list.
    /// </summary>
    private IEnumerable<MoneyShopGoodsScrollItemData> CreateExchangeList() =>
        from row in Page.Rows(0)
        where row.IsOnSale
        let name = ShopUtil.GetShopItemString(row, row.Name)
        select new MoneyShopGoodsScrollItemData
        {
            // The card shows SalePrice1 and the request sends subtype 1. Keep the two in step, or
            // the player confirms a price that belongs to another choice.
            ContentsItemId = row.ID,
            Name = name,
            Gems = row.SalePrice1,
            GoodsImage = JOVResources.Load<Sprite>(row.DPImage),
            OnClickAction = () => SharedOkCancelMessagebox.Instance.Add(I18N.Get("SHOP:WORD_PURCHASE"), I18N.Format("SHOP:MSG_PURCHASE_CONFIRM", name),
                () => ShopUtil.Send(new CSShopBuy { id = { row.ID }, subtype = { 1 } }, OnExchanged)),
        };

    /// <summary>Shows the money that an exchange has brought, or the way to more gems. The line about the purchase comes besides.</summary>
    private void OnExchanged(SCShopBuy reply)
    {
        if (reply.result == ErrorCode.EC_OK)
        {
            new PopupImplCommonReward(reply.get_items, title: I18N.Get("COMMON:MSG_PURCHASE_ITEM_COMPLETE")).Show();
        }
        else if (reply.result == ErrorCode.EC_SHOP_NOT_ENOUGH_DIAMOND)
        {
            // The callback runs later, when the panel may already be closed, so it changes the
            // page only if the panel is still open.
            Tell.LackOfGems(() =>
            {
                if (IsOpened)
                    SetCategory(EShopCategory.kMoney, 0);
            });
        }
        else
        {
            Tell.Line(reply.result, 1.5f);
        }
    }
}
