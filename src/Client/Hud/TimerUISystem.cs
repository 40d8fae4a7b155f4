using Kiv.Client.Util.Sound;
using Kiv.Tables.Guides;

namespace Kiv.Client.Hud;

/// <summary>The time that is left. The last ten seconds are heard.</summary>
public sealed class TimerUISystem : GameUISystem
{
    private const int AlmostOver = 10;

    private AudioPlayInfo? _ticking;
    private int _shown = -1;

    public override bool IsActivated
    {
        get => Info.TimeActive;
        set => Info.TimeActive.Value = value;
    }

    protected override void OnInitialize(GamePlayUITable.GamePlayUIData row) => IsActivated = true;

    public override void Update(float delta)
    {
        var left = (int)Math.Max(0, Core.GameDuration - Math.Max(0, Core.CurrentTime));
        if (left == _shown)
            return;
        _shown = left;
        Info.RemainTime.Value = $"{left / 60}:{left % 60:00}";
        if (left <= AlmostOver && !Core.IsFinished)
            _ticking ??= SoundClipController.Instance.PlayFXClipForever("game_almost_end");
    }

    public void StopTicking() => _ticking?.Stop();

    public override void Dispose()
    {
        base.Dispose();
        StopTicking();
    }
}
