using Kiv.Tables.Economy.Rewards;

namespace Kiv.Server;

/// <summary>Coins and an item that pile up by the hour from the sign-up on, up to a limit, until they are taken.</summary>
[Stored("time-reward")]
public sealed class TimeReward
{
    private const long Hour = 3600;

    public long? TakenAt { get; set; }

    private static int Number(string name) => ConfigTimeRewardTable.GetTableRow(name)!.IntValue;

    private static long StartOf(Account account) => account.Get<TimeReward>().TakenAt ?? account.Profile.RegisteredAt;

    private static List<ItemCount> Due(Account account)
    {
        var seconds = Math.Clamp(account.Call.Now - StartOf(account), 0, Number("MostHours") * Hour);
        List<ItemCount> due =
        [
            new(EMoneyType.kVirir.ToItemID(), (int)(seconds * Number("VirirPerHour") / Hour)),
            new(Number("ItemID"), (int)(seconds / (Number("HoursPerItem") * Hour))),
        ];
        return due.FindAll(reward => reward.Count > 0);
    }

    [Handler]
    private static SCShowTimeReward Show(Call call, CSShowTimeReward request)
    {
        var reply = new SCShowTimeReward { last_received_ts = StartOf(call.Me) };
        reply.reward_info.AddRange(Due(call.Me).Select(reward => new SCShowTimeReward.Entry { item_id = reward.ItemID, amount = reward.Count }));
        return reply;
    }

    [Handler]
    private static SCGetTimeReward Take(Call call, CSGetTimeReward request)
    {
        var due = Due(call.Me);
        Refusal.If(due.Count == 0, EC_EVENT_NOT_REWARD);
        call.Me.Get<TimeReward>().TakenAt = call.Now;
        var reply = new SCGetTimeReward { last_received_ts = call.Now };
        reply.rewards.AddRange(call.Me.Reward(due));
        return reply;
    }
}
