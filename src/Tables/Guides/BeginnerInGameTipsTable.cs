namespace Kiv.Tables.Guides;

/// <summary>Hints during the first matches.</summary>
public sealed class BeginnerInGameTipsTable()
    : KeyedTable<BeginnerInGameTipsTable, int,
        BeginnerInGameTipsTable.BeginnerInGameTipsData>("BeginnerInGameTips", "vk_beginner_in_game_tips.json", row => row.ID)
{
    public sealed class BeginnerInGameTipsData
    {
        /// <summary>The event that shows the tip.</summary>
        public int ID { get; init; }
        /// <summary>How long it stays.</summary>
        public float Second { get; init; }
        /// <summary>How often it is shown at most.</summary>
        public int Count { get; init; }
        public bool CanSkipForExperiencedUser { get; init; }
        /// <summary>Lines shown together.</summary>
        [TextKey] public string[] TipTexts { get; init; } = [];
    }
}
