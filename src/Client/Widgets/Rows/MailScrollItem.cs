/*
 * Draws one mail in the mailbox list: its sender, title, age and a single icon for what it
 * contains. Show first separates partner mail, which has a fixed picture, from the rest, for which
 * ShowSender picks the picture and the heading together. ShowRewards then reduces the attached or
 * requested goods to one icon. ShowSender is static and takes the portrait as a parameter, so that
 * other views can present a sender in the same way.
 */
using Kiv.Engine.Drawing;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Items;

namespace Kiv.Client.Widgets;

public sealed class MailScrollItemData : JOVScrollItemData
{
    public EMailType MailType { get; set; } = EMailType.kNone;
    public required MailInfo CachedMailInfo { get; set; }
    public int ProfileImageIndex { get; set; }
    public string ProfileUrl { get; set; } = "";
    public string UploadedUrl { get; set; } = "";
    public int ProfileBorder { get; set; }
    public bool IsNew { get; set; }
    public string FromText { get; set; } = "";
    public string TitleText { get; set; } = "";

    /// <summary>Unix seconds.</summary>
    public uint SendDate { get; set; }
    public int RewardCount { get; set; }
    public int RequestedShopID { get; set; }
    public int RequestedSubtype { get; set; } = 1;
    public Action<MailScrollItemData>? OnClickEvent { get; set; }

    /// <summary>The goods that a friend asks for as a present. A set is listed as its single pieces.</summary>
    public List<ShopTable.ShopData> Wished => ShopTable.GetTableRow(RequestedShopID) is { } goods ? ShopTable.Get()!.GetPieces(goods) : [];
}

public sealed class MailScrollItem : JOVScrollItem<MailScrollItemData>
{
    public JOVText MailTypeText = null!, MailTitleText = null!, UserNameText = null!, DateText = null!;
    public Portrait Sender = null!;
    public SceneObject NewTagImage = null!, ComputerMark = null!;
    public JOVGameControlHolder Holder = null!;
    public JOVButton OpenMailButton = null!;

    /// <summary>
    /// Data is read at the click, so a reused row opens the mail that it shows at that time.
    /// </summary>
    public override void Init() => OpenMailButton.Clicked += () => Data.OnClickEvent?.Invoke(Data);

    protected override void Show(MailScrollItemData data)
    {
        (MailTitleText.Text, NewTagImage.ActiveSelf) = (data.TitleText, data.IsNew);
        DateText.Text = DateTimeUtility.ElapsedTimeToString(ServerTime.Since(data.SendDate));
        // Both methods also draw the portrait; the returned text is only half of their work. The
        // content type is tested first, so a partner mail gets the partner sign whatever its
        // MailType is.
        MailTypeText.Text = data.CachedMailInfo.MailContentType == MailContentType.MCT_PARTNER ? ShowPartnerSign(data.ProfileBorder) : ShowSender(Sender, data);
        UserNameText.Text = data.MailType == EMailType.kSystem ? "" : data.FromText;
        ComputerMark.ActiveSelf = ComputerAccount.Is(data.CachedMailInfo.FromOpenID);
        ShowRewards(data);
    }

    /// <summary>Shows the sender's picture, and returns the text for the kind of mail.</summary>
    public static string ShowSender(Portrait sender, MailScrollItemData data)
    {
        var isFromPlayer = data.MailType is EMailType.kGift or EMailType.kRequested;
        // The order of the cases matters. Mail from a player comes first, so a request without
        // rewards is still labelled as a friend's mail. Of the others, a RewardCount of 0 gives a
        // notification, and 1 or more gives a reward.
        var (typeKey, sign) = data switch
        {
            _ when isFromPlayer => ("MAILBOX:WORD_MAIL_FRIEND", null),
            { RewardCount: < 1 } => ("MAILBOX:WORD_SYSTEM_NOTIFICATION", UIResourceWrapper.LoadSystemIconSprite()),
            _ => ("MAILBOX:WORD_SYSTEM_REWARD", UIResourceWrapper.LoadSystemRewardIconSprite()),
        };
        // A player's mail has no sign, which leads to the branch with the profile picture. The
        // border is drawn in both branches.
        if (sign != null)
            sender.Show(sign, data.ProfileBorder);
        else
            sender.Show(new PlayerPicture(data.ProfileImageIndex, data.ProfileBorder, data.ProfileUrl, data.UploadedUrl));
        return I18N.Get(typeKey);
    }

    private string ShowPartnerSign(int border)
    {
        Sender.Show(JOVResources.Load<Sprite>(UIResourceWrapper.MailImagePath + "mail_icon_partner"), border);
        return I18N.Get("MAILBOX:WORD_PARTNER_NOTIFICATION");
    }

    private void ShowRewards(MailScrollItemData data)
    {
        // Starts from a cleared icon, because a reused row may still show the goods of another
        // mail, and a mail without goods sets nothing below.
        var icon = Holder.ClearedIcon();
        var isWish = data.MailType == EMailType.kRequested;
        // A request lists what the friend wishes for, which has no amount, so its count is 0 and
        // only the icon is shown. Other mail lists its attached items with their counts.
        var goods = isWish ? data.Wished.ConvertAll(piece => new ItemCount(piece.ItemID, 0))
            : data.CachedMailInfo.ItemList.ConvertAll(item => new ItemCount(item.item_id, item.count_delta));
        // One item is shown as itself, and two or more are shown as a package box. A wished set of
        // 3 pieces therefore appears as the box.
        if (goods is [var item])
            icon.SetItem(item.ItemID, item.Count, showIconOnly: isWish);
        else if (goods.Count > 1)
            icon.SetContentsItem(UIResourceWrapper.LoadPackageItemBox());
    }
}
