namespace Kiv.Tables.Economy.Quests;

/// <summary>The screens to which quests send players.</summary>
public sealed class QuestConditionUITypesTable()
    : KeyedTable<QuestConditionUITypesTable, int, QuestConditionUITypesTable.QuestConditionUITypesData>(
        "QuestConditionUITypes", "vk_quest_condition_uitypes.json", row => row.ID)
{
    public sealed class QuestConditionUITypesData
    {
        public int ID { get; init; }
        /// <summary>The name of the screen's class.</summary>
        public string StageImplName { get; init; } = "";
        /// <summary>The number of the tab. If it is below 0, any tab counts.</summary>
        public int SubID { get; init; }

        public bool IsMet(string screen, int tab) => StageImplName != "" && StageImplName == screen && (SubID < 0 || SubID == tab);
    }
}
