/*
 * Fills the friends' part of one loaded view from the shared sessions and the friend list in
 * DataManager. RequestGameFriendList asks the server, and a successful reply updates the chats'
 * status and then the list of possible partners. Clicks on rows lead back to FriendChats, which
 * changes the sessions. The refresh pause is in the shared state, so it continues when the window
 * is reopened.
 */
namespace Kiv.Client.Chat;

/// <summary>The friends' tab: the column of open chats, and the list of friends with whom the player can begin a chat.</summary>
internal sealed class FriendTab
{
    private const int REFRESH_COOLTIME_FRIEND_LIST = 30;

    private readonly ChatVisit _chat;
    private readonly ProxyData_ChatWindow _view;

    public FriendTab(ChatVisit chat, ProxyData_ChatWindow view)
    {
        (_chat, _view) = (chat, view);
        view.OpenFriendChatTargetList.Value = () =>
        {
            view.FriendListPopup.Show();
            // Shows the friends already known at once; the reply to the request then replaces
            // them.
            ShowTargets();
            RequestGameFriendList();
        };
        view.RefreshFriendList.Value = () =>
        {
            // Only this button starts the pause. Opening the list or the tab sends a request
            // regardless of it.
            chat.Shared.FriendListCooltime.Start(REFRESH_COOLTIME_FRIEND_LIST);
            RequestGameFriendList();
        };
    }

    private static List<FollowFriendInfo> IngameFriends => DataManager.Friend.GetFriendList(FriendsData.EFriendType.kGameFriend);

    public void RequestGameFriendList() => KivGameServerManager.Instance.SendCSSCFriendList(new() { list_type = FriendListType.FLT_FRIEND }, reply =>
    {
        // The reply can arrive after the window has closed, when the view must no longer be
        // touched.
        if (reply.result != ErrorCode.EC_OK || !_view.IsAlive())
            return;
        _chat.Friends.UpdateOnlineStatusOfFriendChatSessions(IngameFriends);
        ShowTargets();
    });

    public void ShowSessions()
    {
        var (friends, sessions) = (_chat.Friends, _chat.Shared.FriendChatSessions);
        // Marking comes before CountUnread, or the chat being read would still count as unread.
        foreach (var message in friends.Focused?.Messages ?? [])
            message.New = false;
        friends.CountUnread();
        _view.FriendName.Value = friends.Focused?.Nickname ?? "";
        _view.FriendChatSessionList.Value =
            [.. sessions.Select(session => new FriendChatListScrollItemData(
                session, () => friends.Focus(session), () => friends.Close(session)))];
    }

    public void Update()
    {
        var cooltime = _chat.Shared.FriendListCooltime;
        _view.RefreshFriendList.Enable = !cooltime.IsRunning;
        _view.RefreshFriendListButtonLabel.Value = cooltime.IsRunning ? cooltime.Label : I18N.Get("ROOM:WORD_REFRESH");
        _view.ShowEmptyChatSessionListMessage.Value = _view.ShowChatViewFriend && _chat.Shared.FriendChatSessions.Count == 0;
    }

    private void ShowTargets()
    {
        // Replies also arrive while the popup is closed, for example after a change of tab; Open
        // fills the list then.
        if (!_view.FriendListPopup.IsOpen)
            return;
        // Offers only friends who can receive a private chat and are not blocked, highest level
        // first.
        _view.FriendChatTargetList.Value =
        [
            .. IngameFriends.Where(static friend => friend.PlayerStatus.CanSendPrivateChat() && !ChatIntake.IsBlockedUser(friend.OpenID))
                .OrderByDescending(static friend => friend.Level).Select(friend => new ChatTargetFriendScrollItemData(friend, () => Begin(friend))),
        ];
        _view.ShowEmptyChatTargetListMessage.Value = _view.FriendChatTargetList.Value!.Count == 0;
    }

    private void Begin(FollowFriendInfo friend)
    {
        _view.FriendListPopup.ClosePopup();
        _chat.Friends.AddNewFriendChat(friend);
    }
}
