/*
 * Controls the chat window's view and keeps it in step with the shared chat state. Open loads the
 * view if there is none and then goes through ChooseChatTarget, which sets up the tab, refills the
 * list with Rebuild and refreshes the labels with Update. Load creates the entry, the friends' tab
 * and the megaphone, and Close clears them together with View, so methods that have found a view
 * use them without a null check. Target outlives the view, so Open without an argument returns to
 * the last tab.
 */
using Kiv.Client.Match;
using Kiv.Client.Rooms;
using Kiv.Client.Widgets;
using static Kiv.Client.Net.KivGameServerManager;
using static Kiv.Client.Net.KivGameServerManager.ChatTarget_ChatWnd;

namespace Kiv.Client.Chat;

/// <summary>The chat window with its four tabs and the input. Its view exists only while the window is open.</summary>
internal sealed class ChatWindow(ChatVisit chat) : IClosePopup, IDisposable
{
    /// <summary>
    /// The log of the stay on the current tab. Each choice of a tab finishes it and starts another,
    /// and Close finishes the last one.
    /// </summary>
    private UserBehaviourLogManager.LogResolver? _visitOfTab;
    private ChatEntry? _entry;
    private FriendTab? _friendTab;

    public ProxyData_ChatWindow? View { get; private set; }
    public Megaphone? Megaphone { get; private set; }
    public ChatTarget_ChatWnd Target { get; private set; }
    public bool IsOpen => View != null;

    public bool Shows(ChatTarget_ChatWnd target) => IsOpen && Target == target;

    public void Open(ChatTarget_ChatWnd? target = null)
    {
        if (View == null)
            Load();
        ChooseChatTarget(target ?? Target);
    }

    public void Close()
    {
        if (View is not { } view)
            return;
        UserBehaviourLogManager.TryFinishLogging(ref _visitOfTab);
        chat.Shared.FlushOldChatMessages();
        _entry!.Dispose();
        foreach (var popup in (ChatPopup[])[view.ChannelPopup, view.FriendListPopup, view.MegaphonePopup])
            popup.ClosePopup();
        UISceneManager.OnPopupClosed(this);
        // The fields are cleared before Unload, so IsOpen is already false for code that runs
        // while the view goes away.
        View = null;
        Megaphone = null;
        _friendTab = null;
        _entry = null;
        view.Unload();
    }

    public void ChooseChatTarget(ChatTarget_ChatWnd target)
    {
        // Set before the check, so a call on a closed window still decides which tab the next Open
        // shows. It also comes before Select: if that raises the toggle event, the handler from
        // Load finds the tab equal to Target and doesn't call this method again.
        Target = target;
        if (View is not { } view)
            return;
        view.ToggleListChatTarget.Select((int)target);
        UserBehaviourLogManager.TryFinishLogging(ref _visitOfTab);
        _visitOfTab = UserBehaviourLogManager.Instance?.StartLogging(nameof(StageImplChatWindow), $"{(int)target}");
        view.ShowChatViewFriend.Value = target == kFriend;
        view.ShowChannelButton.Value = target == kChannel;
        view.ShowMegaphonePopupButton.Value = target != kFriend && chat.Host.Stage is not GameStageBaseMatching;
        view.Input.ShowMacroButton.Value = target is kParty or kMatchroom;
        view.ShowMacroPopup.Value = false;
        _entry!.Begin();
        // HideBar reads Target, so it must come after the assignment above.
        Megaphone!.HideBar();
        // For the friends' tab this isn't final: Rebuild leads to CountUnread, which sets the mark
        // again if some chat still has new messages. Update comes last so that the tabs show the
        // recounted value.
        chat.Shared.HasUnread[(int)target] = false;
        if (target == kFriend)
            _friendTab!.RequestGameFriendList();
        Rebuild();
        Update();
    }

    /// <summary>Fills the list again from the tab's history and scrolls to the end.</summary>
    public void Rebuild()
    {
        if (View == null)
            return;
        RefreshSessions();
        // Without a focused chat, the friends' tab gets an empty list. The other histories can
        // hold lines meant for another tab, so these are filtered out. One message may become
        // several rows.
        var history = Target == kFriend ? chat.Friends.Focused?.Messages ?? [] : chat.Shared.ChatMessages[(int)Target].Where(line => line.TargetWnd == Target);
        View.Lines.Replace(history.SelectMany(line => ChatLines.CreateChatLineDataFrom(line, chat)));
    }

    public void RefreshSessions()
    {
        // ShowSessions marks the focused chat's messages as read, so it must not run while another
        // tab is visible or the window is closed.
        if (Shows(kFriend))
            _friendTab!.ShowSessions();
    }

    /// <summary>Adds a message to the visible list. The caller must already have added it to the history.</summary>
    public void Append(ChatMessage message)
    {
        if (!Shows(message.TargetWnd))
            return;
        // Rebuild takes the new message from the history, so it must not be appended as well, or
        // it would appear twice. Otherwise the player's own message scrolls to the end even after
        // scrolling back.
        if (View!.Lines.IsFull)
        {
            chat.Shared.FlushOldChatMessages();
            Rebuild();
        }
        else
            View.Lines.Append(ChatLines.CreateChatLineDataFrom(message, chat), follows: message.IsMine());
    }

    public void Update()
    {
        if (View is not { } view)
            return;
        // The position of a mark serves as the index into HasUnread, so the marks must be in the
        // order of the ChatTarget_ChatWnd values.
        foreach (var (tab, mark) in view.ReceivedNewMessage.Index())
            mark.Value = chat.Shared.HasUnread[tab];
        var channel = chat.Shared.Channel;
        view.ShowChannelLabelText.Value = channel.CurrentChannel == ChatChannel.UNKNOWN_CHANNEL_NO ? I18N.Get("COMMON:WORD_CHANNEL")
            : I18N.Format("CHATTING:WORD_CHANNEL_NUMBER", I18N.GetName(channel.CurrentChannelLanguage), channel.CurrentChannel);
        view.RoomTabLabel.Value = ChatLines.RoomName(chat.Mode == EChatMode.kPlaza);
        _entry!.Update();
        _friendTab!.Update();
        Megaphone!.Update();
    }

    public bool CanClosePopup() => true;

    public bool ClosePopup()
    {
        Close();
        return true;
    }

    public void Dispose() => Close();

    private void Load()
    {
        var view = View = KivUIs.Instance.Open<ProxyData_ChatWindow>(UISlotType.kChatting_ChatWindow);
        UISceneManager.OnPopupOpened(this);
        view.CloseWindow.Value = Close;
        view.CloseOutside.Value = Close;
        view.ToggleListChatTarget.OnChangedToggleEvent = () =>
        {
            if (view.ToggleListChatTarget.GetSelectedIndex() is >= 0 and var tab && tab != (int)Target)
                ChooseChatTarget((ChatTarget_ChatWnd)tab);
        };
        _entry = new ChatEntry(chat, view.Input, () => Target, view.Lines);
        var quick = new QuickChat(chat, () => Target, chat.Shared.MacroCooltime, () => (view.ShowMacroPopup.Value, view.Input.ChatText.Value) = (false, ""));
        // Opening the phrases closes the emoji popup, so the two don't cover each other. The
        // phrases are read again at each click.
        view.Input.OpenMacroList.Value = () =>
        {
            (view.ShowMacroPopup.Value, view.Input.Emojis.IsOpen.Value) = (!view.ShowMacroPopup, false);
            view.MacroDataList.Value = quick.Macros(showsCodes: true);
        };
        // With &=, a click can close the popup but never open it.
        view.MacroPopupArea.Value = () => view.ShowMacroPopup.Value &= InputHelper.IsCurrentInputIgnoreMiniPopup();
        _ = new ChannelSelection(view, chat.Shared.Channel);
        _friendTab = new FriendTab(chat, view);
        Megaphone = new Megaphone(chat, view);
    }
}
