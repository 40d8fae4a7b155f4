/*
 * Links each numbered slot to a main quest and a bonus quest in QuestsTable, with a picture for
 * each.
 */
namespace Kiv.Tables.Economy.Quests;

/// <summary>The pictures of a beginner's quests.</summary>
public sealed class QuestPackageNewbieTable()
    : KeyedTable<QuestPackageNewbieTable, int, QuestPackageNewbieTable.QuestPackageNewbieData>(
        "QuestPackageNewbie", "vk_quest_package_newbie.json", row => row.ID)
{
    /// <summary>
    /// Searches by SlotNumber, not by the key ID. If two rows share a number, the first in Rows
    /// wins; an unknown number gives null.
    /// </summary>
    public QuestPackageNewbieData? GetSlot(int number) => Rows.FirstOrDefault(row => row.SlotNumber == number);

    public sealed class QuestPackageNewbieData
    {
        public int ID { get; init; }
        public int SlotNumber { get; init; }
        [RowOf<QuestsTable>] public int MainQuestID { get; init; }
        [RowOf<QuestsTable>] public int BonusQuestID { get; init; }
        [ResourcePath] public string MainQuestImage { get; init; } = "";
        [ResourcePath] public string BonusQuestImage { get; init; } = "";
    }
}
