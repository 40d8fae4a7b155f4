/*
 * Requests friend lists, searches, follows and presents, and keeps DataManager.Friend up to date.
 * Answers take one of two paths. The friend list and the recommendations are stored by a Handle
 * method, because it needs the list type or the gender from the request. Status, follow and
 * unfollow are stored by the OnPacketReceived overload bound to their message type, which serves
 * replies and pushes alike; a gift changes the player's money in the same way.
 */
namespace Kiv.Client.Net;

// Friend lists, following other players, and presents.
public sealed partial class KivGameServerManager
{
    public event Action<SCFriendList>? OnFriendList;
    public event Action<SCUserSearch>? OnUserSearchResult;

    /// <summary>
    /// Two things happen to the reply: HandleCSSCFriendList stores it in the model, and the
    /// overload bound to sc_friend_list raises OnFriendList.
    /// </summary>
    public IDisposable SendCSSCFriendList(CSFriendList request, Action<SCFriendList>? onReply = null) =>
        Ask(request, onReply, reply => HandleCSSCFriendList(request, reply), ShowFailure);

    public IDisposable SendCSSCRecommendUserList(CSRecommendUserList request, Action<SCRecommendUserList>? onReply = null) =>
        Ask(request, onReply, onAny: reply =>
        {
            HandleCSSCRecommendUserList(request, reply);
            ShowFailure(reply);
        });

    // OnPacketReceived updates the models.
    public IDisposable SendCSSCUserStatus(CSUserStatus request, Action<SCUserStatus>? onReply = null) => Ask(request, onReply);

    /// <summary>
    /// The caller's callback must accept null, which stands for a search that got no reply.
    /// </summary>
    public IDisposable SendCSUserSearch(CSUserSearch request, Action<SCUserSearch?>? onReply = null) =>
        AskOrNull<SCUserSearch>(request, onReply, reply => OnUserSearchResult.SafeInvoke(reply));

    /// <summary>
    /// The reply is handled like a push. It still counts as a request, so that screens wait for it and a double click doesn't send a second
    /// one.
    /// </summary>
    public IDisposable SendCSFollow(CSFollowUser request) =>
        Request<SCFollowUser>(request, onReply: null); // OnPacketReceived updates the models.

    /// <inheritdoc cref="SendCSFollow"/>
    public IDisposable SendCSUnFollow(CSUnFollowUser request) =>
        Request<SCUnFollowUser>(request, onReply: null); // OnPacketReceived updates the models.

    public IDisposable SendCSSCFriendsSocialActions(Action<SCFriendsSocialActions>? onReply) =>
        Ask(new CSFriendsSocialActions(), onReply, onAny: ShowFailure);

    public IDisposable SendCSSCFavouriteFriend(CSFavouriteFriend request, Action<SCFavouriteFriend>? onReply = null) => Ask(request, onReply);

    // OnPacketReceived updates the models.
    public IDisposable SendCSSCSendGift(CSSendGift request, Action<SCSendGift>? onReply = null) => Ask(request, onReply);

    /// <summary>Asks a friend for a present.</summary>
    public IDisposable SendCSSCPester(CSShopPester request, Action<SCShopPester>? onReply = null) => Ask(request, onReply);

    public IDisposable SendCSSCAnswerPester(CSAnswerPester request, Action<SCAnswerPester>? onReply = null) => Ask(request, onReply);

    public void HandleCSSCFriendList(CSFriendList request, SCFriendList reply)
    {
        var friends = DataManager.Friend;
        // Only a successful first page restarts the cache time of this list type. Page 1 or 2
        // leaves it alone, so that scrolling doesn't keep an old first page valid for longer.
        if (reply is { result: ErrorCode.EC_OK, page: 0 })
            friends.CustomData.SetCacheExpireTime(request.list_type, FriendsData.CustomDataDef.REFRESH_FRIENDS_TIMERATE);
        // Assigned whatever the result and the page, so FriendList holds the latest reply and not
        // the sum of all pages.
        friends.ServerData.FriendList.Value = reply;
    }

    private static void HandleCSSCRecommendUserList(CSRecommendUserList request, SCRecommendUserList reply)
    {
        var friends = DataManager.Friend.CustomData;
        // The gender is set inside the existing value, which notifies nobody. It comes before the
        // list, so that observers of the list already find the gender it belongs to.
        friends.SocialRecommends.Value.CurrentGender = request.gender;
        DataManager.Friend.ServerData.SocialRecommendFriendList.Value = reply;
        friends.SetCacheExpireTime(friends.SocialRecommendListCacheExpireUptime, FriendsData.CustomDataDef.REFRESH_FRIENDS_TIMERATE);
    }

    [PacketBind(MessageType.sc_friend_list)]
    private void OnPacketReceived(SCFriendList message) => OnFriendList.SafeInvoke(message);

    [PacketBind(MessageType.sc_user_status)]
    private void OnPacketReceived(SCUserStatus message) => DataManager.Friend.ServerData.FriendStatus.Value = message;

    /// <summary>
    /// Runs for the reply to SendCSFollow, which has no callback of its own. The message is stored
    /// with its result, so observers of AddFollow have to tell a refusal from a success. UnFollow
    /// works the same way.
    /// </summary>
    [PacketBind(MessageType.sc_follow_user)]
    private void OnPacketReceived(SCFollowUser message) => DataManager.Friend.ServerData.AddFollow.Value = message;

    [PacketBind(MessageType.sc_unfollow_user)]
    private void OnPacketReceived(SCUnFollowUser message) => DataManager.Friend.ServerData.UnFollow.Value = message;

    [PacketBind(MessageType.sc_follow_notification)]
    private void OnPacketReceived(SCFollowNotification message) => DataManager.Friend.ServerData.NotifyFollow.Value = message;

    [PacketBind(MessageType.sc_notify_unfollow)]
    private void OnPacketReceived(SCNotifyUnFollow message) => DataManager.Friend.ServerData.NotifyUnFollow.Value = message;

    [PacketBind(MessageType.sc_send_gift)]
    private void OnPacketReceived(SCSendGift message)
    {
        // Comes before the check of the result, so that refused gifts are looked at as well. The
        // money changes only after a success, once for each entry, as a gift can touch several
        // currencies.
        RecheckMaintenance(message);
        if (message.result == ErrorCode.EC_OK)
            message.money_result.ForEach(DataManager.User.UpdateMoney);
    }
}
