using System.Collections;
using Kiv.Simulation.Players;

namespace Kiv.Client.Tutorials;

/// <summary>A training: its lesson, then the banner, then a record for the menu to report. Leaving early leaves no record.</summary>
public abstract class TrainingScript : MatchScript
{
    private const float EncouragementDelay = 5;

    /// <summary>The team of a trainee who plays Vop: she wears the second colour, unless the user always wants the first.</summary>
    protected static int VopsTeam => DevicePreferences.Instance.IsTeamColorFixed ? 0 : 1;

    /// <summary>The line that is spoken in the menu after the first clear.</summary>
    protected virtual string Closing => "TRAINING:MSG_REMOTEBOMB_SCRIPT_7";

    protected virtual bool ShowsClear => true;

    /// <summary>Waits until the player is trapped, then stops its bubble's timer.</summary>
    protected static IEnumerator Caught(Player who) => InTurn(Until(() => IsTrapped(who)), Do(who.HoldCaptureTimeLeft));

    protected abstract IEnumerator Lesson();

    /// <summary>Cheers up a player who hesitates, below the task, which may have to be read again.</summary>
    protected IEnumerator Encourage() => InTurn(Seconds(EncouragementDelay), Do(() => GameCon.Encourage(TutorialKeys.Text("TUTORIAL:MSG_ENCOURAGE"))));

    /// <summary>The task stays up afterwards, until another takes its place.</summary>
    protected void LeaveUp(string key) => Own(Objective(key));

    protected sealed override IEnumerator MainRoutine()
    {
        UICon.SpeaksAtTop = () =>
        {
            GameCon.EndTick();
            return GameCon.HasRoomForSpeechAtTop;
        };
        GameCon.ShowsObjectiveAtTop = true;
        yield return Lesson();
        if (ShowsClear)
            yield return GameCon.ShowResultClear();
        Manager.ClearedTrainings.Enqueue(new TrainingClearanceInfo(TutorialType, Closing));
    }
}
