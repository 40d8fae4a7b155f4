using Kiv.Engine.Sound;
using Kiv.Simulation.Events;
using Kiv.Tables.Guides;

namespace Kiv.Client.Match;

/// <summary>The remaining time. It gives an alarm shortly before the end and ticks during the last ten seconds.</summary>
[HudSystem(EGameUISystemType.kTimer)]
public sealed class TimerUISystem : GameUISystem
{
    private const int AlmostOver = 10;

    private AudioSource? _ticking;
    private int _shown = -1;
    private bool _isOver;

    public override bool IsActivated
    {
        get => Info.TimeActive;
        set => Info.TimeActive.Value = value;
    }

    public static string Format(int seconds) => $"{seconds / 60:00} : {seconds % 60:00}";

    /// <summary>Returns the whole seconds that are left.</summary>
    public static int SecondsOf(float timeLeft) => Math.Max(0, (int)timeLeft);

    public override void Update(float delta)
    {
        var left = SecondsOf(Core.GameDuration - Math.Max(Core.PlayStart, Core.CurrentTime));
        if (left == _shown || _isOver || Core.IsFinished)
            return;
        _shown = left;
        Info.RemainTime.Value = Format(left);
        if (left <= AlmostOver && Core.HasStarted)
            _ticking ??= SoundClipController.Instance.PlayAlarm("game_almost_end");
    }

    /// <summary>Stops the displayed time, because an online match continues behind its result.</summary>
    public override void OnMatchEnd()
    {
        _isOver = true;
        StopTicktockSound();
    }

    public void StopTicktockSound() => _ticking?.Stop();

    public override void Dispose()
    {
        base.Dispose();
        StopTicktockSound();
    }

    protected override void OnInitialize(GamePlayUITable.GamePlayUIData row) => Listen<FeverModeOnEventData>(fever =>
    {
        if (fever.FeverModeReason != EFeverModeReason.kTime)
            return;
        Info.FeverTimeWarningEffectActive.Value = true;
        SoundClipController.Instance.PlayFXClip("fire_alarm");
    });
}
