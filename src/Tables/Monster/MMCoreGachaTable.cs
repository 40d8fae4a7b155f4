namespace Kiv.Tables.Monster;

/// <summary>What random boxes cost, and what is in them.</summary>
[Served(AtLogin = true, CanReload = true)]
public sealed class MMCoreGachaTable()
    : KeyedTable<MMCoreGachaTable, int, MMCoreGachaTable.MMCoreGachaData>("MMCoreGacha", "vk_mmcore_gacha.json", row => row.ID)
{
    public sealed class MMCoreGachaData : GachaRow
    {
    }
}
