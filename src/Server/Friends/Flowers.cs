using Kiv.Tables.Economy.Clubs;

namespace Kiv.Server;

/// <summary>A player has given flowers to another one.</summary>
public sealed record FlowersGiven(Account Sender, Account Receiver, int Count);

/// <summary>The charm that an account has got from flowers, and the requests to buy and give flowers.</summary>
[Stored("flowers")]
public sealed class Flowers
{
    public const int ItemId = 10010001;

    private const int FreePerDay = 3, MostAtOnce = 9999;
    private const string FreeClaim = "free-flower";

    public long Charm { get; set; }

    /// <summary>How many flowers each sender has given, by the sender's open id.</summary>
    public Dictionary<string, long> Senders { get; set; } = [];

    /// <summary>The time of the first flowers that the owner hasn't seen in the history.</summary>
    public long? UnseenSince { get; set; }

    /// <summary>How many flowers came while the player was away. The next login shows the number.</summary>
    public int Missed { get; set; }

    /// <summary>Gives flowers that the sender has paid for already.</summary>
    public static SCSendFlower Give(Account sender, Account receiver, int count)
    {
        var flowers = receiver.Get<Flowers>();
        flowers.Charm += count;
        flowers.Senders[sender.OpenId] = flowers.Senders.GetValueOrDefault(sender.OpenId) + count;
        GiftHistory.RecordFlowers(sender, receiver, count);
        flowers.UnseenSince ??= sender.Call.Now;
        if (receiver.Client is null or { IsLost: true })
            flowers.Missed += count;
        receiver.Push(new SCSocialNotification { type = SocialNotificationType.SNT_FLOWER, timestamp = sender.Call.Now, flower_count = count });
        var reply = new SCSendFlower { target_charisma = flowers.Charm, target_charisma_delta = count };
        if (sender.Get<Circle>().PartnerId == receiver.OpenId)
            Partners.Grow(sender, (int)(reply.partner_exp_delta = count * PartnerItemTable.GetTableRow(ItemId)!.PartnerExp));
        sender.Call.Raise(new FlowersGiven(sender, receiver, count));
        return reply;
    }

    [Handler]
    private static SCCheckFreeFlower CheckFree(Call call, CSCheckFreeFlower request) =>
        new() { free_flower_count = FreeLeft(call.Me), next_refresh_ts = call.Calendar.Day.End };

    [Handler(MaintenanceContent.MC_FLOWER)]
    private static SCBuyFlower Buy(Call call, CSBuyFlower request)
    {
        Refusal.Unless(request.flower_count is >= 1 and <= MostAtOnce, EC_WRONG_ARGUMENT);
        Refusal.Unless(call.Me.Inventory.CanHold(ItemId, request.flower_count), EC_SHOP_OVER_MAXIMUM_COUNT);
        var offer = PartnerItemTable.GetTableRow(ItemId)!;
        return new()
        {
            money_result = call.Me.Inventory.Charge((EMoneyType)offer.MoneyType, (long)offer.Price * request.flower_count),
            flower_info = call.Me.Inventory.Grant(ItemId, request.flower_count),
        };
    }

    [Handler(MaintenanceContent.MC_FLOWER)]
    private static SCSendFlower Send(Call call, CSSendFlower request)
    {
        var me = call.Me;
        var receiver = call.Find(request.target_open_id) ?? throw new Refusal(EC_FRIEND_OTHER_NO_EXIST);
        Refusal.If(receiver == me, EC_FRIEND_CANNOT_ACT_ON_SELF);
        Refusal.If(request.flower_count < 1 || request.flower_count > (request.is_free ? 1 : MostAtOnce), EC_WRONG_ARGUMENT);
        Refusal.If(request.is_free && !me.TryClaim(FreeClaim, call.Calendar.Day, FreePerDay), EC_FLOWER_NOT_ENOUGH);
        var left = request.is_free ? null : me.Inventory.Take(ItemId, request.flower_count, EC_FLOWER_NOT_ENOUGH);
        var reply = Give(me, receiver, request.flower_count);
        (reply.flower_info, reply.free_flower_count) = (left, FreeLeft(me));
        return reply;
    }

    [Listener]
    private static void Describe(Call call, LoggedIn login) => login.User.free_flower_count = FreeLeft(login.Account);

    [Listener]
    private static void TellOfUnseen(Call call, LoggedIn login)
    {
        var flowers = login.Account.Get<Flowers>();
        if (flowers.UnseenSince is { } time)
            call.Push(new SCSocialNotification { type = SocialNotificationType.SNT_FLOWER, timestamp = time, flower_count = flowers.Missed });
        flowers.Missed = 0;
    }

    /// <summary>A client that is back gets all messages from the time without a connection.</summary>
    [Listener]
    private static void OnLineChanged(Call call, LineChanged change)
    {
        if (!change.IsLost)
            change.Account.Get<Flowers>().Missed = 0;
    }

    private static int FreeLeft(Account account) => FreePerDay - account.CountClaims(FreeClaim, account.Call.Calendar.Day);
}
