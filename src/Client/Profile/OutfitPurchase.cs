using System.Collections;
using Kiv.Client.Shops;
using Kiv.Client.Widgets;
using Kiv.Tables.Economy.Shops;

namespace Kiv.Client.Profile;

/// <summary>Buys the clothes that another player's character wears, and puts them on the player's own character.</summary>
public static class OutfitPurchase
{
    private static KivGameServerManager Server => KivGameServerManager.Instance;

    /// <summary>
    /// The products for the character's clothes. The product of an item is the first of its rows that the shop sells. The daily offers are
    /// rows of the same table, but the shop doesn't sell them.
    /// </summary>
    public static List<ShopTable.ShopData> ProductsOf(PbCharacter? character) => character == null ? [] :
    [
        .. PanelImplCharacterView.PartsOf(character).Concat(character.item_bubbles.Select(bubble => bubble.item_id)).Distinct().Where(id => id > 0)
            .Select(id => ShopTable.Get()?.LookupByItemID(id).Where(row => row.IsOnSale).MinBy(row => row.ID))
            .OfType<ShopTable.ShopData>().OrderBy(row => row.ID),
    ];

    public static void Open(PbCharacter character, Lifetime opener)
    {
        if (ProductsOf(character) is not { Count: > 0 } products)
            return;
        var owned = ShopUtil.GetInvenOwnItemIDList().ToHashSet();
        var popup = new PopupImplPurchase(PopupImplBaseShop.EPurchaseType.kCopy) { OnClickBuy = () => Server.OnShopBuy += OnBought };
        popup.AssignedActionParameter(
            new() { GetPreviewEquips = () => products, OverrideScrollItem = line => Limit((ShopPurchaseGoodsScrollItemData)line, owned) });
        popup.SetAnnouncementText(I18N.Get("SHOP:MSG_AVAILABLE_ITEM_DISPLAY"));
        popup.Show(PopupImplPurchase.EPurchaseOpenType.kMulti, character.char_id);
        opener.Add(() =>
        {
            Server.OnShopBuy -= OnBought;
            if (popup.IsOpen)
                popup.Hide();
        });

        void OnBought(SCShopBuy reply)
        {
            Server.OnShopBuy -= OnBought;
            var line = ShopUtil.TellResult(reply.result);
            if (reply.result == ErrorCode.EC_OK)
                opener.Add(Host.Current.StartRoutine(OfferToWear(reply.get_items, line)).Stop);
        }

        // The line about the purchase would cover the question.
        IEnumerator OfferToWear(List<PbAddedItem> goods, int line)
        {
            yield return Shared1LineMessagePopup.Instance.WaitForTask(line);
            ShopPurchaseRoutines.OfferToWear(character.char_id, goods, wear =>
            {
                var question = ShopPurchaseRoutines.AskToWear(wear);
                opener.Add(() => SharedOkCancelMessagebox.Instance.CloseTask(question));
            }, tellsSuccess: true);
        }
    }

    private static void Limit(ShopPurchaseGoodsScrollItemData line, HashSet<int> owned)
    {
        var row = line.ShopDescData;
        var reason = owned.Contains(row.ItemID) ? "SHOP:MSG_CANNOT_BUY_ALREADY_OWNED"
            : ShopUtil.LacksCharacter(row) ? "SHOP:MSG_CANNOT_BUY_CHARACTER_UNOWNED"
            : DataManager.User.ServerData.Level < row.MinLevel ? "SHOP:MSG_CANNOT_BUY_LEVEL_LIMIT" : null;
        if (reason != null)
        {
            line.PurchaseLimitedString = I18N.Get(reason);
            line.IsPurchasable = false;
            line.ActiveGoods = false;
        }
    }
}
