/*
 * Keeps the daily and the level quests indexed by ID and sorts them only when someone reads them.
 * The base class changes an entry through TryChange, which marks the list dirty, and the next read
 * of Sorted orders it again. The entries are the same objects that Info holds, so a change shows
 * in both. QuestData calls TryApply and TrySetRewarded on one model after the other until one
 * returns true, and then announces the change.
 */
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Economy.Quests;

namespace Kiv.Client.Models;

/// <summary>A list of quests. Quests with a waiting reward come first, rewarded quests last.</summary>
public abstract class QuestListModel(IEnumerable<PbQuestEntry> quests, bool isNearestFirst)
{
    private PbQuestEntry[] _sorted = [];

    /// <summary>Whether a quest has changed since the list was last sorted.</summary>
    public bool IsDirty { get; set; } = true;

    public int AvailableRewardCount => ByQuestID.Keys.Count(CanGetQuestReward);

    /// <summary>
    /// Keeps the first entry of each ID, because ToDictionary would throw on a duplicate.
    /// </summary>
    protected Dictionary<int, PbQuestEntry> ByQuestID { get; } = quests.DistinctBy(quest => quest.quest_id).ToDictionary(quest => quest.quest_id);

    protected PbQuestEntry[] Sorted
    {
        get
        {
            // False sorts before true, so completed but unrewarded quests lead. Within a group the
            // negated ratio puts 3 of 4 (-0.75) before 1 of 4 (-0.25); without isNearestFirst the
            // order is reversed.
            if (IsDirty)
                _sorted = [.. ByQuestID.Values.OrderBy(quest => (quest.rewarded, !quest.completed, GetRatio(quest.quest_id) * (isNearestFirst ? -1 : 1)))];
            IsDirty = false;
            return _sorted;
        }
    }

    public bool CanGetQuestReward(int questID) => ByQuestID.GetValueOrDefault(questID) is { completed: true, rewarded: false };

    internal virtual bool TryApply(SCQuestNotification.Update update) =>
        TryChange(update.quest_id, quest => (quest.counter, quest.completed) = (update.count, update.count >= update.goal_count));

    internal bool TrySetRewarded(int questID, bool isRewarded) => TryChange(questID, quest => quest.rewarded = isRewarded);

    /// <summary>
    /// Divides by the table's count, not by the goal of an update, and isn't capped at 1. Unknown
    /// quests and a count of 0 give 0.
    /// </summary>
    protected float GetRatio(int questID) =>
        ByQuestID.TryGetValue(questID, out var quest) && QuestsTable.GetTableRow(questID) is { Count: not 0 } row ? quest.counter / (float)row.Count : 0;

    private bool TryChange(int questID, Action<PbQuestEntry> change)
    {
        if (!ByQuestID.TryGetValue(questID, out var quest))
            return false;
        change(quest);
        IsDirty = true;
        return true;
    }
}

/// <summary>The quests of the day, and the boxes that the player opens with their points during the season.</summary>
public sealed class DailyQuestModel(PbDailyQuest info) : QuestListModel(info.daily_quests, isNearestFirst: true)
{
    public DailyQuestModel() : this(new PbDailyQuest())
    {
    }

    public PbDailyQuest Info { get; } = info;
    public PbQuestEntry[] DailyQuests => Sorted;
    public IReadOnlyDictionary<int, PbQuestEntry> DailyQuestsByQuestID => ByQuestID;
    public IReadOnlyList<PbDailyQuest.PointReward> SeasonPointRewards => Info.season_point_rewards;

    /// <summary>
    /// Reads Info at each call, so a point added by QuestData.SetRewarded counts at once.
    /// </summary>
    public int AvailablePointRewardCount => SeasonPointRewards.Count(reward => !reward.rewarded && reward.required_point <= Info.season_point);

    public static DailyQuestModel Create(PbDailyQuest dailyQuest) => new(dailyQuest);

    public float GetDailyQuestProgressRatio(int questID) => GetRatio(questID);

    /// <summary>
    /// Measures against the highest reward: 30 points with rewards at 10, 20 and 60 give 0.5. An
    /// empty list gives 0 instead of an exception from Max.
    /// </summary>
    public float GetSeasonQuestPointProgressRatio() =>
        SeasonPointRewards.Select(reward => reward.required_point).DefaultIfEmpty().Max() is not 0 and var most ? Info.season_point / (float)most : 0;

    public PbDailyQuest.PointReward? GetSeasonQuestPointRewardsByIndex(int rewardIndex) => SeasonPointRewards.ElementAtOrDefault(rewardIndex);

    /// <summary>
    /// An index outside the list yields null, and a comparison with null is false.
    /// </summary>
    public bool CheckSeasonActivePointQuestCompleted(int rewardIndex) => Info.season_point >= GetSeasonQuestPointRewardsByIndex(rewardIndex)?.required_point;

    public bool CheckSeasonActivePointQuestRewarded(int rewardIndex) => GetSeasonQuestPointRewardsByIndex(rewardIndex)?.rewarded == true;
}

/// <summary>The quests for reaching a level. <see cref="Info"/> also contains the other quests of the growth guide.</summary>
public sealed class MainQuestModel(PbMainQuest info) : QuestListModel(info.quests.Where(IsLevelUpQuest), isNearestFirst: false)
{
    public MainQuestModel() : this(new PbMainQuest())
    {
    }

    public PbMainQuest Info { get; } = info;
    public PbQuestEntry[] MainQuests => Sorted;
    public IReadOnlyDictionary<int, PbQuestEntry> MainQuestsByQuestID => ByQuestID;

    public static MainQuestModel Create(PbMainQuest mainQuest) => new(mainQuest);

    public float GetMainQuestProgressRatio(int questID) => GetRatio(questID);

    /// <summary>
    /// After an update with count 12, an open quest at 11 rises to 12, while one at 15 stays,
    /// because Max never lowers a counter. The base call has already marked the list dirty, so the
    /// next sort includes these counters.
    /// </summary>
    internal override bool TryApply(SCQuestNotification.Update update)
    {
        if (!base.TryApply(update))
            return false;
        // Reaching a level also counts as progress towards all higher levels.
        foreach (var quest in ByQuestID.Values.Where(static quest => !quest.completed))
            quest.counter = Math.Max(quest.counter, update.count);
        return true;
    }

    /// <summary>
    /// Without the table every quest passes the filter. It runs once, while the base class builds
    /// its dictionary.
    /// </summary>
    private static bool IsLevelUpQuest(PbQuestEntry quest) => GrowthGuideLevelTable.Get()?.Rows.Any(level => level.LevelupQuestID == quest.quest_id) ?? true;
}
