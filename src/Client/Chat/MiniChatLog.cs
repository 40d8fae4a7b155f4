using System.Numerics;
using Kiv.Client.Lobby;
using Kiv.Client.Match;
using Kiv.Client.Rooms;
using Kiv.Engine.Ui;
using static Kiv.Client.Net.KivGameServerManager;

namespace Kiv.Client.Chat;

/// <summary>
/// The small log with the newest lines of all tabs, and buttons for phrases, for emotions and for writing. A click on the log opens the
/// window.
/// </summary>
internal sealed class MiniChatLog : IDisposable
{
    /// <summary>The width that the lines' tags and the log's edges take.</summary>
    private const float Margins = 100;

    private const int LineHeight = 20, Padding = 10, EntryHeight = 74, RoomPadding = 6, ButtonGap = 4, MostRows = 2000;

    private readonly ChatVisit _chat;
    private readonly ProxyData_MiniChatLog _view;
    private readonly UISlotType _slot;
    private readonly QuickChat _quick;
    private readonly UiRect _log;
    private readonly bool _isOfResult;
    private readonly Flyout _writing;

    /// <summary>The pause after a phrase.</summary>
    private readonly Cooltime _pause = new();

    /// <summary>The line that the player is writing; null while the input is closed.</summary>
    private ChatEntry? _entry;
    private bool _isShown;

    /// <param name="logless">True for the log of a result, which has its place between other buttons. It begins without lines.</param>
    public MiniChatLog(ChatVisit chat, bool logless)
    {
        _chat = chat;
        (_isOfResult, ShowsLines) = (logless, !logless);
        _slot = logless ? UISlotType.kChatting_MiniChatLog_ScoreResult : UISlotType.kChatting_MiniChatLog;
        _view = KivUIs.Instance.Open<ProxyData_MiniChatLog>(_slot);
        if (_view.Places.FindName(chat.Host.IsRoom ? "Room" : chat.Host.Stage.MyStage.ToString()[1..]) is { } place)
            _view.Panel.SetParent(place, keepWorld: false);
        if (chat.Host.IsRoom)
            PutEntryOverLog();
        _log = _view.Log.Get<UiRect>()!;
        _quick = new QuickChat(chat, () => chat.HomeTab, _pause, () =>
        {
            _view.ShowMacroPopup.Value = false;
            // On the results, the next Enter goes on instead of opening the phrases again.
            if (logless)
                EventSystem.Current?.ForgetFocusIn(_view.Object);
        });
        (_view.OpenChatLog.Value, _view.OpenMacroList.Value) = (() => chat.Window.Open(), ToggleMacros);
        _view.OpenPrivateMessage.Value = () => chat.Friends.Open(friend: null);
        _writing = new Flyout(_view.IsWriting, onClosed: () =>
        {
            MakeRoom(-EntryHeight);
            _entry!.Dispose();
            _entry = null;
        });
        _view.WriteButton.Value = Write;
        _view.WritingArea.Value = () =>
        {
            // A click in a window above, such as an invitation, doesn't concern the line.
            if (!_view.Input.Emojis.IsOpen && !InputHelper.IsCurrentInputIgnoreMiniPopup() && !UISceneManager.HasPopupAbove(_writing))
                _writing.Hide();
        };
        _view.MacroPopup.Value = () => _view.ShowMacroPopup.Value &= InputHelper.IsCurrentInputIgnoreMiniPopup();
        Rebuild();
        _slot.inactivate();
    }

    public bool IsWanted { get; set; }

    public bool ShowsLines { get; set; }

    public bool IsWriting => _view.IsWriting;

    /// <summary>The width for a line of text, which differs from stage to stage.</summary>
    private float LineWidth => _log.Width - Margins;

    public void Append(ChatMessage message)
    {
        if (_view.ChatDataList.Value!.Count > MostRows)
        {
            _chat.Shared.FlushOldChatMessages();
            Rebuild();
        }
        else
            Add(ChatLines.CreateMiniChatLogDataFrom(message, LineWidth));
    }

    public void Update()
    {
        var hasRoom = _chat.Host.IsOnTop || UISceneManager.GetLastScene() is StageImpl { ShowsMiniChat: true };
        if (_isShown != (IsWanted && hasRoom && !_chat.Window.IsOpen))
        {
            (_isShown, _view.ShowMacroPopup.Value) = (!_isShown, false);
            if (_isShown)
                _slot.Activate();
            else
                _slot.inactivate();
            _writing.Hide();
        }
        _entry?.Update();
        _view.ShowMacroListButton.Value = _chat.Mode != EChatMode.kChannel;
        // The phrases are hidden in the channel's mode, because they would go to everybody there.
        _view.ShowMacroPopup.Value &= _view.ShowMacroListButton;
        // Without lines, the log looks like a second field to write in.
        _view.ShowLog.Value = ShowsLines && (!_view.IsEmpty || !_view.IsWriting);
        _view.ChatBlockActive.Value = ChatSender.IsBanned;
        _view.ShowNewPrivateMessageTag.Value = _chat.Shared.HasUnread[(int)ChatTarget_ChatWnd.kFriend];
        _view.OpenMacroList.Enable = !_pause.IsRunning && !ChatSender.IsBanned;
    }

    public void Dispose()
    {
        _writing.Hide();
        _view.Unload();
    }

    /// <summary>
    /// Below the log of a room are the players' heads, so the input covers the log instead. The speech bubbles would hide the input and the
    /// lists of phrases and emoji, so these are in front of them.
    /// </summary>
    private void PutEntryOverLog()
    {
        _view.Entry.Get<UiRect>()!.AnchoredPosition += new Vector2(0, EntryHeight - RoomPadding);
        _view.Entry.GetOrAdd<Canvas>().SortingOrder = _view.Lists.GetOrAdd<Canvas>().SortingOrder =
            KivUIs.Instance.GetSlotFromAllBones(UISlotType.kChatting_MegaphoneNotification)!.Row.StartSortingOrder - 1;
    }

    private void Write()
    {
        _view.ShowMacroPopup.Value = false;
        // The line keeps its receivers until it closes. If the partner leaves, it must not go to everybody.
        var target = _chat.HomeTab;
        _entry = new ChatEntry(_chat, _view.Input, () => target, lines: null);
        _view.Input.ShowReceivers.Value = true;
        _view.Input.Receivers.Value = ChatLines.TabName(target, _chat.Mode == EChatMode.kPlaza);
        _writing.Show();
        MakeRoom(EntryHeight);
        _entry.Begin();
    }

    /// <summary>If the log lies at the lower edge of the screen, moves it up, so that the input fits below it.</summary>
    private void MakeRoom(float height)
    {
        if (_view.Panel.Parent!.Get<UiRect>() is { Pivot.Y: 0 } place)
            place.AnchoredPosition += new Vector2(0, height);
    }

    private void Rebuild()
    {
        var (lines, width) = (_chat.Shared.ChatMessages[(int)ChatTarget_ChatLog.kChannel], LineWidth);
        _view.ChatDataList.Value = [];
        Add(lines.SelectMany(line => ChatLines.CreateMiniChatLogDataFrom(line, width)));
    }

    /// <summary>
    /// Adds lines. The log grows with its lines from the edge of the screen until it fills its place, so that it hides as little of the
    /// stage as possible.
    /// </summary>
    private void Add(IEnumerable<JOVScrollItemData> lines)
    {
        JOVScrollItemData[] added = [.. lines];
        if (!_isOfResult)
        {
            var edge = _view.Panel.Parent!.Get<UiRect>()!.Pivot.Y;
            _log.AnchorMin = _log.AnchorMin with { Y = edge };
            _log.AnchorMax = _log.AnchorMax with { Y = edge };
            _log.Pivot = _log.Pivot with { Y = edge };
            _log.AnchoredPosition = _log.AnchoredPosition with { Y = 0 };
            var lineCount = Math.Max(1, _view.ChatDataList.Value!.Count + added.Length);
            _log.SetSize(1, Math.Min(lineCount * LineHeight + Padding, _view.Panel.Get<UiRect>()!.Height));
            // In the lobby, the figure's stand is beside the log, so the buttons are above it.
            if (_chat.Host.Stage is GameStageLobby && _view.Buttons.Get<UiRect>() is { } buttons)
            {
                buttons.AnchorMin = buttons.AnchorMax = buttons.Pivot = Vector2.Zero;
                buttons.AnchoredPosition = new Vector2(0, _log.Height + ButtonGap);
            }
        }
        _view.ChatDataList.Add(added, keepPosition: false);
        _view.IsEmpty.Value = _view.ChatDataList.Value!.Count == 0;
    }

    private void ToggleMacros()
    {
        _view.ShowMacroPopup.Value = !_view.ShowMacroPopup;
        if (_view.ShowMacroPopup)
        {
            _view.MacroDataList.Value = _quick.Macros();
            _view.FixedMacroDataList.Value = _quick.FixedMacros();
            _view.OffersEmotions.Value = _chat.Host.ShowsEmotions;
            _view.EmotionDataList.Value = _quick.EmotionRows();
        }
    }
}

public sealed class ProxyData_MiniChatLog : ProxyData
{
    public readonly ButtonField OpenChatLog = new(), OpenMacroList = new(), OpenPrivateMessage = new(), WriteButton = new();
    public readonly BoolField ShowMacroListButton = new(), ShowMacroPopup = new(), ShowNewPrivateMessageTag = new(), ChatBlockActive = new(), IsEmpty = new(),
        IsWriting = new(), ShowLog = new(), OffersEmotions = new();
    public readonly ItemDataListField ChatDataList = new(), MacroDataList = new(), FixedMacroDataList = new(), EmotionDataList = new();
    public readonly MiniPopupField MacroPopup = new(), WritingArea = new();
    public readonly ChatInput Input = new();

    /// <summary>The panel is put into the place with the stage's name, if <c>Places</c> has one.</summary>
    public SceneObject Panel = null!, Places = null!, Buttons = null!, Log = null!, Entry = null!, Lists = null!;
}
