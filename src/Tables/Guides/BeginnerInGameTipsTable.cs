namespace Kiv.Tables.Guides;

public sealed class BeginnerInGameTipsTable()
    : KeyedTable<BeginnerInGameTipsTable, int,
        BeginnerInGameTipsTable.BeginnerInGameTipsData>("BeginnerInGameTips", "vk_beginner_in_game_tips.json", row => row.ID)
{
    public sealed class BeginnerInGameTipsData
    {
        /// <summary>The number of the event in the match that shows the tip.</summary>
        [ValueOf("GameTipEvent.EType")] public int ID { get; init; }
        /// <summary>How many seconds the tip stays on screen.</summary>
        public float Second { get; init; }
        /// <summary>
        /// With 0, the tip is never shown. Any other tip is shown once. Once a player has only seen tips with a 1 here, there are no more tips.
        /// </summary>
        public int Count { get; init; }
        public bool CanSkipForExperiencedUser { get; init; }
        /// <summary>The lines of the tip, which are shown one after the other.</summary>
        [TextKey] public string[] TipTexts { get; init; } = [];
    }
}
