namespace Kiv.Tables.Guides;

/// <summary>Tips in the lobby.</summary>
public sealed class GrowthGuideTipsTable()
    : KeyedTable<GrowthGuideTipsTable, int, GrowthGuideTipsTable.GrowthGuideTipsData>("GrowthGuideTips", "vk_growth_guide_tips.json", row => row.ID)
{
    public sealed class GrowthGuideTipsData
    {
        public int ID { get; init; }
        [TextKey] public string TipText { get; init; } = "";
        /// <summary>How likely the tip is, compared with the others; 0 for never.</summary>
        public int Weight { get; init; }
        /// <summary>The feature that the tip is about, or 0. Players get the tip after they have unlocked it.</summary>
        [ValueOf<EUnlockIdForContents>] public int UnlockContentID { get; init; }
    }
}
