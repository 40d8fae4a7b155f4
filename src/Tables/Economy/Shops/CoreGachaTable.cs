namespace Kiv.Tables.Economy.Shops;

/// <summary>
/// The draws that are on the page of the shop itself. Nothing reads these rows: that page takes its prices from <see cref="GachaTable"/>, and so
/// does the server.
/// </summary>
public sealed class CoreGachaTable()
    : KeyedTable<CoreGachaTable, int, CoreGachaTable.CoreGachaData>("CoreGacha", "vk_core_gacha.json", row => row.ID)
{
    public sealed class CoreGachaData : GachaRow
    {
    }
}
