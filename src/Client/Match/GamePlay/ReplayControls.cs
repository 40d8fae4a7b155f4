namespace Kiv.Client.Match;

/// <summary>The bar below a replay with its buttons: pause, speed and exit.</summary>
internal sealed class ReplayControls
{
    private static readonly float[] PlaySpeedLevels = [0.5f, 1, 2, 3, 4];

    private readonly ProxyData_ReplayControl _model;
    private readonly Action<float> _setTimeScale;
    private int _level = Array.IndexOf(PlaySpeedLevels, 1);
    private bool _isPaused;

    public ReplayControls(HudToken token, Action<float> setTimeScale, Action quit)
    {
        _setTimeScale = setTimeScale;
        _model = token.Info.ReplayControlHolder.Open<ProxyData_ReplayControl>();
        _model.ReplayPlayButton.Value = _model.ReplayPauseButton.Value = Pause;
        _model.ReplayDecreaseSpeedButton.Value = () => Set(_level - 1, _isPaused);
        _model.ReplayIncreaseSpeedButton.Value = () => Set(_level + 1, _isPaused);
        _model.ReplayQuitButton.Value = quit;
        _model.ReplayGroupActive.Value = true;
        Set(_level, isPaused: false);
    }

    private void Pause()
    {
        Set(_level, !_isPaused);
        // The play button replaces the pause button, and the other way round. The keyboard focus moves to the new button, so that the same
        // key works again.
        (_isPaused ? _model.ReplayPlayButton : _model.ReplayPauseButton).LeadOn?.Invoke();
    }

    private void Set(int level, bool isPaused)
    {
        (_level, _isPaused) = (Math.Clamp(level, 0, PlaySpeedLevels.Length - 1), isPaused);
        _model.ReplayPlayButtonActive.Value = isPaused;
        _model.ReplayPauseButtonActive.Value = !isPaused;
        _model.ReplaySpeedRatioLabel.Value = string.Create(I18N.Culture, $"x{PlaySpeedLevels[_level]}");
        _setTimeScale(isPaused ? 0 : PlaySpeedLevels[_level]);
    }
}
