/*
 * Counts what players do and turns the counts into trophies and levels of the reward track. The
 * listeners translate events into feats and pass them to Count, which raises the stored number and
 * records the time of each goal reached. The trophies of all achievements together decide through
 * DueReward whether the next reward level is open. Claim hands out that level, and Show describes
 * the whole state to a visitor or the owner.
 */
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Economy.Quests;
using Kiv.Tables.Economy.Rewards;
using Kiv.Tables.Match;

namespace Kiv.Server;

/// <summary>What the achievements count. The values are the ids in the achievement table.</summary>
public enum EFeat
{
    /// <summary>
    /// The values run on from 1, so kBestPlayer is 10. A name inserted in the middle would shift
    /// the later ones away from their table rows and from the counts already stored under those
    /// ids. Zero stays free for deeds that no feat covers.
    /// </summary>
    kWin = 1, kTrap, kPop, kRescue, kBox, kSkill, kSuperSkill, kParty, kMatch, kBestPlayer, kTraining, kDay, kPurchase, kFlowerDay, kPost, kFan,
}

/// <summary>A player's counts, trophies and progress on the reward track. A player who wins a higher trophy keeps the lower ones.</summary>
[Stored("achievements")]
public sealed class Achievements
{
    public Dictionary<int, long> Counts { get; set; } = [];

    /// <summary>By achievement: the times at which the player won its trophies, bronze first.</summary>
    public Dictionary<int, List<long>> Trophies { get; set; } = [];
    /// <summary>
    /// The last level claimed. The next one to claim is this plus one.
    /// </summary>
    public int RewardLevel { get; set; }

    /// <summary>
    /// Each grade counts by itself: an achievement with bronze and silver adds two.
    /// </summary>
    private int Total => Trophies.Values.Sum(times => times.Count);

    /// <summary>
    /// Looks at the next level alone, so levels are claimed in order. Null if the table has no
    /// further level or the trophies don't suffice yet.
    /// </summary>
    private RewardAchievementTable.RewardAchievementData? DueReward =>
        RewardAchievementTable.GetTableRow(RewardLevel + 1) is { } next && next.IsClaimable(Total) ? next : null;

    /// <summary>
    /// An amount of zero or less changes nothing, so callers can pass 0 for an event that doesn't
    /// count.
    /// </summary>
    public static void Count(Account account, EFeat feat, long amount = 1)
    {
        if (amount <= 0 || AchievementTable.GetTableRow((int)feat) is not { } row)
            return;
        var mine = account.Get<Achievements>();
        var count = mine.Counts[row.ID] = mine.Counts.GetValueOrDefault(row.ID) + amount;
        // Stores the new list at once, so that the times added below end up in the player's
        // record.
        var times = mine.Trophies[row.ID] = mine.Trophies.GetValueOrDefault(row.ID) ?? [];
        int[] goals = [row.Count1, row.Count2, row.Count3];
        // The number of trophies won is also the index of the next goal. One large amount can pass
        // several: with goals 10, 50 and 100, a jump from 5 to 60 wins bronze and silver. The
        // goals must rise from left to right.
        while (times.Count < goals.Length && count >= goals[times.Count])
        {
            // Added before the push, because the trophy's grade and DueReward are both read from
            // the list.
            times.Add(account.Call.Now);
            account.Push(
                new SCAchievementNotification { achievement_id = row.ID, trophy = (AchievementTrophy)times.Count, available_reward = mine.DueReward != null });
        }
    }

    /// <summary>How often the player has done this in all their time; 0 if no achievement counts it.</summary>
    public static long CountOf(Account account, EQuestType deed) => account.Get<Achievements>().Counts.GetValueOrDefault((int)FeatOf(deed));

    /// <summary>
    /// Deeds without a feat give 0, for which Count looks up row 0 and stops if there is none.
    /// </summary>
    private static EFeat FeatOf(EQuestType deed) => deed switch
    {
        EQuestType.kWinningMatch => EFeat.kWin,
        EQuestType.kCaptureEnemyInMatch => EFeat.kTrap,
        EQuestType.kKillEnemy => EFeat.kPop,
        EQuestType.kSaveMyTeam => EFeat.kRescue,
        EQuestType.kDestroyBlock => EFeat.kBox,
        EQuestType.kUseNormalSkill => EFeat.kSkill,
        EQuestType.kUseSuperSkill => EFeat.kSuperSkill,
        EQuestType.kJoinMatchWithParty => EFeat.kParty,
        EQuestType.kJoinMatchWithChar => EFeat.kMatch,
        EQuestType.kTraining => EFeat.kTraining,
        EQuestType.kBuyItem => EFeat.kPurchase,
        _ => default,
    };

    [Listener]
    private static void OnDeed(Call call, Deed deed) => Count(deed.Account, FeatOf(deed.Type), deed.Amount);

    // Runs after the best player was chosen.
    [Listener(Order = 10)]
    private static void OnEnded(Call call, MatchEnded end)
    {
        foreach (var (account, _, entry) in end.PeopleWhoPlayed(call))
            Count(account, EFeat.kBestPlayer, entry.is_mvp && !end.Order.Mode.IsCustomType() ? 1 : 0);
    }

    [Listener]
    private static void OnLogin(Call call, LoggedIn login) => CountDay(login.Account, EFeat.kDay);

    [Listener]
    private static void OnFlowers(Call call, FlowersGiven given) => CountDay(given.Sender, EFeat.kFlowerDay);

    // Only a new highest number of fans counts, so it doesn't help if somebody stops following and follows again.
    [Listener]
    private static void OnFollowed(Call call, Followed followed) =>
        Count(followed.Idol, EFeat.kFan, followed.Idol.Get<Circle>().Fans.Count - followed.Idol.Get<Achievements>().Counts.GetValueOrDefault((int)EFeat.kFan));

    /// <summary>
    /// The claim's key holds the feat's name, so a login and a gift of flowers on the same day
    /// don't use up each other's claim.
    /// </summary>
    private static void CountDay(Account account, EFeat feat) => Count(account, feat, account.TryClaim($"feat-{feat}", account.Call.Calendar.Day) ? 1 : 0);

    [Handler]
    private static SCShowAchievement Show(Call call, CSShowAchievement request)
    {
        var theirs = UserProfiles.Visit(call, request.target_open_id).Get<Achievements>();
        var reply = new SCShowAchievement { reward_level = theirs.RewardLevel, total_count = theirs.Total, bronze_count = With(1), silver_count =
            With(2), gold_count = With(3) };
        reply.achievement.AddRange(
            from row in AchievementTable.Get()!.Rows
            orderby row.Order
            let times = theirs.Trophies.GetValueOrDefault(row.ID) ?? []
            select new SCShowAchievement.Entry
            {
                // Rows that the player hasn't started are listed too, with zeros for the count,
                // the trophy and the missing times.
                achievement_id = row.ID, count = theirs.Counts.GetValueOrDefault(row.ID), trophy = (AchievementTrophy)times.Count,
                bronze_timestamp = times.ElementAtOrDefault(0), silver_timestamp = times.ElementAtOrDefault(1), gold_timestamp = times.ElementAtOrDefault(2),
            });
        return reply;

        // Counts grades cumulatively: an achievement with gold is also in the bronze and silver
        // numbers.
        int With(int grade) => theirs.Trophies.Values.Count(times => times.Count >= grade);
    }

    [Handler]
    private static SCGetAchievementReward Claim(Call call, CSGetAchievementReward request)
    {
        var mine = call.Me.Get<Achievements>();
        // DueReward depends on RewardLevel, so it must be read before the level rises in the next
        // step. One request claims one level, even if the trophies suffice for more.
        var reward = mine.DueReward ?? throw new Refusal(EC_INVALID_ACHIEVEMENT_REWARD_DATA);
        var reply = new SCGetAchievementReward { reward_level = ++mine.RewardLevel };
        reply.rewards.AddRange(call.Me.Reward(reward.GetRewards()));
        return reply;
    }
}
