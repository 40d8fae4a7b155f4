using Kiv.Client.Widgets;
using Kiv.Tables;
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Shops;

namespace Kiv.Client.Shops;

public static partial class ShopUtil
{
    /// <summary>The level that the last purchase needs. It is shown if the server refuses because of the player's level.</summary>
    public static int RequireLimitValue { get; set; }

    /// <summary>Sends a purchase from the item shop.</summary>
    public static void Send(CSShopBuy request, Action<SCShopBuy>? onReply = null)
    {
        RequireLimitValue = request.id.Select(id => ShopTable.GetTableRow(id)?.MinLevel ?? 0).DefaultIfEmpty().Max();
        KivGameServerManager.Instance.SendCSSCShopBuy(request, onReply);
    }

    /// <summary>Whether the player has enough of each kind of money for the bill. The coins of Monster Mode don't count.</summary>
    public static bool IsPurchasable(BillPaper bill) =>
        bill.Moneys.Index().All(total => DataManager.User.GetMoneyQuantity((EMoneyType)total.Index) >= total.Item);

    public sealed class BillPaper
    {
        /// <summary>The total for each kind of money. The index is the <see cref="EMoneyType"/>.</summary>
        public long[] Moneys { get; private set; } = new long[(int)EMoneyType.kMax];

        /// <summary>Whether the bill contains anything to pay.</summary>
        public bool IsPurchasable => Moneys.Any(total => total > 0);

        /// <summary>The kinds of money on the bill, with their totals.</summary>
        public IEnumerable<(EMoneyType Money, long Total)> Totals =>
            Moneys.Index().Where(total => total.Item > 0).Select(total => ((EMoneyType)total.Index, total.Item));

        public void Clear() => Moneys = new long[Moneys.Length];

        /// <summary>Adds up the lines that the request will contain.</summary>
        public void Set(IEnumerable<ShopPurchaseGoodsScrollItemData> lines)
        {
            Clear();
            foreach (var line in lines.Where(line => line.IsCharged && (uint)line.ShopDescData.SalePriceType < Moneys.Length))
                Moneys[line.ShopDescData.SalePriceType] += line.Price;
        }
    }
}
