/*
 * Shows and pays the quests for reaching levels, and serves as the entry point for claiming daily
 * quests too. Progress comes from the player's level and achievements, so the only thing stored is
 * which levels have been paid. Show lists daily and main quests together, while Claim sends an id
 * to DailyQuests if it is among today's and to ClaimLevel otherwise. OnGranted tells the client
 * which level quests a level-up has just completed.
 */
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Economy.Quests;

namespace Kiv.Server;

/// <summary>The main quests. Each one is for reaching a level, and its reward includes those of the level's two other quests.</summary>
[Stored("level-quests")]
public sealed class LevelQuests
{
    /// <summary>
    /// Holds levels, not quest ids. One entry marks all three quests of that level as rewarded.
    /// </summary>
    public List<int> RewardedLevels { get; set; } = [];

    private static IReadOnlyList<GrowthGuideLevelTable.GrowthGuideLevelData> Levels => GrowthGuideLevelTable.Get()!.Rows;

    /// <summary>The gift of a level: the rewards of its three quests.</summary>
    internal static IEnumerable<ItemCount> GetRewards(int level) => Levels.Where(row => row.Level == level)
        .SelectMany(static row => new[] { row.LevelupQuestID, row.QuestID1, row.QuestID2 }).SelectMany(static id => QuestsTable.GetTableRow(id)!.GetRewards());

    [Handler]
    private static SCShowQuest Show(Call call, CSShowQuest request)
    {
        var (level, rewarded) = (call.Me.Profile.Level, call.Me.Get<LevelQuests>().RewardedLevels);
        var reply = new SCShowQuest { daily_quest = DailyQuests.Describe(call.Me), main_quest = new(), daily_total_earned_virir =
            DailyCoins.EarnedBy(call.Me) };
        // The counter stops at the goal: for the quest of level 10, a player at level 7 sees 7 and
        // one at level 12 sees 10.
        reply.main_quest.quests.AddRange(Levels.Select(row => new PbQuestEntry
        {
            quest_id = row.LevelupQuestID, counter = Math.Min(level, row.Level), completed = level >= row.Level, rewarded = rewarded.Contains(row.Level),
        }));
        // The other quests of a level show what the player has done. Their rewards don't depend on it.
        reply.main_quest.quests.AddRange(
            from row in Levels
            from quest in new[] { row.QuestID1, row.QuestID2 }.Select(QuestsTable.GetTableRow).OfType<QuestsTable.QuestsData>()
            let count = (int)Math.Min(quest.Count, Achievements.CountOf(call.Me, (EQuestType)quest.Type))
            select new PbQuestEntry { quest_id = quest.ID, counter = count, completed = count >= quest.Count, rewarded = rewarded.Contains(row.Level) });
        return reply;
    }

    [Handler]
    private static SCGetQuestReward Claim(Call call, CSGetQuestReward request)
    {
        // Of may replace yesterday's quests, so it has to run before the id is looked up.
        var daily = DailyQuests.Of(call.Me);
        var reply = new SCGetQuestReward { quest_id = request.quest_id, rewarded = true };
        reply.rewards.AddRange(daily.QuestIds.Contains(request.quest_id) ? daily.Claim(call.Me, request.quest_id) : ClaimLevel(call.Me, request.quest_id));
        // Read after the claim, so it includes the point that a daily quest has just added.
        reply.season_point = SeasonPass.Of(call.Me).QuestPoints;
        return reply;
    }

    private static List<PbAddedItem> ClaimLevel(Account account, int questId)
    {
        // Only the id of the level-up quest is accepted. The level's other two quests can't be
        // claimed by themselves, because GetRewards already includes their rewards.
        var row = Levels.FirstOrDefault(row => row.LevelupQuestID == questId) ?? throw new Refusal(EC_QUEST_NOT_FOUND);
        var rewarded = account.Get<LevelQuests>().RewardedLevels;
        Refusal.If(account.Profile.Level < row.Level, EC_QUEST_LEVEL_TOO_LOW);
        Refusal.If(rewarded.Contains(row.Level), EC_QUEST_ALREADY_REWARDED);
        // The stored level is what makes a second claim fail.
        rewarded.Add(row.Level);
        return account.Reward(GetRewards(row.Level));
    }

    [Listener]
    private static void OnGranted(Call call, ItemGranted granted)
    {
        // Grants that don't raise the level are ignored.
        if (granted.Added is not { level_delta: > 0 and var delta, user_level: var level })
            return;
        QuestCounter.Tell(granted.Account, SCQuestNotification.QuestType.Normal_Quest,
        [
            .. Levels.Where(row => row.Level > level - delta && row.Level <= level)
                .Select(row => new SCQuestNotification.Update { quest_id = row.LevelupQuestID, count = row.Level, count_delta = 1, goal_count = row.Level }),
        ]);
    }
}
