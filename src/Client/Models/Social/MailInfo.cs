namespace Kiv.Client.Models;

/// <summary>A mail as the mailbox shows it. Dates are Unix seconds.</summary>
public sealed record MailInfo
{
    public MailInfo(PbMail mail)
    {
        MailID = mail.mail_id;
        MailContentType = mail.mail_type;
        RegularBody = mail.regular_body;
        FromOpenID = mail.from_openid ?? "";
        FromNickname = mail.from_nickname ?? "";
        Title = mail.subject ?? "";
        Body = mail.body;
        // The texts of the game's own mails are either keys of texts or words that an operator wrote.
        if (OfficialSender(mail) is { } sender)
            (FromNickname, Title, Body) = (I18N.Get(sender), Word(Title), Word(Body ?? ""));
        ProfileImageIndex = mail.from_profile_image_idx;
        ProfileBorder = mail.from_profile_border;
        (ProfileUrl, UploadedUrl) = (mail.from_platform_picture, mail.uploaded_picture_url);
        SentDate = mail.sent_date;
        ReadDate = mail.read_date;
        ExpireDate = mail.expire_date;
        ItemList = [.. mail.item_list.Select(GameStageCopyUtility.Copy)];
        RequestedShopID = mail.shop_id;
        RequestedSubType = mail.ShouldSerializesubtype() ? mail.subtype : 1;
    }

    public long MailID { get; }
    public MailContentType MailContentType { get; }
    public PbMail.RegularBody? RegularBody { get; }
    public string Title { get; set; }
    public string Body { get; set; }
    public string FromNickname { get; }
    public string FromOpenID { get; }
    public int ProfileImageIndex { get; }
    public int ProfileBorder { get; }
    public string ProfileUrl { get; }
    public string UploadedUrl { get; }
    public long SentDate { get; }
    public long ExpireDate { get; }

    /// <summary>0 while the mail is unread.</summary>
    public long ReadDate { get; set; }
    public List<PbItem> ItemList { get; private init; }

    /// <summary>The row of the shop that the sender asks for as a present.</summary>
    public int RequestedShopID { get; }
    public int RequestedSubType { get; }

    public MailInfo ToCopy() => this with { ItemList = [.. ItemList.Select(GameStageCopyUtility.Copy)] };

    private static string Word(string text) => I18N.Contains(text) ? I18N.Get(text) : text;

    private static string? OfficialSender(PbMail mail) => (mail.from_nickname, mail.from_openid) switch
    {
        ("SYSTEM", _) or (_, "SYSTEM") => "COMMON:WORD_SYSTEM",
        ("CUSTOMER_CENTER", _) or (_, "CUSTOMER_CENTER") => "SETTINGS:WORD_CUSTOMER_CENTER",
        _ => null,
    };
}
