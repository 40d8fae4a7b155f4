using Kiv.Client.Match;
using Kiv.Client.Rooms;
using Kiv.Engine.Input;
using Kiv.Engine.Ui;
using static Kiv.Client.Net.KivGameServerManager;
using static Kiv.Client.Net.KivGameServerManager.ChatTarget_ChatWnd;

namespace Kiv.Client.Chat;

/// <summary>The window with its four tabs and the input. Its view exists only while it is open.</summary>
internal sealed class ChatWindow(ChatVisit chat) : IClosePopup, IDisposable
{
    private UserBehaviourLogManager.LogResolver? _visitOfTab;
    private VoiceRecording? _recording;
    private FriendTab? _friendTab;
    private bool _wantsFocus, _isSettingTabs;

    public ProxyData_ChatWindow? View { get; private set; }
    public Megaphone? Megaphone { get; private set; }
    public ChatTarget_ChatWnd Target { get; private set; }
    public bool IsOpen => View != null;

    private bool WaitsForCooltime => Target == kChannel && chat.Shared.InputCooltime.IsRunning;

    /// <summary>The key of the text that says why nothing can be typed; null when something can.</summary>
    private string? Hindrance => ChatSender.IsBanned ? "CHATTING:MSG_CHAT_BANNED"
        : DataManager.User.CustomData.IsWatching ? "CHATTING:MSG_CHAT_BANNED_OBSERVING"
        : chat.Sender.IsUsable(Target) ? null
        : Target == kFriend && chat.Friends.Focused == null ? "FRIEND:WORD_CHOOSE_FRIEND" : "CHATTING:MSG_NO_CHATTEE_AVAILABLE";

    private bool IsReady => Hindrance == null && !WaitsForCooltime && _recording?.IsUploading != true;

    /// <summary>Whether an edit has ended by Enter, and not by a click elsewhere.</summary>
    public static bool IsSubmitted(bool hasEnded) => hasEnded && InputField.WasSubmitted;

    public bool Shows(ChatTarget_ChatWnd target) => IsOpen && Target == target;

    public void Open(ChatTarget_ChatWnd? target = null)
    {
        if (View == null)
            Load();
        if (target == null && chat.Shared.HasUnread[(int)kFriend])
        {
            target = kFriend;
            chat.Friends.FocusUnread();
        }
        ChooseChatTarget(target ?? (Target == kFriend || chat.Sender.IsUsable(Target) ? Target : chat.HomeTab));
    }

    public void Close()
    {
        if (View is not { } view)
            return;
        UserBehaviourLogManager.TryFinishLogging(ref _visitOfTab);
        _recording?.Dispose();
        chat.Voice.Stop();
        view.ChatText.ForceCloseKeyboard?.Invoke();
        foreach (var popup in (ChatPopup[])[view.ChannelPopup, view.FriendListPopup, view.MegaphonePopup])
            popup.ClosePopup();
        UISceneManager.OnPopupClosed(this);
        View = null;
        Megaphone = null;
        _friendTab = null;
        _recording = null;
        view.Unload();
    }

    public void ChooseChatTarget(ChatTarget_ChatWnd target)
    {
        Target = target;
        if (View is not { } view)
            return;
        _isSettingTabs = true;
        view.ToggleListChatTarget.Value[(int)target].Value = true;
        _isSettingTabs = false;
        UserBehaviourLogManager.TryFinishLogging(ref _visitOfTab);
        _visitOfTab = UserBehaviourLogManager.Instance.StartLogging(nameof(StageImplChatWindow), $"{(int)target}");
        view.ShowChatViewFriend.Value = target == kFriend;
        view.ShowChannelButton.Value = target == kChannel;
        view.ShowMegaphonePopupButton.Value = target != kFriend && chat.Host.Stage is not GameStageBaseMatching;
        view.ShowMacroButton.Value = target is kParty or kMatchroom;
        view.ChatText.Value = "";
        view.Emojis.IsOpen.Value = false;
        view.ShowMacroPopup.Value = false;
        _wantsFocus = true;
        Megaphone!.HideBar();
        chat.Shared.HasUnread[(int)target] = false;
        if (target == kFriend)
            _friendTab!.RequestGameFriendList();
        Rebuild();
        Update();
    }

    /// <summary>Shows the history of the tab anew, at its end.</summary>
    public void Rebuild()
    {
        if (View == null)
            return;
        RefreshSessions();
        var history = Target == kFriend ? chat.Friends.Focused?.Messages ?? [] : chat.Shared.ChatMessages[(int)Target].Where(line => line.TargetWnd == Target);
        View.Lines.Replace(history.SelectMany(line => ChatLines.CreateChatLineDataFrom(line, chat)));
    }

    public void RefreshSessions()
    {
        if (Shows(kFriend))
            _friendTab!.ShowSessions();
    }

    /// <summary>Adds a message to the visible list. The caller must already have added it to the history.</summary>
    public void Append(ChatMessage message)
    {
        if (!Shows(message.TargetWnd))
            return;
        if (View!.Lines.Rows.Value!.Count > FollowedList.MostRows)
            Rebuild();
        else
            View.Lines.Append(ChatLines.CreateChatLineDataFrom(message, chat), follows: message.IsMine());
    }

    public void Update()
    {
        if (View is not { } view)
            return;
        foreach (var (tab, mark) in view.ReceivedNewMessage.Index())
            mark.Value = chat.Shared.HasUnread[tab];
        var channel = chat.Shared.Channel;
        view.ShowChannelLabelText.Value = channel.CurrentChannel == ChatChannel.UNKNOWN_CHANNEL_NO ? I18N.Get("COMMON:WORD_CHANNEL")
            : I18N.Format("CHATTING:WORD_CHANNEL_NUMBER", I18N.GetName(channel.CurrentChannelLanguage), channel.CurrentChannel);
        view.RoomTabLabel.Value = ChatLines.RoomName(chat.Mode == EChatMode.kPlaza);
        UpdateSendChatEnabledState(view);
        _friendTab!.Update();
        Megaphone!.Update();
        _recording!.Update();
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
        view.SendChat.Value = SendChatFromWnd;
        view.ToggleListChatTarget.OnChangedToggleEvent = () =>
        {
            if (!_isSettingTabs && view.ToggleListChatTarget.GetSelectedIndex() is >= 0 and var tab && tab != (int)Target)
                ChooseChatTarget((ChatTarget_ChatWnd)tab);
        };
        view.ChatText.OnChangeNotify = (_, hasEnded) =>
        {
            if (IsSubmitted(hasEnded))
                SendChatFromWnd();
        };
        view.Emojis.Serve(view.ChatText);
        var quick = new QuickChat(chat, () => Target, () => (view.ShowMacroPopup.Value, view.ChatText.Value) = (false, ""));
        view.OpenMacroList.Value = () =>
        {
            (view.ShowMacroPopup.Value, view.Emojis.IsOpen.Value) = (!view.ShowMacroPopup, false);
            view.MacroDataList.Value = quick.Macros(showsCodes: true);
        };
        view.MacroPopupArea.Value = () => view.ShowMacroPopup.Value &= InputHelper.IsCurrentInputIgnoreMiniPopup();
        _ = new ChannelSelection(view, chat.Shared.Channel);
        _friendTab = new FriendTab(chat, view);
        Megaphone = new Megaphone(chat, view);
        _recording = new VoiceRecording(chat, view);
    }

    private void UpdateSendChatEnabledState(ProxyData_ChatWindow view)
    {
        view.ChatText.Enable = Hindrance == null;
        view.Emojis.Toggle.Enable = Hindrance == null;
        view.ChatBlockActive.Value = ChatSender.IsBanned;
        view.ChatTextLabelText.Value = I18N.Get(Hindrance ?? "CHATTING:MSG_TOUCH_TO_TYPE");
        view.SendChat.Enable = IsReady && !string.IsNullOrWhiteSpace(view.ChatText.Value);
        view.SendChatLabelText.Value = WaitsForCooltime ? chat.Shared.InputCooltime.Label : I18N.Get("CHATTING:WORD_SEND");
        view.OpenMacroList.Enable = IsReady && !chat.Shared.MacroCooltime.IsRunning;
        view.TranslateSpeech.Enable = _recording!.IsRecording || IsReady && _recording.HasMicrophone;
        // The Enter that opened the window or sent a line must not reach the input again.
        if (!_wantsFocus || Hindrance != null || InputField.WasSubmitted || Host.Current.Input.WasAnyPressed([Key.Return, Key.KeypadEnter]))
            return;
        _wantsFocus = false;
        view.ChatText.SetFocus?.Invoke();
    }

    private void SendChatFromWnd()
    {
        _wantsFocus = true;
        if (View is not { } view || !IsReady)
            return;
        chat.Sender.Send(Target, view.ChatText.Value);
        (view.ChatText.Value, view.Emojis.IsOpen.Value) = ("", false);
    }
}
