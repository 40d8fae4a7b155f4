using Kiv.Tables.Texts;

namespace Kiv.Tables.Economy.Quests;

/// <summary>All quests. The game server counts the progress.</summary>
public sealed class QuestsTable()
    : KeyedTable<QuestsTable, int, QuestsTable.QuestsData>("Quests", "vk_quests.json", row => row.ID)
{
    /// <summary>Whether notifications about a quest look like those of a main quest. They also do if the quest is unknown.</summary>
    public static bool IsMainQuest(int id) => GetTableRow(id) is not { ListType: 0 };

    /// <summary>
    /// Returns which conditions of these quests a player meets by opening a screen. The tab is -1 for a screen without tabs.
    /// </summary>
    public static HashSet<int> GetVisits(IEnumerable<int> unfinishedQuests, string screen, int tab = -1) =>
    [
        .. from id in unfinishedQuests
           let quest = GetTableRow(id)
           where quest?.Type == (int)EQuestType.kVisitUI
           let condition = QuestConditionUITypesTable.GetTableRow(quest.Cond1)
           where condition != null && condition.IsMet(screen, tab)
           select condition.ID,
    ];

    public sealed class QuestsData
    {
        public int ID { get; init; }
        /// <summary>0 for quests that aren't main quests.</summary>
        public int ListType { get; init; }
        /// <summary>A text with a placeholder for the goal. If the quest only asks for a visit, there is no placeholder.</summary>
        [TextKey] public string I18NKey { get; init; } = "";
        [ValueOf<EQuestType>] public int Type { get; init; }
        /// <summary>For a visit, this is the row of QuestConditionUITypesTable.</summary>
        public int Cond1 { get; init; }
        public int Cond2 { get; init; }
        /// <summary>The count that a player has to reach.</summary>
        public int Count { get; init; }
        public int MinLevel { get; init; }
        public int MaxLevel { get; init; }
        [RowOf<ItemTable>] public int RewardItemID1 { get; init; }
        public int RewardCount1 { get; init; }
        [RowOf<ItemTable>] public int RewardItemID2 { get; init; }
        public int RewardCount2 { get; init; }
        [RowOf<ItemTable>] public int RewardItemID3 { get; init; }
        public int RewardCount3 { get; init; }
        [RowOf<ItemTable>] public int PremiumRewardItemID1 { get; init; }
        public int PremiumRewardCount1 { get; init; }
        [RowOf<ItemTable>] public int PremiumRewardItemID2 { get; init; }
        public int PremiumRewardCount2 { get; init; }
        /// <summary>The lobby command that leads to the place of the quest.</summary>
        public string QuickLink { get; init; } = "";
        public bool CanBeNotified { get; init; }

        public List<ItemCount> GetRewards() =>
            ItemCount.ListOf((RewardItemID1, RewardCount1), (RewardItemID2, RewardCount2), (RewardItemID3, RewardCount3));

        public List<ItemCount> GetPremiumRewards() =>
            ItemCount.ListOf((PremiumRewardItemID1, PremiumRewardCount1), (PremiumRewardItemID2, PremiumRewardCount2));

        public string GetDescription() => Type == (int)EQuestType.kLogin ? I18N.Get(I18NKey) : I18N.Format(I18NKey, Count);
    }
}

public enum EQuestType
{
    kLogin = 1,
    kAcquisitionJewel = 2,
    kAcquisitionVirir = 3,
    kJoinMatchWithChar = 101,
    kJoinMatchWithParty = 102,
    kWinningMatch = 103,
    kCaptureEnemyInMatch = 104,
    kDestroyBlock = 105,
    kKillEnemy = 106,
    kSaveMyTeam = 107,
    kUseNormalSkill = 108,
    kUseSuperSkill = 109,
    kBuyItem = 201,
    kUseVirir = 202,
    kUseJewel = 203,
    kTraining = 300,
    kVisitUI = 301,
}
