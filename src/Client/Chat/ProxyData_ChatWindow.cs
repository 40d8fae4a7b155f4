/*
 * Holds the state of the chat window in one object: texts, flags, buttons, inputs, lists and
 * popups. It has no logic, so other code must fill the fields and react to the buttons. The first
 * group serves the window itself; the groups after it serve the channel popup, the friends' tab
 * and the megaphone, and each of these has its own ChatPopup. Fields marked readonly are created
 * with the object, so code changes their content and cannot replace them.
 */
using Kiv.Client.Widgets;

namespace Kiv.Client.Chat;

public sealed class ProxyData_ChatWindow : ProxyData
{
    public readonly ToggleGroupField ToggleListChatTarget = new();
    /// <summary>
    /// Four flags, as many as the chat has tabs: party, room, friends and channel. The attribute
    /// repeats the array's length, so change both numbers together.
    /// </summary>
    [FieldCapacity(4)] public readonly BoolField[] ReceivedNewMessage = Populate<BoolField>(4);
    public readonly ButtonField CloseWindow = new(), CloseOutside = new();
    public readonly BoolField ShowChatViewFriend = new(), ShowChannelButton = new(), ShowMegaphonePopupButton = new(), ShowMacroPopup = new();
    public readonly StringField ShowChannelLabelText = new(), RoomTabLabel = new();
    public readonly FollowedList Lines = new();
    public readonly ChatInput Input = new();
    public readonly ItemDataListField MacroDataList = new();
    public readonly MiniPopupField MacroPopupArea = new();

    // The popup for choosing a channel.
    public readonly ChatPopup ChannelPopup = new();
    public readonly ButtonField OpenSelectChannelPopup = new(), JoinSelectedChannel = new(), ToggleChannelDropdownPopup = new();
    public readonly BoolField ShowChannelDropdownPopup = new();
    public readonly InputField SelectedChannelNo = new();
    public readonly StringField SelectedChannelLanguage = new(), SelectChannelNoPlaceholder = new();
    public readonly ItemDataListField ChannelLanguageItemdDataList = new();
    public readonly MiniPopupField ChannelDropdownArea = new();

    // The friends' tab.
    public readonly ChatPopup FriendListPopup = new();
    public readonly ItemDataListField FriendChatSessionList = new(), FriendChatTargetList = new();
    public readonly ButtonField OpenFriendChatTargetList = new(), RefreshFriendList = new();
    public readonly BoolField ShowEmptyChatSessionListMessage = new(), ShowEmptyChatTargetListMessage = new();
    public readonly StringField RefreshFriendListButtonLabel = new(), FriendName = new();

    // The megaphone.
    public readonly ChatPopup MegaphonePopup = new();
    public readonly EmojiPicker MegaphoneEmojis = new();
    public readonly InputField ChatTextInMegaphonePopup = new();
    public readonly ButtonField OpenMegaphonePopup = new(), SendMegaphoneChat = new(), CloseMegaphoneNotification = new(), MegaphoneProfileButton = new();
    public readonly BoolField ShowMegaphoneNotification = new();
    public readonly StringField RemainingMegaphoneDesc = new(), ChatTextInMegaphoneNotification = new();
    /// <summary>
    /// Not created here, unlike the fields above: it stays null until something assigns it, which
    /// must happen before the first use.
    /// </summary>
    public PlayerCard MegaphoneSender = null!;
}
