using Kiv.Engine.Input;

namespace Kiv.Client.Launch;

/// <summary>
/// Plays the opening video above everything else until it is disposed. A button skips it, and so does any key while the button is there. The
/// first time, the button appears after some seconds.
/// </summary>
public sealed class OpeningVideo : IDisposable
{
    private const float FirstDelay = 5;

    private readonly Host _host = Host.Current;
    private readonly ProxyData_FullScreenVideoPlayer _view = KivUIs.Instance.Open<ProxyData_FullScreenVideoPlayer>(UISlotType.kLauncher_FullScreenVideoPlayer);
    private readonly long _firstFrame = Host.Current.Clock.Frame;
    private readonly IDisposable _update;
    private float _time;
    private readonly float _skipButtonDelay;
    private bool _isSkipped;

    public OpeningVideo(bool isReplay = false)
    {
        _skipButtonDelay = isReplay ? 0 : FirstDelay;
        var settings = DevicePreferences.Instance;
        _view.SkipButtonActivation.Value = false;
        _view.VideoLayoutActivation.Value = true;
        _view.VideoSkipButton.Value = () => _isSkipped = true;
        _view.MainScreen.Volume = settings.SoundIsBgmOn ? settings.SoundBgmVolume : 0;
        _view.MainScreen.Play();
        _update = _host.On(FramePhase.Update, Update);
    }

    public bool IsSkipped => _isSkipped;

    public bool IsOver => _isSkipped || !_view.MainScreen.IsPlaying;

    public void Dispose()
    {
        _update.Dispose();
        _view.MainScreen.Stop();
        KivUIs.Instance.UnloadUI(UISlotType.kLauncher_FullScreenVideoPlayer);
    }

    private void Update()
    {
        _time += _host.Clock.UnscaledDelta;
        _view.SkipButtonActivation.Value = _time >= _skipButtonDelay;
        // The key press that started the video must not skip it.
        _isSkipped |= _view.SkipButtonActivation.Value && _host.Clock.Frame > _firstFrame
            && _host.Input.Events.Any(static input => input is KeyEvent { IsDown: true, IsRepeat: false } or PadButtonEvent { IsDown: true });
    }
}

public sealed class ProxyData_FullScreenVideoPlayer : ProxyData
{
    public readonly BoolField VideoLayoutActivation = new(), SkipButtonActivation = new();
    public readonly VideoField MainScreen = new();
    public readonly ButtonField VideoSkipButton = new();
}
