using Kiv.Client.Widgets;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;
using Kiv.Tables;
using Kiv.Tables.Items;

namespace Kiv.Client.Shops;

/// <summary>The totals of a bill, or "Free": <c>use UI/Shops/Parts/bill</c>.</summary>
public sealed class BillView : Component
{
    public PriceTag[] Prices = [];

    /// <param name="isEmpty">Nothing is chosen, which is not the same as free.</param>
    /// <param name="isOwed">As in <see cref="PriceTag.Show"/>.</param>
    public void Show(ShopUtil.BillPaper bill, bool isEmpty, bool isOwed = true)
    {
        var totals = bill.Totals.DefaultIfEmpty((Money: EMoneyType.kVirir, Total: 0)).ToList();
        foreach (var (index, price) in Prices.Index())
        {
            price.Object.ActiveSelf = index < totals.Count;
            if (index < totals.Count)
                price.Show(totals[index].Money, totals[index].Total, isOwed: isOwed);
        }

        if (isEmpty)
            Prices[0].Amount.Text = "0";
    }
}

/// <summary>Keeps its text at the player's balance, for windows that cover the top bar.</summary>
[TemplateKind("balance")]
public sealed class BalanceLabel : Component, IUpdate
{
    private long _shown = -1;

    [Authored]
    public EMoneyType Money { get; set; }

    public void Update()
    {
        if (DataTableWrapper.GetMoneyQuantity(Money) is var balance && balance != _shown)
            Object.Get<Label>()!.Text = (_shown = balance).ToString("N0", I18N.Culture);
    }
}

/// <summary>A few items side by side, each with its tooltip: <c>use UI/Shops/Parts/items</c>. What doesn't fit is left out.</summary>
public sealed class ItemStrip : Component
{
    public RewardIcon[] Icons = [];

    public void Show(IReadOnlyList<ItemCount> items, bool areReceived = false) => RewardIcon.ShowAll(Icons, items, isReceived: areReceived);
}
