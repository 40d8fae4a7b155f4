/*
 * Leads from a player level straight to three rows of QuestsTable, one for levelling up and two
 * more, because the level itself is the key of the row.
 */
namespace Kiv.Tables.Economy.Growth;

/// <summary>The three quests of each level.</summary>
public sealed class GrowthGuideLevelTable()
    : KeyedTable<GrowthGuideLevelTable, int, GrowthGuideLevelTable.GrowthGuideLevelData>("GrowthGuideLevel", "vk_growth_guide_level.json", row => row.Level)
{
    public sealed class GrowthGuideLevelData
    {
        public int Level { get; init; }
        [RowOf<QuestsTable>] public int LevelupQuestID { get; init; }
        [RowOf<QuestsTable>] public int QuestID1 { get; init; }
        [RowOf<QuestsTable>] public int QuestID2 { get; init; }
    }
}
