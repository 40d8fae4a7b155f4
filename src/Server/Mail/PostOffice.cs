namespace Kiv.Server;

/// <summary>Sends mails for all features.</summary>
public static class PostOffice
{
    private const int FirstMailId = 100;
    private const long Lifetime = 30 * 24 * 60 * 60;

    /// <summary>Sends a mail from the system. The client writes its text from the kind and the arguments.</summary>
    public static PbMail PostMail(
        this Account receiver, RegularMailing kind, MailContentType content, IEnumerable<ItemCount> items, params IEnumerable<string> arguments)
    {
        var mail = new PbMail { mail_type = content, regular_body = new() { type = kind } };
        mail.regular_body.argument.AddRange(arguments);
        return receiver.PostMail(MailboxType.MBT_SYSTEM, mail, items);
    }

    /// <summary>
    /// Fills in the mail's number, dates, sender and items, stores the mail and notifies the receiver. The items' counts mean the same as
    /// in a grant.
    /// </summary>
    public static PbMail PostMail(this Account receiver, MailboxType box, PbMail mail, IEnumerable<ItemCount> items, Account? sender = null)
    {
        var call = receiver.Call;
        mail.mail_id = call.Data.NextId("mail", FirstMailId);
        mail.sent_date = call.Now;
        mail.expire_date = call.Now + Lifetime;
        mail.from_openid = sender?.OpenId ?? "";
        mail.from_nickname = sender?.Profile.Nickname ?? mail.from_nickname ?? "";
        mail.subject ??= "";
        if (sender != null)
        {
            mail.from_profile_image_idx = sender.Profile.Image;
            mail.from_profile_border = sender.Profile.Border;
            mail.uploaded_picture_url = Album.PhotoOf(sender);
        }
        mail.item_list.AddRange(items.Select(item => new PbItem { item_id = item.ItemID, item_count = item.Count, count_delta = item.Count }));
        receiver.Get<Mailbox>().In(box).Add(mail);
        Mailbox.Sweep(receiver, box);
        receiver.Push(new SCMailNotification { mailbox_type = box });
        return mail;
    }
}
