using System.Collections;

namespace Kiv.Client.Tutorials;

/// <summary>Comes over the first window in which the player is about to grind pieces.</summary>
[TutorialOrder(ETutorialType.kGuideGrind, 0, StageEnum.kLobby)]
internal sealed class TutoScript_GuideGrind : TutorialScript
{
    protected override IEnumerator MainRoutine()
    {
        yield return UICon.ShowGuidePopup(new("GUIDE:WORD_GRIND_1", "GUIDE:MSG_GRIND_1", "Grind1"), new("GUIDE:WORD_GRIND_2", "GUIDE:MSG_GRIND_2", "Grind2"));
        yield return Manager.ReportCleared(TutorialType);
    }
}
