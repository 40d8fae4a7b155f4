/*
 * Sends the requests for packages and the box centre and puts the replies into the PackageShop,
 * BoxCenter, User and Inventory models. Model updates that need a success are passed to Ask as
 * onOk, and steps that must also see a refusal as onAny. The caller's onReply gets the reply in
 * both cases. The box centre also has a push, which only stores its arrival time and the reward
 * mark and doesn't load the slots.
 */
namespace Kiv.Client.Net;

// Packages, the box centre, and the announcements that scroll through the lobby.
public sealed partial class KivGameServerManager
{
    /// <summary>Also raised after a refusal.</summary>
    public event Action<SCShowBoxCenter>? OnShowBoxCenter;

    public IDisposable SendCSSCPackageBoxData(CSPackageBoxData request, Action<SCPackageBoxData>? onReply = null) =>
        Ask(request, onReply, onAny: HandleReplyCSSCPackageBoxData);

    public IDisposable SendCSSCShowPackageBox(CSShowPackageBox request, Action<SCShowPackageBox>? onReply = null) =>
        Ask(request, onReply, reply => DataManager.PackageShop.ServerData.MyPackageBox.Value = reply);

    public IDisposable SendCSSCBuyPackageBox(CSBuyPackageBox request, Action<SCBuyPackageBox>? onReply = null) => Ask(request, onReply, reply =>
    {
        // A successful reply may come without the package. The money is then still updated.
        if (reply.buying_package_info != null)
            DataManager.PackageShop.AddPurchasedPackageInfo(reply.buying_package_info);
        DataManager.User.UpdateMoney(reply.money_info);
    });

    public IDisposable SendCSSCGetPackageReward(CSGetPackageReward request, Action<SCGetPackageReward>? onReply = null) => Ask(request, onReply, reply =>
    {
        if (reply.update_package_info != null)
            DataManager.PackageShop.UpdatePackageInfo(reply.update_package_info);
        DataManager.Inventory.UpdateItems(reply.rewards);
    });

    /// <summary>
    /// If the session closes first, Ask answers only onReply, with EC_SERVER_ERROR, and the event
    /// isn't raised.
    /// </summary>
    public IDisposable SendCSSCShowBoxCenter(CSShowBoxCenter request, Action<SCShowBoxCenter>? onReply = null) =>
        Ask(request, onReply, reply => DataManager.BoxCenter.ServerData.Slots.Value = reply, reply => OnShowBoxCenter.SafeInvoke(reply));

    /// <summary>Doesn't apply the rewards. The caller does so when it shows them.</summary>
    public IDisposable SendCSSCOpenBox(CSOpenBox request, Action<SCOpenBox>? onReply = null) => Ask(request, onReply, reply =>
    {
        // Only LastUpdatedSlot changes here. Slots keeps its earlier reply until
        // SendCSSCShowBoxCenter runs again.
        if (reply.box_slot != null)
            DataManager.BoxCenter.ServerData.LastUpdatedSlot.Value = reply.box_slot;
    });

    public IDisposable SendCSSCRollingNotice(CSRollingNotice request, Action<SCRollingNotice?>? onReply = null) => AskOrNull(request, onReply);

    private static void HandleReplyCSSCPackageBoxData(SCPackageBoxData reply)
    {
        // Runs as onAny because a refusal has an effect too: it sets the next update's timestamp
        // to 0 and leaves the stored package data as it was.
        if (reply.result == ErrorCode.EC_OK)
            DataManager.PackageShop.ServerData.PackageBoxData.Value = reply;
        else
            DataManager.PackageShop.CustomData.NextUpdateRemainTimestamp.Value = 0;
    }

    [PacketBind(MessageType.sc_box_center_notification)]
    private void OnPacketReceived(SCBoxCenterNotification message)
    {
        // The time is taken on arrival, not from the message. It is set before the mark, so a
        // listener to the mark already finds the new time.
        DataManager.BoxCenter.ServerData.NotifyTime.Value = ServerTime.UtcNow.ToTimestamp();
        DataManager.BoxCenter.ServerData.NotifyHasRewardBox.Value = message.has_reward;
    }
}
