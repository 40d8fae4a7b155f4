using Kiv.Client.Settings;
using Kiv.Engine.Ui;
using Kiv.Tables.Match;
using R3;

namespace Kiv.Client.Match;

/// <summary>
/// The menu that Escape opens during a match. It offers the sound settings and a way to leave the match. Pressing Escape again closes it. A
/// match on this computer is paused while the menu is open. Such a match also opens the menu when the window loses the focus.
/// </summary>
public sealed class LeaveMenu : IDisposable
{
    private const double SecondsToGetReady = 3;

    private readonly Host _host;
    private readonly Action? _leave;
    private readonly IDisposable _update;
    private readonly GamePadView? _pad;
    private IDisposable? _pause;
    private bool _usedKeys, _isAwaited;
    private long _closedIn = -1;
    private ProxyData_LeaveMatch? _menu;
    private double? _goesOnAt;

    /// <param name="leave">Leaves the match. Null if the user can't leave because other people are playing too.</param>
    /// <param name="pad">The pad of a match on a server. If that server can't be paused, the match continues, and only the user's input is
    /// locked.</param>
    public LeaveMenu(Host host, Action? leave, GamePadView? pad = null) =>
        // After the match, whose players let go of their keys in the frame in which the window loses the focus.
        (_host, _leave, _pad, _update) = (host, leave, pad, host.On(FramePhase.Match, Update, order: 1));

    /// <summary>Pauses or resumes the server of the match. Null if the server can't be paused.</summary>
    public Action<bool>? PauseServer { get; init; }

    /// <summary>If this returns false, an open menu closes and can't be opened again.</summary>
    public Func<bool> IsAllowed { get; init; } = static () => true;

    /// <summary>
    /// While this returns true, the menu waits. If the player asks for it in that time, for example during the countdown, it opens afterwards.
    /// </summary>
    public Func<bool> IsBeforeStart { get; init; } = static () => false;

    public bool IsOpen => _pause != null;

    /// <summary>False on a server that can't be paused, because other people may play there.</summary>
    private bool CanPause => _pad == null || PauseServer != null;

    public void Dispose()
    {
        _update.Dispose();
        Close();
    }

    private void Update()
    {
        if (IsBeforeStart())
            _isAwaited |= WasStopPressed();
        else if (!IsAllowed())
            Close();
        else if ((!IsOpen || _goesOnAt != null) && (_isAwaited || CanPause && !_host.Input.HasFocus || WasStopPressed()))
            Open();
        else if (_goesOnAt is { } time)
            CountDown(time - _host.Clock.UnscaledTime);
    }

    public void Open()
    {
        _isAwaited = false;
        // A player may want to pause again before the match goes on.
        if (_goesOnAt != null)
            Close();
        if (IsOpen)
            return;
        _pause = Pause();
        _usedKeys = EventSystem.Current?.UsesKeys ?? false;
        EventSystem.Current?.UsesKeys = true;
        var menu = _menu = KivUIs.Instance.Open<ProxyData_LeaveMatch>(UISlotType.kInGame_LeavePopup);
        EventSystem.Current?.FocusDefault();
        menu.IsAsking.Value = true;
        menu.Title.Value = I18N.Get(CanPause ? "MM_POPUP:WORD_PAUSE" : _leave == null ? "SETTINGS:WORD_SETTINGS" : "INGAMEUI:WORD_LEAVE_TITLE");
        menu.Message.Value = I18N.Get(_leave == null ? "INGAMEUI:MSG_NO_LEAVING"
            // Only a match on a server can bring a reward, and a custom match never does.
            : _pad == null || DataManager.Match.CustomData.Data.Value.Mode.IsCustomType() ? "INGAMEUI:MSG_LEAVE"
            : PauseServer != null ? "INGAMEUI:MSG_LEAVE_REWARD" : "COMMON:MSG_LEAVE_WITHOUT_REWARD");
        menu.Stay.Value = PlayOn;
        menu.Leave.Value = _leave;
        menu.CanLeave.Value = _leave != null;
        SoundSettings.BindMusic(menu.SoundBgmOnOffToggle, menu.SoundBgmVolumeSlider, menu.ActiveBgmSoundMute);
        SoundSettings.BindEffects(menu.SoundEffectOnOffToggle, menu.SoundEffectVolumeSlider, menu.ActiveEffectSoundMute);
    }

    /// <summary>Ignores a key press that has just closed this menu or another popup.</summary>
    private bool WasStopPressed() =>
        _host.Input.WasStopPressed() && _closedIn != _host.Clock.Frame && EventSystem.Current is not { WasCancelTaken: true };

    private IDisposable Pause()
    {
        if (!CanPause)
            return _pad!.Hold();
        var (clock, pad) = (_host.Clock.Pause(), _pad?.Hold());
        PauseServer?.Invoke(true);
        return Disposable.Create(() =>
        {
            PauseServer?.Invoke(false);
            pad?.Dispose();
            clock.Dispose();
        });
    }

    /// <summary>
    /// Closes the menu. After a pause the match resumes a few seconds later, so that the player can look at the board first.
    /// </summary>
    private void PlayOn()
    {
        if (!_host.Clock.IsPaused)
        {
            Close();
            return;
        }
        _goesOnAt = _host.Clock.UnscaledTime + SecondsToGetReady;
        // The focus must not move to the buttons of the match now.
        EventSystem.Current?.UsesKeys = _usedKeys;
    }

    private void CountDown(double left)
    {
        if (left <= 0)
        {
            Close();
            return;
        }
        _menu!.IsAsking.Value = false;
        // The button for the next pause is below.
        KivUIs.Instance.GetSlotFromAllBones(UISlotType.kInGame_LeavePopup)!.LetTouchesThrough();
        _menu.Countdown.Value = $"{Math.Ceiling(left)}";
    }

    private void Close()
    {
        if (_pause == null)
            return;
        _pause.Dispose();
        (_pause, _closedIn, _goesOnAt) = (null, _host.Clock.Frame, null);
        EventSystem.Current?.UsesKeys = _usedKeys;
        KivUIs.Instance.UnloadUI(UISlotType.kInGame_LeavePopup);
    }
}

public sealed class ProxyData_LeaveMatch : ProxyData
{
    public readonly StringField Title = new(), Message = new(), Countdown = new();
    public readonly ButtonField Stay = new(), Leave = new();
    public readonly ToggleField SoundBgmOnOffToggle = new(), SoundEffectOnOffToggle = new();
    public readonly SliderField SoundBgmVolumeSlider = new(), SoundEffectVolumeSlider = new();
    public readonly BoolField IsAsking = new(), CanLeave = new(), ActiveBgmSoundMute = new(), ActiveEffectSoundMute = new();
}
