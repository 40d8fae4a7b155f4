/*
 * Gives and asks run through the same steps: FriendOf finds the receiver, Checkout.Read turns the
 * request into shop rows with choices, and Objection tests them. Give tests against the friend's
 * possessions and mailbox, Ask against the caller's own, since there the caller would be the
 * receiver. Refusals end a request before it takes effect, but in Give a single unsuitable row is
 * only reported, and the rest is still charged and sent. Letter builds the mail for both.
 */
using Kiv.Tables.Economy.Shops;

namespace Kiv.Server;

/// <summary>
/// The requests for sending a friend items from the shop, and for asking a friend for such a gift. Both are sent by mail.
/// </summary>
internal static class Gifts
{
    [Handler(MaintenanceContent.MC_GIFT)]
    private static SCSendGift Give(Call call, CSSendGift request)
    {
        var friend = FriendOf(call, request.target_open_id, EC_GIFT_CANNOT_SEND_SELF);
        var message = Checked(call, request.body);
        var lines = Checkout.Read(call, request.id, request.subtype);
        Refusal.If(call.Me.Profile.Level < ConfigGlobalTable.GetInt("Gift:LevelLimit"), EC_GIFT_CONDITION_FAIL_LEVEL);
        Refusal.If(call.IsWithin(call.Me.Profile.RegisteredAt, ConfigGlobalTable.GetInt("Gift:DayLimit") * 60L), EC_GIFT_CONDITION_FAIL_TIME);
        // A failed password goes back in the result field of a normal reply, unlike the conditions
        // above, which throw a Refusal.
        if (call.Me.Get<GiftPassword>().Try(call, request.secondary_pass) is not EC_OK and var refused)
            return new() { result = refused };

        var reply = new SCSendGift();
        var checkout = new Checkout(call.Me);
        var given = new List<ItemCount>();
        var intimacy = 0;
        foreach (var (row, choice) in lines)
        {
            var goods = Checkout.GoodsOf(call, row, choice);
            // Items accepted earlier in the loop are passed as packed, so a later row can't put
            // the same lasting item into this gift again. A row that fails is neither charged nor
            // counted for intimacy.
            if (Objection(friend, row, goods, given) is not EC_OK and var reason)
            {
                reply.failed_gift.Add(new() { shop_id = row.ID, reason = reason });
                continue;
            }

            checkout.Pay(row, row.GetOption(choice).Price);
            given.AddRange(goods);
            intimacy += row.GetIncrementIntimacy(choice);
        }

        // If no row was accepted, no mail is sent, and the reply holds just the reasons in
        // failed_gift.
        if (given.Count == 0)
            return reply;
        // The gift of a blocked or muted player arrives without words.
        var letter = Letter(call.Me, RegularMailing.SHOP_GIFT, friend.Blocks(call.Me) || call.Me.IsMuted ? "" : message);
        var mail = friend.PostMail(MailboxType.MBT_GIFT, letter, given, call.Me);
        reply.gift_items.AddRange(mail.item_list.Select(item => new PbAddedItem { item = item }));
        reply.money_result.AddRange(checkout.Balances);
        given.ForEach(item => GiftHistory.RecordItem(call.Me, friend, item.ItemID, item.Count));
        if (call.Me.Get<Circle>().PartnerId == friend.OpenId)
            Partners.Grow(call.Me, intimacy);
        return reply;
    }

    [Handler(MaintenanceContent.MC_GIFT)]
    private static SCShopPester Ask(Call call, CSShopPester request)
    {
        var friend = FriendOf(call, request.target_open_id, EC_PESTER_CANNOT_SEND_SELF);
        call.RefuseIfMuted(request.body);
        var (row, choice) = Checkout.Read(call, [request.shop_id], [request.subtype]).Single();
        var goods = Checkout.GoodsOf(call, row, choice);

        // A player may ask for a set as long as one of its pieces is missing.
        var objections = goods.ConvertAll(item => Objection(call.Me, row, [item], []));
        // Each piece was tested alone, so a set whose first piece is owned and second is missing
        // passes. If none passes, the player sees the reason for the first piece. The set needs at
        // least one piece, because objections[0] is read even on success.
        Refusal.Unless(objections.Contains(EC_OK), objections[0]);
        var mail = Letter(call.Me, RegularMailing.SHOP_PESTER, Checked(call, request.body));
        (mail.shop_id, mail.subtype) = (row.ID, choice);
        // The sender doesn't learn of it, as with any blocked player.
        if (friend.Blocks(call.Me))
            return new();

        // A repeated request replaces the earlier one, so that nobody can fill a friend's mailbox.
        friend.Get<Mailbox>().In(MailboxType.MBT_REQUEST).RemoveAll(old => old.from_openid == call.Me.OpenId && old.shop_id == row.ID);
        // The removal above compares the sender and the shop row but not the choice, so asking for
        // another choice of the same row also replaces the old request.
        friend.PostMail(MailboxType.MBT_REQUEST, mail, [], call.Me);
        return new();
    }

    /// <summary>The client writes the mail's title itself.</summary>
    public static PbMail Letter(Account from, RegularMailing kind, string message) => new()
    {
        mail_type = MailContentType.MCT_GIFT, body = message, regular_body = new() { type = kind, argument = { from.Profile.Nickname } },
    };

    private static Account FriendOf(Call call, string? openId, ErrorCode ifSelf)
    {
        Refusal.If(openId == call.Me.OpenId, ifSelf);
        var friend = call.Find(openId) ?? throw new Refusal(EC_FRIEND_OTHER_NO_EXIST);
        Refusal.Unless(call.Me.IsFriendOf(friend), EC_NOT_FRIEND);
        return friend;
    }

    /// <summary>
    /// Measures the text as the player typed it, then masks banned words. Both limits are
    /// inclusive: with 2 and 150, one character is refused and two are accepted. Null is refused
    /// too.
    /// </summary>
    private static string Checked(Call call, string? message)
    {
        var least = ConfigGlobalTable.GetInt("Shop:PresentBodyMessageMinLength", 2);
        var most = ConfigGlobalTable.GetInt("Shop:PresentBodyMessageMaxLength", 150);
        Refusal.Unless(message != null && message.Length >= least && message.Length <= most, EC_WRONG_ARGUMENT);
        return call.Words().ReplaceBannedWordToAsterisk(message);
    }

    /// <param name="packed">The items that the same gift contains already.</param>
    private static ErrorCode Objection(Account receiver, ShopTable.ShopData row, List<ItemCount> goods, List<ItemCount> packed)
    {
        var waiting = receiver.Get<Mailbox>().In(MailboxType.MBT_GIFT).Where(mail => mail.expire_date > receiver.Call.Now)
            .SelectMany(mail => mail.item_list).Select(item => new ItemCount(item.item_id, item.item_count)).Concat(packed).ToList();
        // Setting Count to 0 means that only waiting entries with Count 0 can match. An entry of
        // item 7 with Count 0 blocks another item 7, while an entry of item 7 with Count 5 blocks
        // nothing. Expired mails were left out above, so their items can be given again.
        return !row.IsOnGift ? EC_SHOP_NOT_FOR_SALE_NOW
            : goods.Exists(item => waiting.Contains(item with { Count = 0 })) ? EC_GIFT_CANNOT_SEND_DUPLICATE
            : Checkout.Objection(receiver, row, goods);
    }
}
