using System.Collections;
using Kiv.Client.Lobby;

namespace Kiv.Client.Tutorials;

/// <summary>Declares a script as the match of a training. All trainings share the first step, which leads there from the lobby.</summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class TrainingAttribute(ETutorialType type) : TutorialOrderAttribute(type, 1, StageEnum.kTutorial);

/// <param name="ClearMessageKey">The line that is spoken in the menu after the player has cleared the training for the first time.</param>
public sealed record TrainingClearanceInfo(ETutorialType TutorialType, string ClearMessageKey);

/// <summary>The methods with which the training menu starts and completes trainings. The lobby runs both routines.</summary>
public static class Trainings
{
    private static TutorialManager Manager => TutorialManager.Instance;

    /// <summary>Starts a training. The player can leave it at any time, except the one with the shockwave until they have cleared it.</summary>
    public static IEnumerator Start(ETutorialType type) => Manager.Start(type, GameStageLobby.Instance.Disposables, new()
    {
        IsTraining = true,
        IsDisableBackButton = type == ETutorialType.kTrainingShockwave && !Manager.IsTutorialCleared(type),
    });

    /// <summary>
    /// Reports all trainings that the player has completed. After the first time, the player hears a closing line and gets the reward.
    /// </summary>
    public static IEnumerator ResolveCleared()
    {
        while (Manager.ClearedTrainings.TryPeek(out var cleared))
        {
            if (Manager.IsTutorialCleared(cleared.TutorialType))
            {
                Manager.ReportTutorialCleared(Manager.ClearedTrainings.Dequeue().TutorialType);
                continue;
            }
            using var ui = new TutorialController_UI();
            // The training stays in the list until it is reported. So nothing is lost if the menu closes while the line is spoken.
            yield return ui.Speak(cleared.ClearMessageKey);
            yield return ui.ClearWithReward(Manager.ClearedTrainings.Dequeue().TutorialType);
        }
    }
}

/// <summary>The first step of each training. It does nothing; when it ends, the player moves to the stage of the next step.</summary>
[TutorialOrder(ETutorialType.kTraining2, 0, StageEnum.kLobby)]
internal sealed class TutoScript_Training_Entry : TutorialScript
{
    protected override IEnumerator MainRoutine()
    {
        yield break;
    }
}
