namespace Kiv.Tables.Monster;

/// <summary>The events in a run that can offer an add-on.</summary>
public sealed class MMAddonEventTable()
    : KeyedTable<MMAddonEventTable, int, MMAddonEventTable.MMAddonEventData>("MMAddonEvent", "vk_mmaddon_event.json", row => row.ID)
{
    /// <summary>Returns the add-ons that can be offered. Each is in the list as many times as its weight says.</summary>
    public List<int> GetCandidates(EMMAddOnEvent addOnEvent, int chapter, Func<int, int> heldCount) =>
    [
        .. from row in Rows
           let offer = row.GetOffer(addOnEvent)
           where offer.Chapters.Contains(chapter) && heldCount(row.AddOnID) < offer.MaxCount
           from id in Enumerable.Repeat(row.AddOnID, Math.Max(offer.Weight, 0))
           select id,
    ];

    public sealed class MMAddonEventData
    {
        public int ID { get; init; }
        [RowOf<MMAddOnTable>] public int AddOnID { get; init; }
        public int[] LevupChapters { get; init; } = [];
        public int[] AngelChapters { get; init; } = [];
        public int[] DevilChapters { get; init; } = [];
        public int[] RouletteChapters { get; init; } = [];
        /// <summary>
        /// The offer at a new level includes the add-on only if the hero has it fewer times than this. The next
        /// columns are for the other events.
        /// </summary>
        public int LevupMaxApplyCount { get; init; }
        public int AngelMaxApplyCount { get; init; }
        public int DevilMaxApplyCount { get; init; }
        public int RouletteMaxApplyCount { get; init; }
        public int LevupWeight { get; init; }
        public int AngelWeight { get; init; }
        public int DevilWeight { get; init; }
        public int RouletteWeight { get; init; }

        public (int[] Chapters, int MaxCount, int Weight) GetOffer(EMMAddOnEvent addOnEvent) => addOnEvent switch
        {
            EMMAddOnEvent.LevelUp => (LevupChapters, LevupMaxApplyCount, LevupWeight),
            EMMAddOnEvent.Angel => (AngelChapters, AngelMaxApplyCount, AngelWeight),
            EMMAddOnEvent.Devil => (DevilChapters, DevilMaxApplyCount, DevilWeight),
            _ => (RouletteChapters, RouletteMaxApplyCount, RouletteWeight),
        };
    }
}

public enum EMMAddOnEvent { LevelUp, Angel, Devil, Roulette }
