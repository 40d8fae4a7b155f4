using Kiv.Tables.Economy.Passes;
using Kiv.Tables.Economy.Quests;
using static Kiv.Protocol.BubblePassStatus;

namespace Kiv.Server;

/// <summary>An account's pass for the current season. The rewards for its ranks are paid automatically.</summary>
[Stored("pass")]
public sealed class SeasonPass
{
    public int Season { get; set; }

    public BubblePassStatus Status { get; set; }

    public int Points { get; set; }

    /// <summary>The points that were earned after the last rank.</summary>
    public int Surplus { get; set; }

    public int PaidRank { get; set; }

    public int PaidPremiumRank { get; set; }

    /// <summary>One point for each daily quest whose reward was claimed.</summary>
    public int QuestPoints { get; set; }

    public List<int> OpenedBoxes { get; set; } = [];

    internal bool IsPremium => Status != BUBBLE_PASS_NORMAL;

    /// <summary>Returns the account's pass. When a new season has begun, this is a new one.</summary>
    public static SeasonPass Of(Account account)
    {
        var season = account.Call.Calendar.PassSeason.Number;
        // The quests of the old season's last day still pay by its pass.
        if (account.Get<SeasonPass>().Season is var known && known != 0 && known != season)
            DailyQuests.Of(account);
        var pass = account.Get<SeasonPass>();
        if (pass.Season == season)
            return pass;
        var isFirst = pass.Season == 0;
        var (points, opened, boxes) = (pass.QuestPoints, pass.OpenedBoxes, pass.Surplus / Math.Max(1, Config(account.Call).GetPointsPerBox()));
        account.Call.Data.Put(account.OpenId, pass = new() { Season = season });
        var firstRank = pass.PayRanks(account);
        if (isFirst)
            return pass;
        account.SendUnclaimed(RewardQuestBoxTable.Get()!.Rows.Where(box => points >= box.RequiredPoints && !opened.Contains(box.ID))
            .SelectMany(static box => box.GetRewards()), "QUEST:WORD_DAILY");
        account.SendUnclaimed([.. Enumerable.Range(0, boxes).Select(_ => DrawFromBox(account.Call))], "UNLOCK:NAME_PASS");
        var news = new SCBubblePassNotification { bubble_pass_reward = firstRank };
        account.Call.AtLast(() => news.bubble_pass_info = pass.Describe(account.Call));
        account.PushTotals(news, firstRank.rewards);
        account.Push(new SCQuestNotification { type = SCQuestNotification.QuestType.Normal_Quest, is_refresh = true });
        return pass;
    }

    internal static ConfigBubblePassTable Config(Call call) => call.Server.Service<ServedTables>().Get<ConfigBubblePassTable>();

    internal static ItemCount DrawFromBox(Call call)
    {
        var contents = RewardBubblePassBoxTable.Get()!.Rows;
        var prize = contents[call.Random.Next(contents.Count)];
        return new(prize.ItemID, prize.Amount);
    }

    internal static bool IsPoints(ItemCount reward) => reward.ItemID == (int)EBubblePassIds.kBubblePoint;

    /// <summary>Without a setting for the points per rank, no more points count for ranks.</summary>
    internal int PointsToTop(Call call) =>
        Config(call).GetPointsPerRank() < 1 ? 0 : Config(call).GetPointsToRank(Ranks(call).GetMaxGrade()) - Points;

    internal void Add(Call call, int points)
    {
        var counted = Math.Min(points, PointsToTop(call));
        (Points, Surplus) = (Points + counted, (int)Math.Min(int.MaxValue, (long)Surplus + points - counted));
    }

    internal PbBubblePass Describe(Call call) => new()
    {
        season = Season, status = Status, grade = RankOf(call), exp = Points, surplus_exp = Surplus,
        last_normal_complete = PaidRank, last_premium_complete = PaidPremiumRank,
    };

    /// <summary>
    /// Pays all rewards that are due. After the purchase of premium, these include the premium rewards of all ranks reached so far.
    /// </summary>
    internal PbBubblePassReward PayRanks(Account account)
    {
        var due = IsPremium ? DailyQuests.Of(account).TakePremiumRewards(account) : [];
        Add(account.Call, due.Where(IsPoints).Sum(reward => reward.Count));
        due.RemoveAll(IsPoints);
        var paid = new PbBubblePassReward();
        var rank = RankOf(account.Call);
        var ranks = Ranks(account.Call);
        while (PaidRank < rank)
        {
            paid.complete_normal.Add(++PaidRank);
            due.AddRange(ranks.Of(PaidRank).SelectMany(static row => row.GetRewards()));
        }
        while (IsPremium && PaidPremiumRank < rank)
        {
            paid.complete_premium.Add(++PaidPremiumRank);
            due.AddRange(ranks.Of(PaidPremiumRank).SelectMany(static row => row.GetPremiumRewards()));
        }
        paid.rewards.AddRange(account.Reward(due));
        return paid;
    }

    private static RewardBubblePassTable Ranks(Call call) => call.Server.Service<ServedTables>().Get<RewardBubblePassTable>();

    /// <summary>Runs before the inventory is sent, so that it contains these rewards.</summary>
    [Listener(Order = -1)]
    private static void OnLogin(Call call, LoggedIn login) => Of(login.Account).PayRanks(login.Account);

    /// <summary>Points and premium tickets take effect at once, however the player got them, and never stay in the inventory.</summary>
    [Listener]
    private static void OnGranted(Call call, ItemGranted granted)
    {
        var (account, added) = (granted.Account, granted.Added);
        if ((EBubblePassIds)granted.Row.ID is not (EBubblePassIds.kBubblePoint or EBubblePassIds.kPreminumPass))
            return;
        var pass = Of(account);
        account.Inventory.Edit(granted.Row.ID).Count = 0;
        if (granted.Row.ID == (int)EBubblePassIds.kBubblePoint)
        {
            pass.Add(call, added.item.count_delta);
            added.item.item_count = pass.Points;
        }
        else if (pass.IsPremium)
        {
            added.original_item = added.item;
            added.item = account.Inventory.Grant(EMoneyType.kDiamond.ToItemID(), Config(call).GetPremiumPassCompensation()).item;
        }
        else
            pass.Status = BUBBLE_PASS_PREMIUM;

        // Pays the rewards in a later call, since the counts in both messages are totals. If the server stops
        // before that, they are paid at the next login.
        var openId = account.OpenId;
        call.Later(TimeSpan.Zero, later => Settle(new Account(later, openId)));
    }

    private static void Settle(Account account)
    {
        var pass = Of(account);
        account.Push(new SCBubblePassNotification { bubble_pass_reward = pass.PayRanks(account), bubble_pass_info = pass.Describe(account.Call) });
    }

    private int RankOf(Call call) => Config(call).GetPointsPerRank() is > 0 and var perRank ? 1 + Points / perRank : Math.Max(1, PaidRank);
}
