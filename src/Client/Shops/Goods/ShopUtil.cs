using Kiv.Client.Widgets;
using Kiv.Tables;

namespace Kiv.Client.Shops;

public static partial class ShopUtil
{
    /// <summary>The level to name when the server refuses the last purchase for the player's level.</summary>
    public static int RequireLimitValue { get; set; }

    /// <summary>Whether the player holds enough of every money on the bill.</summary>
    public static bool IsPurchasable(BillPaper bill) =>
        bill.Moneys.Index().All(total => DataTableWrapper.GetMoneyQuantity((EMoneyType)total.Index) >= total.Item);

    public sealed class BillPaper
    {
        /// <summary>The totals by <see cref="EMoneyType"/>.</summary>
        public long[] Moneys { get; private set; } = new long[(int)EMoneyType.kMax];

        /// <summary>Whether it asks for anything.</summary>
        public bool IsPurchasable => Moneys.Any(total => total > 0);

        /// <summary>The moneys that it asks for.</summary>
        public IEnumerable<(EMoneyType Money, long Total)> Totals =>
            Moneys.Index().Where(total => total.Item > 0).Select(total => ((EMoneyType)total.Index, total.Item));

        public void Clear() => Moneys = new long[Moneys.Length];

        /// <summary>Bills exactly the lines that a request sends.</summary>
        public void Set(IEnumerable<ShopPurchaseGoodsScrollItemData> lines)
        {
            Clear();
            foreach (var line in lines.Where(line => line.IsCharged && (uint)line.ShopDescData.SalePriceType < Moneys.Length))
                Moneys[line.ShopDescData.SalePriceType] += line.Price;
        }
    }
}
