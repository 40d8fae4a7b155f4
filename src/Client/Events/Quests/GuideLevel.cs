using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Economy.Quests;
using Kiv.Tables.Items;

namespace Kiv.Client.Events;

/// <summary>A level of the growth guide, and the player's progress on it.</summary>
public sealed record GuideLevel(GrowthGuideLevelTable.GrowthGuideLevelData Row)
{
    public const int MostStars = 3;

    public static List<GuideLevel> All => [.. GrowthGuideLevelTable.Get()!.Rows.OrderBy(row => row.Level).Select(row => new GuideLevel(row))];

    public static int PlayerLevel => DataManager.User.ServerData.Level;

    public int Level => Row.Level;

    public bool IsReached => PlayerLevel >= Level;

    public EQuestState State => StateOf(Row.LevelupQuestID);

    public bool IsClaimable => State == EQuestState.kRewardAvailable;

    public int Stars => QuestIds.Count(id => StateOf(id) >= EQuestState.kRewardAvailable);

    public int[] QuestIds => [Row.LevelupQuestID, Row.QuestID1, Row.QuestID2];

    /// <summary>The rewards of all three quests, which the player gets together.</summary>
    public List<ItemCount> Rewards =>
    [
        .. QuestIds.SelectMany(static id => QuestsTable.GetTableRow(id)?.GetRewards() ?? []).GroupBy(static item => item.ItemID)
            .Select(static same => new ItemCount(same.Key, same.Sum(static item => item.Count))),
    ];

    public float ExpProgress => Level != PlayerLevel ? (IsReached ? 1 : 0) : UserExpTable.Get()!.GetProgress(Level, (int)DataManager.User.ServerData.Exp.Value);

    /// <summary>
    /// Only the quest for reaching the level has a state of its own. The two other quests give their rewards and stars together with it.
    /// </summary>
    public EQuestState StateOf(int questId) => DataManager.Quest.CustomData.MainQuestContext.Value.MainQuestsByQuestID.GetValueOrDefault(questId) is { } entry
        ? QuestScrollItemData.StateOf(entry.completed, entry.rewarded)
        : !IsReached ? EQuestState.kLocked : questId == Row.LevelupQuestID ? EQuestState.kCompleted : State;
}
