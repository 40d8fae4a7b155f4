/*
 * Lists the chapters by ID, with their texts, picture, length and cost in keys.
 * MMFirstClearRewardTable looks up a chapter here to tell which rewards are for clearing all of
 * it.
 */
namespace Kiv.Tables.Monster;

public sealed class MMChaptersTable()
    : KeyedTable<MMChaptersTable, int, MMChaptersTable.MMChaptersData>("MMChapters", "vk_mmchapters.json", row => row.ID)
{
    public sealed class MMChaptersData
    {
        /// <summary>The chapter's number.</summary>
        public int ID { get; init; }
        public int Chapter { get; init; }
        [TextKey] public string ChapterName { get; init; } = "";
        public string ChapterDesc { get; init; } = "";
        [ResourcePath("MonsterMode/UI/Lobby/image/slice/{0}")] public string ImagePath { get; init; } = "";
        /// <summary>
        /// A reward counts as one for clearing if its stage is at least this: with 50, stage 50
        /// does and 49 doesn't.
        /// </summary>
        public int MaxStage { get; init; }
        /// <summary>How many keys a player needs to play the chapter.</summary>
        public int RequiredKey { get; init; }
    }
}
