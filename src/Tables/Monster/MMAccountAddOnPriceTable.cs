namespace Kiv.Tables.Monster;

/// <summary>The price of each step of training.</summary>
[Served(AtLogin = true)]
public sealed class MMAccountAddOnPriceTable()
    : KeyedTable<MMAccountAddOnPriceTable, int, MMAccountAddOnPriceTable.MMAccountAddOnPriceData>(
        "MMAccountAddOnPrice", "vk_mmaccount_add_on_price.json", row => row.Depth)
{
    public sealed class MMAccountAddOnPriceData
    {
        /// <summary>The number of the step, counted from 1.</summary>
        public int Depth { get; init; }
        [ValueOf<EMoneyType>] public int RandomPriceID { get; init; }
        public int RandomPriceValue { get; init; }
        [ValueOf<EMoneyType>] public int SelectPriceID { get; init; }
        public int SelectPriceValue { get; init; }
    }
}
