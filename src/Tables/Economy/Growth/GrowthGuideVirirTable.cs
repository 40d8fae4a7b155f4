namespace Kiv.Tables.Economy.Growth;

/// <summary>Ways in which players can earn money.</summary>
public sealed class GrowthGuideVirirTable()
    : KeyedTable<GrowthGuideVirirTable, int, GrowthGuideVirirTable.GrowthGuideVirirData>("GrowthGuideVirir", "vk_growth_guide_virir.json", row => row.ID)
{
    public sealed class GrowthGuideVirirData
    {
        public int ID { get; init; }
        [TextKey] public string Title { get; init; } = "";
        [TextKey] public string Content { get; init; } = "";
        /// <summary>The lobby command of the button. If it is empty, there is no button.</summary>
        public string QuickLink { get; init; } = "";
    }
}
