/*
 * Keys the draws by ID; their columns and helper methods all come from GachaRow.
 */
namespace Kiv.Tables.Economy.Shops;

[Served(AtLogin = true, CanReload = true)]
public sealed class GachaTable()
    : KeyedTable<GachaTable, int, GachaTable.GachaData>("Gacha", "vk_gacha.json", row => row.ID)
{
    public sealed class GachaData : GachaRow
    {
    }
}
