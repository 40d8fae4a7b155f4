namespace Kiv.Tables.Monster;

/// <summary>What random boxes cost and hold.</summary>
public sealed class MMCoreGachaTable()
    : KeyedTable<MMCoreGachaTable, int, MMCoreGachaTable.MMCoreGachaData>("MMCoreGacha", "vk_mmcore_gacha.json", row => row.ID)
{
    public sealed class MMCoreGachaData : GachaRow
    {
    }
}
