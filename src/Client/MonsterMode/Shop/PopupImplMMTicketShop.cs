/*
 * Shows a popup with key packs and buys them. Present must run as a coroutine: it updates the shop
 * table, opens the view and lets ShowTickets fill it. Each buy button leads to BuyTickets, whose
 * reply fills the same view again. The openMoneyShop callback is handed through all three methods,
 * so the caller decides how the money shop opens.
 */
using System.Collections;
using Kiv.Client.Shops;
using Kiv.Client.Widgets;
using Kiv.Tables;
using Kiv.Tables.Monster;

namespace Kiv.Client.MonsterMode;

/// <summary>Sells the two smallest packs of keys. The popup stays open after a purchase.</summary>
public sealed class PopupImplMMTicketShop() : PopupImpl<AllowBackBtn>(UISlotType.kMMTicketShop_Popup)
{
    public IEnumerator Present(Action<EMMShopCategory> openMoneyShop)
    {
        // Waits before opening, so that the first prices shown come from the updated table.
        yield return StageImplShop.UpdateTable(MMShopTable.Get());
        var view = Open<ProxyData_MMTicketShop>();
        view.CloseButon.Value = Unload;
        ShowTickets(view, openMoneyShop);
    }

    private void ShowTickets(ProxyData_MMTicketShop view, Action<EMMShopCategory> openMoneyShop)
    {
        // Zip stops at the shortest sequence, so the first rows of GetTickets fill the sets and
        // the rest are left out.
        foreach (var (set, price, row) in view.TicketSets.Zip(view.Prices, MMShopTable.Get()!.GetTickets()))
        {
            set.TicketCount.Value = $"{row.ItemCount}";
            price.Show((EMoneyType)row.SalePriceType, row.SalePrice);
            set.BuyButton.Value = () => BuyTickets(view, row, openMoneyShop);
        }
    }

    /// <summary>
    /// The reply may come after the popup was closed or opened anew; the view is refilled only if
    /// it is still the current one.
    /// </summary>
    private void BuyTickets(ProxyData_MMTicketShop view, MMShopTable.MMShopData row, Action<EMMShopCategory> openMoneyShop)
    {
        var money = (EMoneyType)row.SalePriceType;
        // Only diamonds are checked here; for other money the server's answer decides. The
        // combined delegate closes this popup first and then opens the money shop.
        if (money != EMoneyType.kDiamond || MMOutgameHelper.CanPay(money, row.SalePrice, (_ => Unload()) + openMoneyShop))
            KivGameServerManager.Instance.SendCSSCMMShopBuy(new() { id = row.ID }, reply =>
            {
                // The server may have new prices.
                if (ProxyRef == view)
                    ShowTickets(view, openMoneyShop);
                if (reply.result.Succeeded())
                    new PopupImplCommonReward(reply.get_items).Show();
            });
    }
}

public sealed class ProxyData_MMTicketShop : ProxyData
{
    public const int COUNT_TICKET_SET = 2;

    public readonly ButtonField CloseButon = new();
    /// <summary>
    /// Matched with TicketSets by index, so both need the same order.
    /// </summary>
    public PriceTag[] Prices = [];
    [FieldCapacity(COUNT_TICKET_SET)] public readonly TicketSet[] TicketSets = Populate<TicketSet>(COUNT_TICKET_SET);

    public sealed class TicketSet
    {
        public readonly StringField TicketCount = new();
        public readonly ButtonField BuyButton = new();
    }
}
