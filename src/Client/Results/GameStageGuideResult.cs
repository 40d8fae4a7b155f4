using System.Collections;
using R3;

namespace Kiv.Client.Results;

/// <summary>
/// The result of a match in a tutorial. The tutorial provides the result, starts the pages, and then leads to the next stage.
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

    /// <summary>
    /// Shows the new level, and then the result, as after any other match. The routine ends when the player has confirmed the last page.
    /// </summary>
    public Routine ApplyMatchResult(MatchResultData result) => StartRoutine(Present(result));

    private IEnumerator Present(MatchResultData result)
    {
        SoundClipController.Instance.StopBGM();
        var (match, me) = (result.ToMatch(), result.MyPlayerInfo);
        if (me.CurrentLevel > me.PrevLevel)
        {
            _levelUp = new PopupImplLevelUp();
            yield return _levelUp.Present(me.PrevLevel, me.CurrentLevel, match.Primary.Character, match.Backdrop, isPaid: true);
        }
        _panel = PanelImplResult.Create(match, this)!;
        yield return _panel.Present();
    }
}
