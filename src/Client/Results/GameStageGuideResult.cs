using R3;

namespace Kiv.Client.Results;

/// <summary>
/// The result of a match in a tutorial. The tutorial provides the result, waits for the level-up popup, starts the panel, and then leads to
/// the next stage.
/// </summary>
[Stage(StageEnum.kGuideResult)]
public sealed class GameStageGuideResult : GameStage
{
    private readonly CompositeDisposable _held = [];
    private PanelImplResult? _panel;
    private PopupImplLevelUp? _levelUp;

    public bool IsLevelupPopupVisible => _levelUp is { IsShowing: true };

    public override void EnterStage(StageContext? context)
    {
        base.EnterStage(context);
        KivUIs.Instance.InactivateSlot(UISlotType.kGlobal_TopUserInfo);
        if (StageTutorials.Current is { } tutorials)
            StartRoutine(tutorials.Run(StageEnum.kGuideResult, _held));
    }

    public override void ExitStage()
    {
        base.ExitStage();
        _panel?.CloseIfOpen();
        _levelUp?.CloseIfOpen();
        (_panel, _levelUp) = (null, null);
        _held.Clear();
    }

    public void ApplyMatchResult(MatchResultData result)
    {
        SoundClipController.Instance.PlayBGM("bgm_lobby");
        var (match, me) = (result.ToMatch(), result.MyPlayerInfo);
        _panel = PanelImplResult.Create(match, this);
        if (me.CurrentLevel <= me.PrevLevel)
            return;
        _levelUp = new PopupImplLevelUp();
        StartRoutine(_levelUp.Present(me.PrevLevel, me.CurrentLevel, match.Primary.Character, match.Backdrop, isPaid: true));
    }

    /// <summary>Shows the panel. The routine ends when the player has confirmed the last page.</summary>
    public Routine PostProcesses() => StartRoutine(_panel!.Present());
}
