using Kiv.Client.Widgets;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;
using Kiv.Tables;
using Kiv.Tables.Items;

namespace Kiv.Client.Shops;

/// <summary>The total price in each kind of money, or the word "Free": <c>use UI/Shops/Parts/bill</c>.</summary>
public sealed class BillView : Component
{
    public PriceTag[] Prices = [];

    /// <param name="isEmpty">True if the player has chosen nothing. The bill then shows 0, not "Free".</param>
    /// <param name="isOwed">Whether the player still has to pay, as in <see cref="PriceTag.Show"/>.</param>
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

/// <summary>Shows how much money the player has. Used in windows that cover the top bar.</summary>
[TemplateKind("balance")]
public sealed class BalanceLabel : Component, IUpdate
{
    private long _shown = -1;

    [Authored]
    public EMoneyType Money { get; set; }

    public void Update()
    {
        if (DataTableWrapper.GetMoneyQuantity(Money) is var balance && balance != _shown)
            Object.Get<Label>()!.Text = $"{(_shown = balance)}";
    }
}

/// <summary>A few items side by side, each with a tooltip: <c>use UI/Shops/Parts/items</c>. Items without space are left out.</summary>
public sealed class ItemStrip : Component
{
    public RewardIcon[] Icons = [];

    public void Show(IReadOnlyList<ItemCount> items) => RewardIcon.ShowAll(Icons, items);
}
