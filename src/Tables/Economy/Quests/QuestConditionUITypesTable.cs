namespace Kiv.Tables.Economy.Quests;

/// <summary>Which screens quests send players to.</summary>
public sealed class QuestConditionUITypesTable()
    : KeyedTable<QuestConditionUITypesTable, int, QuestConditionUITypesTable.QuestConditionUITypesData>(
        "QuestConditionUITypes", "vk_quest_condition_uitypes.json", row => row.ID)
{
    public sealed class QuestConditionUITypesData
    {
        public int ID { get; init; }
        /// <summary>The class of the screen.</summary>
        public string StageImplName { get; init; } = "";
        /// <summary>The tab; below 0 any will do.</summary>
        public int SubID { get; init; }

        public bool IsMet(string screen, int tab) => StageImplName != "" && StageImplName == screen && (SubID < 0 || SubID == tab);
    }
}
