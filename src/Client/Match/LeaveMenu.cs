using Kiv.Client.Settings;
using Kiv.Engine.Ui;
using R3;

namespace Kiv.Client.Match;

/// <summary>Escape offers to leave a match, and the sound settings; Escape again goes on. A match on this machine stops meanwhile.</summary>
public sealed class LeaveMenu : IDisposable
{
    private const double SecondsToGetReady = 3;

    private readonly Host _host;
    private readonly Action? _leave;
    private readonly IDisposable _update;
    private readonly GamePadView? _pad;
    private IDisposable? _pause;
    private bool _usedKeys;
    private long _closedIn = -1;
    private ProxyData_LeaveMatch? _menu;
    private double? _goesOnAt;

    /// <param name="leave">Null where other people play along, who need the player.</param>
    /// <param name="pad">Of a server's match. Unless that server can be paused, the match goes on, and only the player stands still.</param>
    public LeaveMenu(Host host, Action? leave, GamePadView? pad = null) =>
        (_host, _leave, _pad, _update) = (host, leave, pad, host.On(FramePhase.Match, Update, order: -1));

    /// <summary>Stops the server of the match, or lets it go on. Null where it has other things to do.</summary>
    public Action<bool>? PauseServer { get; init; }

    /// <summary>Where this says no, the menu closes and stays closed.</summary>
    public Func<bool> IsAllowed { get; init; } = static () => true;

    public bool IsOpen => _pause != null;

    public void Dispose()
    {
        _update.Dispose();
        Close();
    }

    private void Update()
    {
        if (!IsAllowed())
            Close();
        else if (_goesOnAt is { } time)
            CountDown(time - _host.Clock.UnscaledTime);
        // The press that closed this or another popup has already been used.
        else if (!IsOpen && _host.Input.WasStopPressed() && _closedIn != _host.Clock.Frame && EventSystem.Current is not { WasCancelTaken: true })
            Open();
    }

    public void Open()
    {
        if (IsOpen)
            return;
        _pause = Pause();
        _usedKeys = EventSystem.Current?.UsesKeys ?? false;
        EventSystem.Current?.UsesKeys = true;
        var menu = _menu = KivUIs.Instance.Open<ProxyData_LeaveMatch>(UISlotType.kInGame_LeavePopup);
        EventSystem.Current?.FocusDefault();
        menu.IsAsking.Value = true;
        menu.Title.Value = I18N.Get(_leave == null ? "SETTINGS:WORD_SETTINGS" : "INGAMEUI:WORD_LEAVE_TITLE");
        menu.Message.Value = I18N.Get(_leave == null ? "INGAMEUI:MSG_NO_LEAVING"
            : _pad == null || PauseServer != null ? "INGAMEUI:MSG_LEAVE" : "COMMON:MSG_LEAVE_WITHOUT_REWARD");
        menu.Stay.Value = PlayOn;
        menu.Leave.Value = _leave;
        menu.CanLeave.Value = _leave != null;
        SoundSettings.BindMusic(menu.SoundBgmOnOffToggle, menu.SoundBgmVolumeSlider, menu.ActiveBgmSoundMute);
        SoundSettings.BindEffects(menu.SoundEffectOnOffToggle, menu.SoundEffectVolumeSlider, menu.ActiveEffectSoundMute);
    }

    private IDisposable Pause()
    {
        if (_pad != null && PauseServer == null)
            return _pad.Hold();
        var (clock, pad) = (_host.Clock.Pause(), _pad?.Hold());
        PauseServer?.Invoke(true);
        return Disposable.Create(() =>
        {
            PauseServer?.Invoke(false);
            pad?.Dispose();
            clock.Dispose();
        });
    }

    /// <summary>After a pause the player gets a moment to look at the board before the match goes on.</summary>
    private void PlayOn()
    {
        if (_host.Clock.IsPaused)
            _goesOnAt = _host.Clock.UnscaledTime + SecondsToGetReady;
        else
            Close();
    }

    private void CountDown(double left)
    {
        if (left <= 0)
        {
            Close();
            return;
        }
        _menu!.IsAsking.Value = false;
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
