using Kiv.Tables.Texts;

namespace Kiv.Server;

/// <summary>An account's mails by box, the oldest first.</summary>
[Stored("mailbox")]
public sealed class Mailbox
{
    public const int Capacity = 100;

    private const long SecondsToRead = 7 * 24 * 60 * 60;

    public Dictionary<MailboxType, List<PbMail>> Boxes { get; set; } = [];

    public List<PbMail> In(MailboxType box) => Boxes[box] = Boxes.GetValueOrDefault(box) ?? [];

    /// <summary>
    /// Removes mails that have run out or no longer fit into the box. The owner still gets the items from them. Mails run out only while their
    /// owner is online.
    /// </summary>
    internal static void Sweep(Account owner, MailboxType box)
    {
        var mails = owner.Get<Mailbox>().Boxes.GetValueOrDefault(box) ?? [];
        var isOnline = owner.Client != null;
        foreach (var mail in mails.Where((mail, index) => (isOnline && mail.expire_date <= owner.Call.Now) || index < mails.Count - Capacity).ToList())
        {
            // The items of another mail can bring a new mail, which sweeps the box too.
            if (!mails.Remove(mail))
                continue;
            var expired = new SCExpiredMailReward { mailbox_type = box, mail_id = mail.mail_id };
            expired.items.AddRange(Empty(owner, mail));
            owner.PushTotals(expired, expired.items);
        }
    }

    /// <summary>Lets the player read the mails that came while they were away. Runs before anything pays by mail at the login.</summary>
    [Listener(Order = -2)]
    private static void KeepUnseen(Call call, LoggedIn login)
    {
        foreach (var mail in login.Account.Get<Mailbox>().Boxes.Values.SelectMany(static box => box))
            if (mail.sent_date > login.Account.Profile.LastSeenAt)
                mail.expire_date = Math.Max(mail.expire_date, call.Now + SecondsToRead);
    }

    /// <summary>
    /// Deletes the requests for gifts that the deleted account sent. Its gifts remain, without its name, picture and message.
    /// </summary>
    [Listener]
    private static void Forget(Call call, TracesRemoved removed)
    {
        var boxes = removed.Account.Get<Mailbox>().Boxes;
        boxes.GetValueOrDefault(MailboxType.MBT_REQUEST)?.RemoveAll(IsFromDeleted);
        foreach (var mail in boxes.Values.SelectMany(box => box).Where(IsFromDeleted))
        {
            mail.from_nickname = AccountDeleted.FormerName;
            mail.regular_body = new() { type = RegularMailing.SHOP_GIFT, argument = { AccountDeleted.FormerName } };
            mail.body = "";
            mail.uploaded_picture_url = "";
            mail.from_profile_image_idx = Profile.PlainImage;
            mail.from_profile_border = Profile.DefaultBorder;
        }

        bool IsFromDeleted(PbMail mail) => removed.DeletedIds.Contains(mail.from_openid ?? "");
    }

    [Handler(MaintenanceContent.MC_MAIL)]
    private static SCMailList List(Call call, CSMailList request)
    {
        var mails = Own(call, request.mailbox_type);
        Sweep(call.Me, request.mailbox_type);
        var reply = new SCMailList { mailbox_type = request.mailbox_type };
        reply.mails.AddRange(mails);
        return reply;
    }

    /// <summary>Skips unknown mails, since a mail may have run out after the client loaded the list.</summary>
    [Handler(MaintenanceContent.MC_MAIL)]
    private static SCMailRead Read(Call call, CSMailRead request)
    {
        foreach (var mail in Own(call, request.mailbox_type).Where(mail => mail.read_date == 0 && request.mail_id_list.Contains(mail.mail_id)))
            mail.read_date = call.Now;
        return new();
    }

    [Handler(MaintenanceContent.MC_MAIL)]
    private static SCMailReceive Receive(Call call, CSMailReceive request)
    {
        Refusal.If(request.mailbox_type == MailboxType.MBT_REQUEST, EC_MAILBOX_INVALID_TYPE);
        var mails = Own(call, request.mailbox_type);
        var wanted = mails.FindAll(mail => request.mail_id_list.Contains(mail.mail_id));
        Refusal.If(wanted.Count == 0, EC_INVALID_MAIL);
        var reply = new SCMailReceive();
        foreach (var mail in wanted)
        {
            var content = new SCMailReceive.MailContent { mail_id = mail.mail_id };
            if (!Fits(call.Me.Inventory, GoodsOf(mail)))
            {
                reply.postpone_list.Add(content);
                continue;
            }
            mails.Remove(mail);
            content.item.AddRange(Empty(call.Me, mail));
            reply.done_list.Add(content);
            if (mail.read_date != 0 || string.IsNullOrEmpty(mail.body) || I18N.Contains(mail.body) || mail.subject == Rewarding.UnclaimedSubject)
                continue;
            // The player has claimed the goods with those of other mails, and hasn't read what the friend or the host wrote.
            mail.item_list.Clear();
            call.Me.PostMail(request.mailbox_type, mail, [], call.Find(mail.from_openid));
        }
        return reply;
    }

    [Handler(MaintenanceContent.MC_MAIL)]
    private static SCRemoveReadMail RemoveRead(Call call, CSRemoveReadMail request)
    {
        var mails = Own(call, request.mailbox_type);
        mails.RemoveAll(mail => mail.read_date != 0 && mail.item_list.Count == 0);
        var reply = new SCRemoveReadMail { mailbox_type = request.mailbox_type };
        reply.mails.AddRange(mails);
        return reply;
    }

    /// <summary>Removes a friend's request for a gift, after the player has refused it or sent the gift.</summary>
    [Handler]
    private static SCAnswerPester AnswerRequest(Call call, CSAnswerPester request)
    {
        Refusal.If(Own(call, MailboxType.MBT_REQUEST).RemoveAll(mail => mail.mail_id == request.mail_id) == 0, EC_INVALID_MAIL);
        return new() { mail_id = request.mail_id };
    }

    private static List<PbMail> Own(Call call, MailboxType box) =>
        Enum.IsDefined(box) ? call.Me.Get<Mailbox>().In(box) : throw new Refusal(EC_MAILBOX_INVALID_TYPE);

    private static List<ItemCount> GoodsOf(PbMail mail) =>
        [.. mail.item_list.Where(item => ItemTable.GetTableRow(item.item_id) != null).Select(item => new ItemCount(item.item_id, item.count_delta))];

    private static List<PbAddedItem> Empty(Account owner, PbMail mail) =>
        owner.Reward(GoodsOf(mail), areFromFriend: !string.IsNullOrEmpty(mail.from_openid));

    /// <summary>
    /// Items that the player owns for good already, and experience at the highest level, will never fit. They don't keep the player from
    /// opening the mail. Nor does pet food, because the player gets coins if there is no room for it.
    /// </summary>
    internal static bool Fits(Inventory inventory, IEnumerable<ItemCount> goods) => goods.GroupBy(item => item.ItemID).All(same =>
        ItemTable.GetTableRow(same.Key)!.IsExpirable() || same.Key == EMoneyType.kExp.ToItemID() || same.Key == Pets.Food
        || inventory.CanHold(same.Key, same.Sum(item => (long)item.Count)));
}
