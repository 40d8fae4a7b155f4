using System.Globalization;
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Quests;
using Kiv.Tables.Texts;

namespace Kiv.Server;

/// <summary>A day's six quests, and the boxes that a player opens by claiming their rewards during a season of the pass.</summary>
[Stored("daily-quests")]
public sealed class DailyQuests
{
    private const int PremiumCount = 2;

    /// <summary>
    /// Each day has one quest of each of these kinds, in this order. A quest's kind is the hundreds of its id: coming to play (10), and what
    /// takes one match (11), about three matches (12), something other than a match (13), and six to ten matches (14). The quick ones come
    /// first because they need no premium pass. So players with little time finish quests that pay them.
    /// </summary>
    private static readonly int[] Kinds = [10, 11, 12, 13, 12, 14];

    public int? Day { get; set; }

    public List<int> QuestIds { get; set; } = [];

    /// <summary>
    /// From this position on, the quests are for players with a premium pass. A player whose level was too low for
    /// the pass when the day began may claim all six.
    /// </summary>
    public int FirstPremium { get; set; } = Kinds.Length - PremiumCount;

    public Dictionary<int, int> Counters { get; set; } = [];

    /// <summary>The day of these quests, under which their claims are stored. This can be yesterday.</summary>
    private Period Period => new(Day ?? 0, 0, 0);

    private static int LevelOfPass => ContentsUnlockTable.GetDefault()
        .GetContentUnlockConditionValue(ContentsUnlockTable.EContentType.kContents, (int)EUnlockIdForContents.kBubblePass);

    /// <summary>Returns today's quests. They are drawn when they are first needed.</summary>
    public static DailyQuests Of(Account account)
    {
        var daily = account.Get<DailyQuests>();
        var today = account.Call.Calendar.Day.Number;
        var level = account.Profile.Level;
        // A new version of the game may have dropped some of the quests.
        if (account.Call.Calendar.Day.IsCurrent(daily.Day) && daily.QuestIds.TrueForAll(static id => QuestsTable.GetTableRow(id) != null))
            return daily;
        daily.SendUnclaimed(account);
        var dice = new Random(today);
        var open = QuestsTable.Get()!.Rows.Where(row => level >= row.MinLevel && level <= row.MaxLevel).OrderBy(_ => dice.Next()).ToList();
        List<QuestsTable.QuestsData> drawn = [];
        // The table may have no quest of a kind for this level. The day then has fewer quests.
        foreach (var kind in Kinds)
            if (open.Find(row => row.ID / 100 == kind && !drawn.Exists(other => other.Type == row.Type)) is { } quest)
                drawn.Add(quest);
        daily.Day = today;
        daily.QuestIds = [.. drawn.Select(row => row.ID)];
        daily.FirstPremium = drawn.Count - (level < LevelOfPass ? 0 : PremiumCount);
        daily.Counters = drawn.ToDictionary(row => row.ID, row => row.Type == (int)EQuestType.kLogin ? 1 : 0);
        return daily;
    }

    internal static PbDailyQuest Describe(Account account)
    {
        var (daily, pass) = (Of(account), SeasonPass.Of(account));
        var record = new PbDailyQuest { next_refresh_ts = account.Call.Calendar.Day.End, season_point = pass.QuestPoints };
        record.daily_quests.AddRange(daily.QuestIds.Select((_, place) => daily.Describe(account, place)));
        record.season_point_rewards.AddRange(RewardQuestBoxTable.Get()!.Rows.Select(box =>
            new PbDailyQuest.PointReward { reward_id = box.ID, required_point = box.RequiredPoints, rewarded = pass.OpenedBoxes.Contains(box.ID) }));
        return record;
    }

    internal List<PbAddedItem> Claim(Account account, int questId)
    {
        var (place, pass) = (QuestIds.IndexOf(questId), SeasonPass.Of(account));
        var entry = Describe(account, place);
        Refusal.Unless(entry.completed, EC_QUEST_INCOMPLETE);
        Refusal.If(entry.is_premium_quest && !pass.IsPremium, EC_QUEST_ONLY_PREMIUM_STATUS);
        Refusal.If(entry.rewarded, EC_QUEST_ALREADY_REWARDED);
        return account.Reward(Take(account, pass, place).Select(reward => HotTimes.BoostPassPoints(account, reward)));
    }

    /// <summary>The premium rewards for today's claimed quests that haven't been paid yet. This marks them as paid.</summary>
    internal List<ItemCount> TakePremiumRewards(Account account) =>
    [
        .. QuestIds.Where((_, place) => IsRewarded(account, place) && account.TryClaim($"{ClaimOf(place)}-premium", Period))
            .SelectMany(static id => QuestsTable.GetTableRow(id)?.GetPremiumRewards() ?? []),
    ];

    /// <summary>
    /// The name of a quest's claim. It contains the position and not the quest, so if the clock is set back and
    /// the day has other quests, they don't pay again.
    /// </summary>
    private static string ClaimOf(int place) => $"daily-quest-{place}";

    private bool IsRewarded(Account account, int place) => account.CountClaims(ClaimOf(place), Period) > 0;

    [Handler]
    private static SCGetQuestPointReward OpenBox(Call call, CSGetQuestPointReward request)
    {
        var pass = SeasonPass.Of(call.Me);
        var box = RewardQuestBoxTable.Get()!.Rows.ElementAtOrDefault(request.reward_index) ?? throw new Refusal(EC_QUEST_REWARD_NOT_FOUND);
        Refusal.If(pass.QuestPoints < box.RequiredPoints, EC_QUEST_NOT_ENOUGH_POINT);
        Refusal.If(pass.OpenedBoxes.Contains(box.ID), EC_QUEST_ALREADY_REWARDED);
        pass.OpenedBoxes.Add(box.ID);
        var reply = new SCGetQuestPointReward { reward_index = request.reward_index };
        reply.rewards.AddRange(call.Me.Reward(box.GetRewards()));
        return reply;
    }

    /// <summary>When the player reaches the level of the pass, the quests that they have already claimed today count for it too.</summary>
    [Listener]
    private static void OnGranted(Call call, ItemGranted granted)
    {
        if (granted.Added is not { level_delta: > 0 and var delta, user_level: var level } || level < LevelOfPass || level - delta >= LevelOfPass)
            return;
        var account = granted.Account;
        var daily = Of(account);
        account.Reward(daily.QuestIds.Where((_, place) => daily.IsRewarded(account, place))
            .SelectMany(static id => QuestsTable.GetTableRow(id)!.GetRewards()).Where(SeasonPass.IsPoints));
    }

    /// <summary>Marks a quest as claimed, and returns its rewards.</summary>
    private List<ItemCount> Take(Account account, SeasonPass pass, int place)
    {
        account.TryClaim(ClaimOf(place), Period);
        pass.QuestPoints++;
        var rewards = QuestsTable.GetTableRow(QuestIds[place])!.GetRewards();
        if (!account.Reaches(EUnlockIdForContents.kBubblePass))
            rewards.RemoveAll(SeasonPass.IsPoints);
        return [.. rewards, .. pass.IsPremium ? TakePremiumRewards(account) : []];
    }

    /// <summary>When the quests change, the player gets the rewards that were earned but not claimed in a mail that names their quests.</summary>
    private void SendUnclaimed(Account account)
    {
        // A new season may have begun. What the player could claim depends on the pass of the old one.
        var pass = account.Get<SeasonPass>();
        var places = Enumerable.Range(0, QuestIds.Count).Where(place => QuestsTable.GetTableRow(QuestIds[place]) != null
            && Describe(account, place) is { completed: true, rewarded: false } quest && (pass.IsPremium || !quest.is_premium_quest)).ToList();
        var language = I18N.ToClientType(account.Profile.Language);
        var names = places.Select(place => QuestsTable.GetTableRow(QuestIds[place])!)
            .Select(row => string.Format(CultureInfo.InvariantCulture, I18N.Get(row.I18NKey, language), row.Count));
        account.SendUnclaimed(places.SelectMany(place => Take(account, pass, place)), string.Join('\n', names));
    }

    private PbQuestEntry Describe(Account account, int place)
    {
        var (row, isRewarded) = (QuestsTable.GetTableRow(QuestIds[place])!, IsRewarded(account, place));
        var counter = isRewarded ? row.Count : Counters[row.ID];
        return new()
        {
            quest_id = row.ID, counter = counter, completed = counter >= row.Count, rewarded = isRewarded, is_premium_quest = place >= FirstPremium,
        };
    }
}
