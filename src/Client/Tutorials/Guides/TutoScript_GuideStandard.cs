using System.Collections;
using static Kiv.Client.Tutorials.ETutorialType;

namespace Kiv.Client.Tutorials;

/// <summary>Leads the player into a random match. It is cleared when the player returns from the match.</summary>
[TutorialOrder(kGuideStandard1, 0, StageEnum.kLobby)]
internal sealed class TutoScript_GuideStandard1 : GuideScript
{
    protected override IEnumerator MainRoutine()
    {
        UICon.UnblockTouch();
        yield return UICon.Prompt("GUIDE:MISSION_PLAY_MATCH_ITEMS", UICon.Click("RandomMatch"));
        DataManager.User.CustomData.IsTutorialStandard1Started.Value = true;
    }
}

[TutorialOrder(kGuideStandard1Result, 0, StageEnum.kGameScoreResult)]
internal sealed class TutoScript_GuideStandard1Result : TutorialScript
{
    protected override IEnumerator MainRoutine()
    {
        yield return Manager.ReportCleared(kGuideStandard1);
        yield return Manager.ReportCleared(kGuideStandard1Result);
    }
}

[TutorialOrder(kGuideStandard1Reward, 0, StageEnum.kLobby)]
internal sealed class TutoScript_GuideStandardReward : GuideScript
{
    protected override IEnumerator MainRoutine()
    {
        yield return UICon.ClearWithReward(kGuideStandard1Reward);
        Track("A05. Guide_TutoReward_Shockwave");
    }
}

[TutorialOrder(kGuideStandard2, 0, StageEnum.kLobby)]
internal sealed class TutoScript_GuideStandard2 : GuideScript
{
    protected override IEnumerator MainRoutine()
    {
        UICon.UnblockTouch();
        yield return UICon.Click("RandomMatch");
        yield return ReportClear();
    }
}

[TutorialOrder(kGuideStandard2Result, 0, StageEnum.kGameScoreResult)]
internal sealed class TutoScript_GuideStandard2Result : TutorialScript
{
    protected override IEnumerator MainRoutine() => Manager.ReportCleared(kGuideStandard2Result);
}
