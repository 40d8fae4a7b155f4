/*
 * Manages the private chats in the shared session list, where each is found by the friend's login
 * ID. A new chat, or one that receives a message, goes to the front. Focus changes the visible
 * chat and rebuilds the window, while Add stores a message and shows it if its chat has the focus.
 * The tab's unread mark is either set on arrival or recounted from the sessions, depending on
 * whether the tab is visible.
 */
using Kiv.Client.Social;
using Kiv.Client.Widgets;
using static Kiv.Client.Net.KivGameServerManager;

namespace Kiv.Client.Chat;

/// <summary>The private chats with friends. At most one has the focus, and the friends' tab shows that one.</summary>
internal sealed class FriendChats(ChatVisit chat)
{
    private const ChatTarget_ChatWnd Tab = ChatTarget_ChatWnd.kFriend;

    public FriendChatSession? Focused => Sessions.Find(static session => session.Focused);

    private List<FriendChatSession> Sessions => chat.Shared.FriendChatSessions;

    public FriendChatSession? Find(string loginID) => Sessions.Find(session => session.SessionOwnerLoginId == loginID);

    /// <summary>Opens the window at the friends' tab. The chat with this friend gets the focus; without a friend, the focus stays.</summary>
    public void Open(FollowFriendInfo? friend)
    {
        if (friend != null && ChatIntake.IsBlockedUser(friend.OpenID))
        {
            Tell.Line("CHATTING:MSG_PLAYER_IS_BLOCKED", isModal: false);
            return;
        }
        // The window marks the lines of the focused chat as read, so the focus moves first.
        if (friend != null)
            AddNewFriendChat(friend);
        chat.Window.Open(Tab);
    }

    public void AddNewFriendChat(FollowFriendInfo friend)
    {
        var session = Find(friend.OpenID) ?? Begin(friend.OpenID);
        Describe(session, friend);
        Focus(session);
    }

    /// <summary>Adds the message to its chat and moves the chat to the front of the list. The focus stays where it is.</summary>
    public void AddNewFriendMessage(ChatMessage message)
    {
        var session = Find(message.LoginIdSender) ?? Begin(message.LoginIdSender);
        Sessions.Remove(session);
        Sessions.Insert(0, session);
        session.IsOnline = true;
        if (message.Type != KivGameServerManager.ChatType.kLocal)
            (session.Nickname, session.Picture) = (message.Nickname, message.AuthorPicture());
        Add(session, message);
        // With the tab visible, Add has already recounted the mark through RefreshSessions.
        // Otherwise it is set here, and the sound plays only if it was not set yet: three messages
        // in a row give one sound.
        if (message.Type == KivGameServerManager.ChatType.kLocal || chat.Window.Shows(Tab))
            return;
        if (!chat.Shared.HasUnread[(int)Tab])
            SoundClipController.Instance.PlayFXClip("messenger_notify");
        chat.Shared.HasUnread[(int)Tab] = true;
    }

    public void Focus(FriendChatSession? session)
    {
        // Null takes the focus from every chat, since no session equals it.
        Sessions.ForEach(other => other.Focused = other == session);
        chat.Window.Rebuild();
    }

    public void Close(FriendChatSession session)
    {
        Sessions.Remove(session);
        // Focus recounts only while the friends' tab is visible, so the closed chat's unread
        // messages must be discounted here. If the closed chat had the focus, the first remaining
        // one gets it; otherwise the focus stays.
        CountUnread();
        Focus(Focused ?? Sessions.FirstOrDefault());
    }

    public void CountUnread() => chat.Shared.HasUnread[(int)Tab] = Sessions.Exists(static session => session.IsNew);

    public void SendFriendChat(ChatMessage message)
    {
        // A chat must have the focus. The session is kept for the reply, so a failure notice
        // reaches the right chat even if the focus has moved meanwhile.
        var session = Focused!;
        message.LoginIdReceiver = session.SessionOwnerLoginId;
        KivGameServerManager.Instance.SendFriendChat(message, result =>
        {
            if (result == ErrorCode.EC_OK)
                return;
            var isGone = result == ErrorCode.EC_FRIEND_CHAT_TARGET_NOT_CONNECTED;
            // Only the error for a disconnected friend marks the chat as offline; other errors
            // leave the status as it was.
            session.IsOnline &= !isGone;
            var reason = isGone ? I18N.Get("CHATTING:MSG_CHAT_FAIL_OFFLINE_FRIEND") : result.ConvertToI18N();
            Add(session, new() { Type = KivGameServerManager.ChatType.kSystem, TargetWnd = Tab, ChatText = reason });
        });
    }

    public void UpdateOnlineStatusOfFriendChatSessions(IEnumerable<FollowFriendInfo> friends)
    {
        // Friends without a chat are skipped, and chats whose friend is not in the list keep their
        // old status.
        foreach (var friend in friends)
            if (Find(friend.OpenID) is { } session)
                Describe(session, friend);
        chat.Window.RefreshSessions();
    }

    public void Update()
    {
        // Closes one chat per call, so three blocked users take three updates.
        if (Sessions.Find(static session => ChatIntake.IsBlockedUser(session.SessionOwnerLoginId)) is { } blocked)
            Close(blocked);
    }

    private static void Describe(FriendChatSession session, FollowFriendInfo friend) =>
        (session.Nickname, session.Picture, session.IsOnline) = (friend.NickName, friend.Picture(), friend.PlayerStatus.IsOnline());

    private FriendChatSession Begin(string loginID)
    {
        // Count is read before the insertion, so a chat takes the focus by itself only when the
        // list was empty.
        Sessions.Insert(0, new FriendChatSession(loginID) { Focused = Sessions.Count == 0 });
        return Sessions[0];
    }

    private void Add(FriendChatSession session, ChatMessage message)
    {
        // The message must be in the history first, because Append may rebuild the list from it.
        // RefreshSessions then marks it as read if its chat is the visible one.
        session.Messages.Enqueue(message);
        chat.Window.RefreshSessions();
        if (session.Focused)
            chat.Window.Append(message);
    }
}
