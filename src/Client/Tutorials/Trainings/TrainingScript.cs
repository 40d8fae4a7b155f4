using System.Collections;

namespace Kiv.Client.Tutorials;

/// <summary>A training: its lesson, then the banner, then a record for the menu to report. Leaving early leaves no record.</summary>
public abstract class TrainingScript : MatchScript
{
    /// <summary>The line that is spoken in the menu after the first clear.</summary>
    protected virtual string Closing => "TRAINING:MSG_REMOTEBOMB_SCRIPT_7";

    protected virtual bool ShowsClear => true;

    protected abstract IEnumerator Lesson();

    protected sealed override IEnumerator MainRoutine()
    {
        yield return Lesson();
        if (ShowsClear)
            yield return GameCon.ShowResultClear();
        Manager.ClearedTrainings.Enqueue(new TrainingClearanceInfo(TutorialType, Closing));
    }
}
