/*
 * Defines two kinds of rows for private chats: chats that are already open, and friends with whom
 * one can be started. The data objects carry the callbacks, and the row's click methods only call
 * those of the data they currently show. The creator of the rows therefore decides what choosing,
 * closing or inviting does.
 */
using Kiv.Client.Social;
using Kiv.Client.Widgets;
using Kiv.Engine.Templates;

namespace Kiv.Client.Chat;

public sealed class FriendChatListScrollItemData(FriendChatSession session, Action onFocused, Action onClose) : JOVScrollItemData
{
    public FriendChatSession Session => session;
    public override object? Subject => session;
    public Action OnFocused => onFocused;
    public Action OnClose => onClose;
}

/// <summary>An open chat with a friend. A click chooses the chat. The friend's picture is grey while they are offline.</summary>
public sealed class FriendChatListScrollItem : JOVScrollItem<FriendChatListScrollItemData>
{
    public Portrait ProfileIcon = null!;
    public SceneObject NewTag = null!, SelectedBg = null!, CloseButton = null!;

    [Authored] public Color OfflineColor = Color.Parse("#7C7C7C");

    public void Select() => Data.OnFocused();

    public void Close() => Data.OnClose();

    protected override void Show(FriendChatListScrollItemData data)
    {
        var session = data.Session;
        ProfileIcon.Show(session.Picture);
        ProfileIcon.Picture.Color = ProfileIcon.Frame.Color = session.IsOnline ? Color.White : OfflineColor;
        // Follows the newest message alone: it must be marked new and not be of type kLocal.
        NewTag.ActiveSelf = session.IsNew;
        SelectedBg.ActiveSelf = session.Focused;
        // Only the chosen chat can be closed, so the player must select a chat first.
        CloseButton.ActiveSelf = session.Focused;
    }
}

public sealed class ChatTargetFriendScrollItemData(FollowFriendInfo friend, Action onInviteMsg) : JOVScrollItemData
{
    public FollowFriendInfo FriendInfo => friend;
    public override object? Subject => friend.OpenID;
    public Action OnInviteMsg => onInviteMsg;
}

public sealed class ChatTargetFriendScrollItem : JOVScrollItem<ChatTargetFriendScrollItemData>
{
    public PlayerCard Card = null!;

    public void Begin() => Data.OnInviteMsg();

    /// <summary>
    /// The expression makes a changed copy of the card's data, so that the note takes the colour of
    /// the friend's status.
    /// </summary>
    protected override void Show(ChatTargetFriendScrollItemData data) =>
        Card.Show(data.FriendInfo.Card() with { NoteColor = data.FriendInfo.PlayerStatus.GetColor() });
}
