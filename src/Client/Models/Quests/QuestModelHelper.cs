/*
 * Looks up rows by id in the quest tables and turns them into label texts and item lists. A
 * missing row travels as null through each call chain, and the end of the chain decides what
 * replaces it.
 */
using Kiv.Tables.Economy.Quests;
using Kiv.Tables.Items;

namespace Kiv.Client.Models;

/// <summary>Provides the texts and rewards of quests for screens. They are empty for a quest that isn't in the table.</summary>
public static class QuestModelHelper
{
    public static string GetQuestDescription(int questID) => QuestsTable.GetTableRow(questID)?.GetDescription() ?? "";

    public static string FormatQuestProgressLabel(int questID, int accomplishedCount, int acquireCount) =>
        $"{GetQuestDescription(questID)} ({accomplishedCount}/{acquireCount})";

    /// <summary>
    /// Takes the goal from the table and the progress from the entry, so a counter of 3 and a Count
    /// of 5 end in "(3/5)". An unknown quest gives null, not a label with an empty description.
    /// </summary>
    public static string? GetQuestProgressLabel(PbQuestEntry quest) =>
        QuestsTable.GetTableRow(quest.quest_id) is { } row ? FormatQuestProgressLabel(row.ID, quest.counter, row.Count) : null;

    public static List<PbItem> GetQuestRewards(int questID) => ToItems(QuestsTable.GetTableRow(questID)?.GetRewards());

    public static List<PbItem> GetQuestPremiumRewards(int questID) => ToItems(QuestsTable.GetTableRow(questID)?.GetPremiumRewards());

    public static List<PbItem> GetQuestBoxRewards(int rewardID) => ToItems(RewardQuestBoxTable.GetTableRow(rewardID)?.GetRewards());

    private static List<PbItem> ToItems(List<ItemCount>? rewards) =>
        rewards?.ConvertAll(reward => new PbItem { item_id = reward.ItemID, count_delta = reward.Count }) ?? [];
}
