using Kiv.Client.Shops;
using Kiv.Tables;
using Kiv.Tables.Items;
using R3;

namespace Kiv.Client.Events;

/// <summary>Sells things that the shop has no row for, such as points and dice, in the shop's popup for quantities.</summary>
internal static class ItemOffer
{
    /// <param name="request">An example of the purchase. If its price changes while the popup is open, nothing is bought.</param>
    /// <returns>An object that closes the popup when it is disposed.</returns>
    public static IDisposable Show(PopupImplMassPurchase popup, int itemId, EMoneyType money, int price, object request, Action<int> buy)
    {
        var item = ItemTable.GetTableRow(itemId)!;
        var chosen = 0;
        var purchase = KivGameServerManager.Instance.AtShownPrice(request, () => buy(chosen));
        popup.AssignedActionParameter(new()
        {
            OverridePurchase = (_, count) =>
            {
                chosen = count;
                purchase();
            },
        });
        popup.ApplyData(GoodsItems.Of(new()
        {
            ShopDescData = new()
            {
                ItemID = itemId, Name = item.Name, Description = item.Desc, SalePriceType = (int)money, OriginalPrice1 = price, SalePrice1 = price,
                SaleCount1 = 1, SaleCount2 = -1, SaleCount3 = -1,
            },
        }));
        popup.Show();
        return Disposable.Create(() =>
        {
            if (popup.IsOpen)
                popup.Hide();
        });
    }
}
