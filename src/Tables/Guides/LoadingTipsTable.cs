namespace Kiv.Tables.Guides;

/// <summary>Tips while a match loads.</summary>
public sealed class LoadingTipsTable()
    : KeyedTable<LoadingTipsTable, int, LoadingTipsTable.LoadingTipsData>("LoadingTips", "vk_loading_tips.json", row => row.ID)
{
    public sealed class LoadingTipsData
    {
        public int ID { get; init; }
        [TextKey] public string TipText { get; init; } = "";
        /// <summary>The matches for which the tip is: 0 for all, 1 to 5 for one kind of match, 99 for trainings.</summary>
        [OneOf(0, 1, 2, 3, 4, 5, 99)] public int GameMode { get; init; }
        /// <summary>True for a tip about team-mates, false for one about fighting alone, and null for all others.</summary>
        public bool? HasMates { get; init; }
        /// <summary>Whether the tip speaks of rivals. It doesn't come if all players are friends.</summary>
        public bool HasRivals { get; init; }
        /// <summary>How likely the tip is, compared with the others; 0 for never.</summary>
        public int Weight { get; init; }
    }
}
