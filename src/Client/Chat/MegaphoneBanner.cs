using static Kiv.Client.Net.KivGameServerManager;

namespace Kiv.Client.Chat;

/// <summary>Shows megaphone messages one at a time. When several arrive together, the last one stays longer.</summary>
/// <param name="show">Gets null when there is nothing more to show.</param>
internal sealed class MegaphonePump(Action<ChatMessage?> show)
{
    private readonly Queue<ChatMessage> _waiting = [];
    private readonly Cooltime _turn = new();
    private int _turnsLeft;

    public void Add(ChatMessage message)
    {
        _waiting.Enqueue(message);
        if (_turnsLeft == 0)
            Skip();
    }

    public void Skip()
    {
        _turnsLeft = _waiting.TryDequeue(out var next) ? Math.Max(1, ChatPrefs.MegaphoneNotificationLastMessageMultiplier) : 0;
        _turn.Start(ChatPrefs.MegaphoneNotificationExposingDuration);
        show(next);
    }

    /// <summary>Drops the messages that wait.</summary>
    public void Forget() => _waiting.Clear();

    public void Stop()
    {
        Forget();
        Skip();
    }

    /// <param name="goesOn">If false, the messages end with the current turn.</param>
    public void Update(bool goesOn = true)
    {
        if (_turnsLeft == 0 || _turn.IsRunning)
            return;
        if (!goesOn)
            Stop();
        else if (_waiting.Count > 0 || --_turnsLeft == 0)
            Skip();
        else
            _turn.Start(ChatPrefs.MegaphoneNotificationExposingDuration);
    }
}

/// <summary>Shows megaphone messages in a lobby while the chat window is closed.</summary>
internal sealed class MegaphoneBanner : IDisposable
{
    private const UISlotType Slot = UISlotType.kChatting_MegaphoneNotification;

    private readonly ChatVisit _chat;
    private readonly MegaphonePump _pump;
    private ProxyData_ChatMegaphonePopup? _view;

    public MegaphoneBanner(ChatVisit chat) => (_chat, _pump) = (chat, new MegaphonePump(Show));

    public void Announce(ChatMessage message)
    {
        if (_chat.Host is { IsOnTop: true, Stage.MyStage: StageEnum.kLobby or StageEnum.kMMLobby })
            _pump.Add(message);
    }

    public void Update()
    {
        // On other screens, it would cover their buttons.
        _view?.Active.Value = !_chat.Window.IsOpen && _chat.Host.IsOnTop;
        _pump.Update(_chat.Host.IsOnTop);
    }

    public void Dispose() => _pump.Stop();

    private void Show(ChatMessage? message)
    {
        _view.Unload();
        _view = message == null ? null : KivUIs.Instance.Open<ProxyData_ChatMegaphonePopup>(Slot);
        if (message != null)
        {
            _view!.ChatText.Value = message.WithName();
            _view.MegaphoneChatButton.Value = () => _chat.OpenProfile(message.LoginIdSender);
        }
    }
}

public sealed class ProxyData_ChatMegaphonePopup : ProxyData
{
    public readonly BoolField Active = new();
    public readonly StringField ChatText = new();
    public readonly ButtonField MegaphoneChatButton = new();
}
