using Kiv.Client.Settings;
using Kiv.Engine.Ui;

namespace Kiv.Client.Match;

/// <summary>Escape offers to leave a match, and the sound settings; Escape again goes on. A match on this machine stops meanwhile.</summary>
public sealed class LeaveMenu : IDisposable
{
    private readonly Host _host;
    private readonly Action? _leave;
    private readonly IDisposable _update;
    private readonly GamePadView? _pad;
    private IDisposable? _pause;
    private bool _usedKeys;
    private long _closedIn = -1;

    /// <param name="leave">Null where other people play along, who need him.</param>
    /// <param name="pad">Of a server's match, which goes on: the player stands still while he is asked, and leaving costs him the reward.</param>
    public LeaveMenu(Host host, Action? leave, GamePadView? pad = null) =>
        (_host, _leave, _pad, _update) = (host, leave, pad, host.On(FramePhase.Match, Update, order: -1));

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
        // The press that closed this or another popup has already been used.
        else if (!IsOpen && _host.Input.WasStopPressed() && _closedIn != _host.Clock.Frame && EventSystem.Current is not { WasCancelTaken: true })
            Open();
    }

    public void Open()
    {
        if (IsOpen)
            return;
        _pause = _pad == null ? _host.Clock.Pause() : _pad.Hold();
        _usedKeys = EventSystem.Current?.UsesKeys ?? false;
        EventSystem.Current?.UsesKeys = true;
        var menu = KivUIs.Instance.Open<ProxyData_LeaveMatch>(UISlotType.kInGame_LeavePopup);
        EventSystem.Current?.FocusDefault();
        menu.Title.Value = I18N.Get(_leave == null ? "SETTINGS:WORD_SETTINGS" : "INGAMEUI:WORD_LEAVE_TITLE");
        menu.Message.Value = I18N.Get(_leave == null ? "INGAMEUI:MSG_NO_LEAVING" : _pad == null ? "INGAMEUI:MSG_LEAVE" : "COMMON:MSG_LEAVE_WITHOUT_REWARD");
        menu.Stay.Value = Close;
        menu.Leave.Value = _leave;
        menu.CanLeave.Value = _leave != null;
        SoundSettings.BindMusic(menu.SoundBgmOnOffToggle, menu.SoundBgmVolumeSlider, menu.ActiveBgmSoundMute);
        SoundSettings.BindEffects(menu.SoundEffectOnOffToggle, menu.SoundEffectVolumeSlider, menu.ActiveEffectSoundMute);
    }

    private void Close()
    {
        if (_pause == null)
            return;
        _pause.Dispose();
        (_pause, _closedIn) = (null, _host.Clock.Frame);
        EventSystem.Current?.UsesKeys = _usedKeys;
        KivUIs.Instance.UnloadUI(UISlotType.kInGame_LeavePopup);
    }
}

public sealed class ProxyData_LeaveMatch : ProxyData
{
    public readonly StringField Title = new(), Message = new();
    public readonly ButtonField Stay = new(), Leave = new();
    public readonly ToggleField SoundBgmOnOffToggle = new(), SoundEffectOnOffToggle = new();
    public readonly SliderField SoundBgmVolumeSlider = new(), SoundEffectVolumeSlider = new();
    public readonly BoolField CanLeave = new(), ActiveBgmSoundMute = new(), ActiveEffectSoundMute = new();
}
