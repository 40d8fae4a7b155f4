using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Rewards;

namespace Kiv.Server;

/// <summary>
/// Coins and an item that an account earns in each full hour since the sign-up. They add up to a limit until the player takes them.
/// </summary>
[Stored("time-reward")]
public sealed class TimeReward
{
    private const long Hour = 3600;

    public long? TakenAt { get; set; }

    private static int Number(string name) => ConfigTimeRewardTable.GetTableRow(name)!.IntValue;

    private static long HoursUntil(Account account, long time) => (long)Math.Floor((time - account.Profile.RegisteredAt) / (double)Hour);

    /// <summary>
    /// The last hour that was paid, counted from the sign-up. Whole hours make sure that a player who collects often loses nothing.
    /// </summary>
    private static long LastPaidHour(Account account)
    {
        var reward = account.Get<TimeReward>();
        return HoursUntil(account, (reward.TakenAt = account.Call.Past(reward.TakenAt ?? account.Profile.RegisteredAt)).Value);
    }

    private static List<ItemCount> Due(Account account)
    {
        var now = HoursUntil(account, account.Call.Now);
        var start = Math.Max(LastPaidHour(account), now - Number("MostHours"));
        List<ItemCount> due =
        [
            new(EMoneyType.kVirir.ToItemID(), (int)(now - start) * Number("VirirPerHour")),
            new(Number("ItemID"), (int)(now / Number("HoursPerItem") - start / Number("HoursPerItem"))),
        ];
        return due.FindAll(reward => reward.Count > 0);
    }

    [Handler]
    private static SCShowTimeReward Show(Call call, CSShowTimeReward request)
    {
        var reply = new SCShowTimeReward { last_received_ts = call.Me.Profile.RegisteredAt + LastPaidHour(call.Me) * Hour };
        reply.reward_info.AddRange(Due(call.Me).Select(reward => new SCShowTimeReward.Entry { item_id = reward.ItemID, amount = reward.Count }));
        return reply;
    }

    [Handler]
    private static SCGetTimeReward Take(Call call, CSGetTimeReward request)
    {
        var due = Due(call.Me);
        Refusal.If(due.Count == 0 || !call.Me.Reaches(EUnlockIdForContents.kTimeReward), EC_EVENT_NOT_REWARD);
        call.Me.Get<TimeReward>().TakenAt = call.Now;
        var reply = new SCGetTimeReward { last_received_ts = call.Me.Profile.RegisteredAt + LastPaidHour(call.Me) * Hour };
        reply.rewards.AddRange(call.Me.Reward(due));
        return reply;
    }
}
