namespace Kiv.Tables.Monster;

/// <summary>Add-ons that a player keeps for all runs. There is a row for each level of a slot.</summary>
public sealed class MMAccountAddOnTable()
    : KeyedTable<MMAccountAddOnTable, int, MMAccountAddOnTable.MMAccountAddOnData>("MMAccountAddOn", "vk_mmaccount_add_on.json", row => row.ID)
{
    public MMAccountAddOnData? GetRow(int slot, int level) =>
        Rows.FirstOrDefault(row => row.AccountAddOnSlotIndex == slot && row.AccountAddOnLevel == level);

    public sealed class MMAccountAddOnData
    {
        public int ID { get; init; }
        public int AccountAddOnSlotIndex { get; init; }
        public int AccountAddOnLevel { get; init; }
        public bool IsBonusAddOn { get; init; }
        [RowOf<MMAddOnTable>] public int AddOnID { get; init; }
    }
}
