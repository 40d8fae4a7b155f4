namespace Kiv.Client.Net;

// The mailboxes. The mail model is updated here, whichever stage is open.
public sealed partial class KivGameServerManager
{
    public event Action<SCMailNotification>? OnMailNotify;

    /// <summary>Also raised with the remaining mails after read ones were deleted.</summary>
    public event Action<SCMailList>? OnMailList;

    /// <summary>Raised only if the player has received the goods.</summary>
    public event Action<SCMailReceive>? OnReceivedMail;
    public event Action<SCMailRead>? OnReadMail;

    public IDisposable SendCSSCMailList(CSMailList request, Action<SCMailList>? onReply = null) => Ask(request, onReply, onAny: reply =>
    {
        RecheckMaintenance(reply);
        HandleCSSCMailList(request, reply);
    });

    public IDisposable SendCSSCMailRead(CSMailRead request, Action<SCMailRead>? onReply = null) =>
        Ask(request, onReply, onAny: reply => OnReadMail.SafeInvoke(reply));

    public IDisposable SendCSSCMailReceive(CSMailReceive request, Action<SCMailReceive>? onReply = null) =>
        Ask(request, onReply, onAny: RecheckMaintenance); // OnPacketReceived updates the models.

    public IDisposable SendCSSCRemoveReadMail(CSRemoveReadMail request, Action<SCRemoveReadMail>? onSucceed = null, Action<ErrorCode>? onFailed = null) =>
        Attempt(request, onSucceed, onFailed, reply =>
        {
            var rest = new SCMailList { mailbox_type = request.mailbox_type };
            rest.mails.AddRange(reply.mails);
            Store(DataManager.Mail.ServerData.MailList, rest, OnMailList);
        }, ShowFailure);

    public void HandleCSSCMailList(CSMailList request, SCMailList reply)
    {
        // A reply without a mailbox would be stored in the mailbox for system mail.
        if (!reply.ShouldSerializemailbox_type())
            reply.mailbox_type = request.mailbox_type;
        Store(DataManager.Mail.ServerData.MailList, reply, OnMailList);
    }

    [PacketBind(MessageType.sc_mail_receive)]
    private void OnPacketReceived(SCMailReceive message)
    {
        if (message.result != ErrorCode.EC_OK)
            return;
        message.done_list.ForEach(mail => ReceiveGoods(mail.item));
        Store(DataManager.Mail.ServerData.ReceivedMail, message, OnReceivedMail);
    }

    [PacketBind(MessageType.sc_expired_mail_reward)]
    private void OnPacketReceived(SCExpiredMailReward message)
    {
        ReceiveGoods(message.items);
        DataManager.Mail.ServerData.ExpiredMailReward.Value = message;
    }

    [PacketBind(MessageType.sc_mail_notification)]
    private void OnPacketReceived(SCMailNotification message) => Store(DataManager.Mail.ServerData.MailNotification, message, OnMailNotify);

    [PacketBind(MessageType.sc_ready_to_mail)]
    private void OnPacketReceived(SCReadyToMail message) => SendNow(new CSReadyToMailAck { type = message.type });

    /// <summary>A mail can contain items of the main game and of the Monster Mode.</summary>
    private static void ReceiveGoods(List<PbAddedItem> goods)
    {
        DataManager.Inventory.UpdateItems(goods);
        DataManager.MonsterModeInventory.UpdateItems(goods);
    }
}
