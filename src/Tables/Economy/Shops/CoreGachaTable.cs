namespace Kiv.Tables.Economy.Shops;

/// <summary>The draws that are on the page of the shop itself.</summary>
public sealed class CoreGachaTable()
    : KeyedTable<CoreGachaTable, int, CoreGachaTable.CoreGachaData>("CoreGacha", "vk_core_gacha.json", row => row.ID)
{
    public sealed class CoreGachaData : GachaRow
    {
    }
}
