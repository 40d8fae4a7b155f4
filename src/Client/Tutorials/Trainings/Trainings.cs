using System.Collections;
using Kiv.Client.Lobby;

namespace Kiv.Client.Tutorials;

/// <summary>Makes a script the match of a training. The step that leads there from the lobby is the same for all.</summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class TrainingAttribute(ETutorialType type) : TutorialOrderAttribute(type, 1, StageEnum.kTutorial);

/// <param name="ClearMessageKey">The line that is spoken in the menu after the first clear.</param>
public sealed record TrainingClearanceInfo(ETutorialType TutorialType, string ClearMessageKey);

/// <summary>What the training menu does with trainings. Both routines are for the lobby to run.</summary>
public static class Trainings
{
    private static TutorialManager Manager => TutorialManager.Instance;

    public static IEnumerator Start(ETutorialType type) => Manager.Start(type, GameStageLobby.Instance.Disposables, new() { IsTraining = true });

    /// <summary>Reports those that were played to their end; a first clear has its closing line and its reward.</summary>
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
            // The record stays until it is reported, so that a menu which closes during the line loses nothing.
            yield return ui.Speak(cleared.ClearMessageKey);
            yield return ui.ClearWithReward(Manager.ClearedTrainings.Dequeue().TutorialType);
        }
    }
}

/// <summary>Its end takes the player to the stage of the next step.</summary>
[TutorialOrder(ETutorialType.kTraining2, 0, StageEnum.kLobby)]
internal sealed class TutoScript_Training_Entry : TutorialScript
{
    protected override IEnumerator MainRoutine()
    {
        yield break;
    }
}
