namespace Kiv.Tables.Monster;

/// <summary>What each step of training costs.</summary>
public sealed class MMAccountAddOnPriceTable()
    : KeyedTable<MMAccountAddOnPriceTable, int, MMAccountAddOnPriceTable.MMAccountAddOnPriceData>(
        "MMAccountAddOnPrice", "vk_mmaccount_add_on_price.json", row => row.Depth)
{
    public sealed class MMAccountAddOnPriceData
    {
        /// <summary>Which step it is, from 1.</summary>
        public int Depth { get; init; }
        /// <summary>An EMoneyType value.</summary>
        public int RandomPriceID { get; init; }
        public int RandomPriceValue { get; init; }
        public int SelectPriceID { get; init; }
        public int SelectPriceValue { get; init; }
    }
}
