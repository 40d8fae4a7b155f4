namespace Kiv.Tables.Guides;

/// <summary>Tips while a match loads.</summary>
public sealed class LoadingTipsTable()
    : KeyedTable<LoadingTipsTable, int, LoadingTipsTable.LoadingTipsData>("LoadingTips", "vk_loading_tips.json", row => row.ID)
{
    public sealed class LoadingTipsData
    {
        public int ID { get; init; }
        [TextKey] public string TipText { get; init; } = "";
        /// <summary>0 for every match, 1 to 5 for a kind of match, 99 for trainings.</summary>
        public int GameMode { get; init; }
        /// <summary>How likely the tip is; 0 never.</summary>
        public int Weight { get; init; }
    }
}
