using System.Collections;

namespace Kiv.Client.Tutorials;

/// <summary>Explains how to grind pieces. It appears over the window in which the player is about to do this for the first time.</summary>
[TutorialOrder(ETutorialType.kGuideGrind, 0, StageEnum.kLobby)]
internal sealed class TutoScript_GuideGrind : TutorialScript
{
    protected override IEnumerator MainRoutine()
    {
        yield return UICon.ShowGuidePopup(new("GUIDE:WORD_GRIND_1", "GUIDE:MSG_GRIND_1", "Grind1"), new("GUIDE:WORD_GRIND_2", "GUIDE:MSG_GRIND_2", "Grind2"));
        yield return Manager.ReportCleared(TutorialType);
    }
}
