/*
 * Progress in a bought box is either the account's level or a number of days, and each step of the
 * box has a goal for it. Visit brings this progress up to date and removes finished boxes, so
 * Show, Buy and Claim call it before they rely on Bought, and a login calls it too. Claim then
 * compares the best count with the step's goal and marks the step as claimed. Describe turns a
 * box, with or without progress, into what the client shows.
 */
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Texts;
using static Kiv.Tables.Economy.Shops.PackageBoxTable;

namespace Kiv.Server;

/// <summary>
/// The boxes that an account has bought. Each season sells them again. But a box stays until all its steps are claimed, and
/// a box that pays for levels is sold only once.
/// </summary>
[Stored("package-boxes")]
internal sealed class PackageBoxes
{
    public Dictionary<int, Progress> Bought { get; set; } = [];

    private static PackageBoxTable TableOf(Call call) => call.Server.Service<ServedTables>().Get<PackageBoxTable>();

    /// <summary>
    /// The position in this list is the reward index that clients send and that Claimed stores.
    /// Reordering a box's rows in the table would therefore make saved claims refer to other steps.
    /// </summary>
    private static List<PackageBoxStepTable.PackageBoxStepData> StepsOf(Call call, PackageBoxData box) =>
        [.. call.Server.Service<ServedTables>().Get<PackageBoxStepTable>().Rows.Where(step => step.Box == box.ID)];

    [Listener]
    private static void OnLogin(Call call, LoggedIn login) => Visit(login.Account);

    [Handler]
    private static SCPackageBoxData OnSale(Call call, CSPackageBoxData request)
    {
        // Clients ask again each day, so days on which a player just stays logged in count too.
        var reply = new SCPackageBoxData { next_refresh_ts = call.Calendar.Day.End };
        // The boxes are described without progress, even those that the player owns. Show sends
        // the progress.
        reply.running_package_info.AddRange(TableOf(call).Rows.Select(box => Describe(call, box, null)));
        reply.package_remain_sec.AddRange(reply.running_package_info.Select(box => box.end_ts - call.Now));
        return reply;
    }

    [Handler]
    private static SCShowPackageBox Show(Call call, CSShowPackageBox request)
    {
        var (reply, bought) = (new SCShowPackageBox(), Visit(call.Me));
        // Goes through the table, so a bought box that is no longer in it stays in the account but
        // isn't shown.
        reply.buying_package_info.AddRange(
            TableOf(call).Rows.Where(box => bought.ContainsKey(box.ID)).Select(box => Describe(call, box, bought[box.ID])));
        return reply;
    }

    [Handler(MaintenanceContent.MC_SHOP)]
    private static SCBuyPackageBox Buy(Call call, CSBuyPackageBox request)
    {
        var box = TableOf(call).GetRow(request.package_id) ?? throw new Refusal(EC_NOT_EXIST_GOODS);
        Refusal.If(call.Me.Profile.Level < box.MinLevel, EC_GOODS_NOT_ENOUGH_LEVEL);
        var progress = new Progress { Season = call.Calendar.Season.Number, LastDay = call.Calendar.Day.Number };
        // Visit first removes a finished box of an earlier season, which makes room to buy it
        // again. A box that is still there is refused.
        Refusal.Unless(Visit(call.Me).TryAdd(box.ID, progress), EC_ALREADY_BUY_GOODS);
        var paid = call.Me.Inventory.Charge((EMoneyType)box.PriceType, box.Price);
        // The new box needs its own visit: for a level box this sets the count to the current
        // level, so steps already reached can be claimed at once.
        Visit(call.Me);
        return new() { money_info = paid, buying_package_info = Describe(call, box, progress) };
    }

    [Handler]
    private static SCGetPackageReward Claim(Call call, CSGetPackageReward request)
    {
        var box = TableOf(call).GetRow(request.package_id) ?? throw new Refusal(EC_NOT_EXIST_GOODS);
        var progress = Visit(call.Me).GetValueOrDefault(box.ID) ?? throw new Refusal(EC_INVALID_GOODS);
        // A negative index and one past the last step both give null, and so the same refusal.
        var step = StepsOf(call, box).ElementAtOrDefault(request.reward_index) ?? throw new Refusal(EC_INVALID_REWARD_INDEX);
        // Best is compared instead of Current, because Current can fall back after a missed day.
        Refusal.If(progress.Best < step.Goal, EC_NOT_ENOUGH_GOAL_COUNT);
        // Add returns false for an index that is already in the set, so this both tests and
        // records the claim. It comes before the description below, which thus shows the step as
        // received.
        Refusal.Unless(progress.Claimed.Add(request.reward_index), EC_ALREADY_GET_REWARD);

        var reply = new SCGetPackageReward { update_package_info = Describe(call, box, progress) };
        reply.rewards.AddRange(call.Me.Reward(step.GetRewards()));
        return reply;
    }

    /// <summary>Counts today's visit and the account's level. Boxes that are used up are removed.</summary>
    private static Dictionary<int, Progress> Visit(Account account)
    {
        var (bought, calendar) = (account.Get<PackageBoxes>().Bought, account.Call.Calendar);
        // The loop runs over the table and not over the dictionary, from which it removes boxes.
        foreach (var box in TableOf(account.Call).Rows.Where(box => bought.ContainsKey(box.ID)))
        {
            var progress = bought[box.ID];
            var goal = (PackageQuestType)box.QuestType;
            progress.Days.Latest ??= progress.LastDay;
            // The old value has to be read before Advance changes it. In the other order, the
            // comparison below would find no difference, and no day would be counted.
            var (lastDay, passed) = (progress.Days.Current, progress.Days.Advance(calendar.Day));
            // Level boxes take this first branch, so they never reach the removal and can't be
            // bought again.
            if (goal == PackageQuestType.PQT_LEVEL)
                progress.Current = account.Profile.Level;
            else if (progress.Season < calendar.Season.Number && progress.Claimed.Count >= StepsOf(account.Call, box).Count)
                bought.Remove(box.ID);
            else if (progress.Days.Current != lastDay)
                progress.Current = goal == PackageQuestType.PQT_ATTEND_CONSECUTIVE && passed > 1 ? 1 : progress.Current + 1;
            // Example for consecutive days: with Current at 4, the next day makes it 5, but if
            // passed is 3 it falls to 1 and Best stays 4. For other day boxes, Current would be 5
            // in both cases.
            progress.Best = Math.Max(progress.Best, progress.Current);
        }

        return bought;
    }

    /// <summary>
    /// Without progress, the counts are 0 and no step is received. The times are those of the
    /// current season, also for a box bought in an earlier one.
    /// </summary>
    private static PbPackageInfo Describe(Call call, PackageBoxData box, Progress? progress)
    {
        var info = new PbPackageInfo
        {
            package_id = box.ID, package_name = I18N.Get(box.Name, I18N.ToClientType(call.Me.Profile.Language)), package_image = box.Image,
            price_type = (ShopPriceType)box.PriceType, price = box.Price, min_level = box.MinLevel, package_type = (PackageQuestType)box.QuestType,
            start_ts = call.Calendar.Season.Start, end_ts = call.Calendar.Season.End,
            current_count = progress?.Current ?? 0, max_count = progress?.Best ?? 0,
        };
        foreach (var (index, step) in StepsOf(call, box).Index())
        {
            info.reward_info.Add(new() { reward_index = index, goal_count = step.Goal, is_received = progress?.Claimed.Contains(index) == true });
            // The new entry can be found by index, because the list started empty and gets one
            // entry per step in order.
            info.reward_info[index].reward_items.AddRange(
                step.GetRewards().Select(item => new PbPackageInfo.RewardItem { item_id = item.ItemID, amount = item.Count }));
        }

        return info;
    }

    internal sealed class Progress
    {
        /// <summary>
        /// The season of the purchase. A finished box is removed only once a later season has
        /// begun.
        /// </summary>
        public int Season { get; set; }

        /// <summary>The day of the purchase. In accounts of earlier versions, it is the last day that was counted.</summary>
        public int LastDay { get; set; }

        public PeriodCount Days { get; set; } = new();

        /// <summary>
        /// The account's level, or the days counted so far, depending on the box's quest type.
        /// </summary>
        public int Current { get; set; }

        /// <summary>The highest count so far. Its rewards can still be claimed after a missed day.</summary>
        public int Best { get; set; }

        /// <summary>
        /// Positions in the list from StepsOf. A box counts as finished when there are as many of
        /// them as steps.
        /// </summary>
        public HashSet<int> Claimed { get; set; } = [];
    }
}
