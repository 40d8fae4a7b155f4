using Kiv.Client.Match;
using Kiv.Engine.Input;
using Kiv.Engine.Ui;
using static Kiv.Client.Net.KivGameServerManager;
using static Kiv.Client.Net.KivGameServerManager.ChatTarget_ChatWnd;

namespace Kiv.Client.Chat;

/// <summary>The input field and its buttons. A line that may not be sent yet stays in the field.</summary>
internal sealed class ChatEntry : IDisposable
{
    private readonly ChatVisit _chat;
    private readonly ChatInput _view;
    private readonly Func<ChatTarget_ChatWnd> _target;
    private readonly VoiceRecording _recording;
    private object? _receiver;
    private bool _wantsFocus;

    /// <param name="lines">The list that shows that a recording is being uploaded; null where there is no such list.</param>
    public ChatEntry(ChatVisit chat, ChatInput view, Func<ChatTarget_ChatWnd> target, FollowedList? lines)
    {
        (_chat, _view, _target) = (chat, view, target);
        _recording = new VoiceRecording(chat, view.TranslateSpeech, target, lines);
        view.SendChat.Value = Send;
        view.ChatText.OnChangeNotify = (_, hasEnded) =>
        {
            if (IsSubmitted(hasEnded))
                Send();
        };
        view.Emojis.Serve(view.ChatText);
    }

    private bool WaitsForCooltime => (_target() == kChannel && _chat.Shared.InputCooltime.IsRunning) || !_chat.Sender.HasTurn;

    /// <summary>The key of the text that says why the player can't type now; null if they can.</summary>
    private string? Hindrance => ChatSender.IsBanned ? "CHATTING:MSG_CHAT_BANNED"
        : DataManager.User.CustomData.IsWatching ? "CHATTING:MSG_CHAT_BANNED_OBSERVING"
        : _chat.Sender.IsUsable(_target()) ? null
        : _target() == kParty && _chat.Mode == EChatMode.kPlaza && DataManager.Invitations.CustomData.HasParty ? "CHATTING:MSG_PARTY_IN_PLAZA"
        : "CHATTING:MSG_NO_CHATTEE_AVAILABLE";

    /// <summary>The friend or the tab that gets the line; null while nobody does.</summary>
    private object? Receiver => _target() == kFriend ? _chat.Friends.Focused : _chat.Sender.IsUsable(_target()) ? _target() : null;

    private bool IsReady => Hindrance == null && !WaitsForCooltime && !_recording.IsUploading;

    /// <summary>Whether the player ended the edit with Enter, and not by a click elsewhere.</summary>
    public static bool IsSubmitted(bool hasEnded) => hasEnded && InputField.WasSubmitted;

    /// <summary>Empties the field and puts the cursor in it.</summary>
    public void Begin() => (_view.ChatText.Value, _view.Emojis.IsOpen.Value, _wantsFocus) = ("", false, true);

    public void Update()
    {
        _recording.Update();
        if (!Equals(_receiver, Receiver))
        {
            // What the player has written to one friend or partner must not go to the next one.
            _receiver = Receiver;
            _view.ChatText.Value = "";
        }
        // The reason is the hint of the empty field.
        if (ChatSender.IsBanned && _view.ChatText.Value != "")
            _view.ChatText.Value = "";
        _view.ChatText.Enable = Hindrance == null;
        _view.Emojis.Toggle.Enable = Hindrance == null;
        _view.ChatBlockActive.Value = ChatSender.IsBanned;
        _view.ChatTextLabelText.Value = I18N.Get(Hindrance ?? "CHATTING:MSG_TOUCH_TO_TYPE");
        _view.SendChat.Enable = IsReady && !string.IsNullOrWhiteSpace(_view.ChatText.Value);
        var cooltime = _target() == kChannel ? _chat.Shared.InputCooltime.Label : "";
        _view.SendChatLabelText.Value = cooltime != "" ? cooltime : I18N.Get("CHATTING:WORD_SEND");
        _view.OpenMacroList.Enable = IsReady && !_chat.Shared.MacroCooltime.IsRunning;
        _view.TranslateSpeech.Enable = _recording.IsRecording || IsReady && _recording.HasMicrophone;
        // The Enter that opened the window or sent a line may still be pressed. Don't focus the field yet, or it would take this Enter too.
        if (!_wantsFocus || Hindrance != null || InputField.WasSubmitted || Host.Current.Input.WasAnyPressed([Key.Return, Key.KeypadEnter]))
            return;
        _wantsFocus = false;
        _view.ChatText.SetFocus?.Invoke();
    }

    public void Dispose()
    {
        _recording.Dispose();
        _view.ChatText.ForceCloseKeyboard?.Invoke();
    }

    private void Send()
    {
        _wantsFocus = true;
        if (string.IsNullOrWhiteSpace(_view.ChatText.Value))
            _view.ChatText.Value = "";
        else if (IsReady && _chat.Sender.Send(_target(), _view.ChatText.Value))
            (_view.ChatText.Value, _view.Emojis.IsOpen.Value) = ("", false);
    }
}
