using System.Collections;
using static Kiv.Client.Tutorials.ETutorialType;

namespace Kiv.Client.Tutorials;

/// <summary>The first step of the tutorial. It does nothing; when it ends, the player moves to the match.</summary>
[TutorialOrder(kTutorial1, 0, StageEnum.kLogin), TutorialOrder(kTraining1, 0, StageEnum.kLobby)]
internal sealed class TutoScript_Tutorial1_Entry : TutorialScript
{
    protected override IEnumerator MainRoutine()
    {
        yield break;
    }
}

/// <summary>
/// The last step, back at the login. Both tutorials are stored as cleared on this computer, so it doesn't have to wait for the server.
/// </summary>
[TutorialOrder(kTutorial1, 2, StageEnum.kLogin)]
internal sealed class TutoScript_Tutorial1_Outro : TutorialScript
{
    /// <summary>Also reports the training when the player has repeated it, because each time counts for quests and achievements.</summary>
    public static void MarkTutorialCleared()
    {
        Manager.ReportTutorialCleared(kTutorial1);
        Manager.ReportTutorialCleared(kTraining1);
    }

    protected override IEnumerator MainRoutine()
    {
        if (!Manager.IsTutorialCleared(kTutorial1))
            MarkTutorialCleared();
        yield break;
    }
}
