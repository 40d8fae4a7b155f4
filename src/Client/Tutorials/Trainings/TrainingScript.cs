using System.Collections;
using Kiv.Simulation.Players;

namespace Kiv.Client.Tutorials;

/// <summary>
/// A training. After the lesson it shows a banner and stores that the player has completed it, so that the menu can report it. Nothing is
/// stored if the player leaves early.
/// </summary>
public abstract class TrainingScript : MatchScript
{
    /// <summary>The task while the rival isn't trapped yet.</summary>
    protected const string TrapTask = "TUTORIAL_1:MISSION_TITLE_56";

    private const float EncouragementDelay = 5;

    /// <summary>
    /// The team number of a player who plays Vop. It gives her the second team colour, unless the user always wants the first one.
    /// </summary>
    protected static int VopsTeam => DevicePreferences.Instance.IsTeamColorFixed ? 0 : 1;

    /// <summary>The line that is spoken in the menu after the player has cleared the training for the first time.</summary>
    protected virtual string Closing => "TRAINING:MSG_REMOTEBOMB_SCRIPT_7";

    protected virtual bool ShowsClear => true;

    /// <inheritdoc cref="TutorialController_Game.ShowsSigns"/>
    protected virtual bool ShowsSigns => true;

    /// <summary>Waits until a player is trapped, and then keeps the bubble from opening by itself.</summary>
    protected static IEnumerator Caught(Player who) => InTurn(Until(() => IsTrapped(who)), Do(who.HoldCaptureTimeLeft));

    protected abstract IEnumerator Lesson();

    /// <summary>Brings a popped player back on this cell. Only the learner is protected for a while, so that every press can hit a rival.</summary>
    protected override IEnumerator Revive(Player who, StCellCoord cell)
    {
        if (who != Me)
            TutorialController_Game.RoleOf(who).RespawnBuff = SinglePlayerRole.RespawnBuffType.kNone;
        return base.Revive(who, cell);
    }

    /// <summary>Encourages a player who hesitates. The text replaces that of the task.</summary>
    protected IEnumerator Encourage(string key = "TUTORIAL:MSG_ENCOURAGE") =>
        InTurn(Seconds(EncouragementDelay), Do(() => GameCon.SetObjective(key)));

    /// <summary>Gives the player a task, and encourages them if they hesitate.</summary>
    protected IEnumerator Urge(string key, Goal goal)
    {
        using var cheer = Meanwhile(Encourage());
        yield return Ask(key, goal);
    }

    /// <summary>Shows a task that stays on the screen until another task replaces it.</summary>
    protected void LeaveUp(string key) => Own(Objective(key));

    /// <summary>An exercise that is judged only after its round has ended.</summary>
    /// <param name="how">The goal that defines the unlocked buttons, the marks and the solution.</param>
    /// <param name="blunder">The actions with which the player fails the exercise.</param>
    protected IEnumerator Attempt(string key, Goal how, Deed[] blunder, Func<IEnumerator> round, Func<bool> isPassed, Func<IEnumerator> again)
    {
        var isOver = false;
        return Repeat(key, how with { Watch = _ => () => isOver && isPassed() }, lose: When(() => isOver && !isPassed()).By(blunder),
            meanwhile: () => [InTurn(round(), Do(() => isOver = true))], again: () => InTurn(Do(() => isOver = false), again()));
    }

    protected sealed override IEnumerator MainRoutine()
    {
        UICon.SpeaksAtTop = () => GameCon.HasRoomForSpeechAtTop;
        (GameCon.ShowsObjectiveAtTop, GameCon.ShowsSigns) = (true, ShowsSigns);
        yield return Lesson();
        if (ShowsClear)
            yield return GameCon.ShowResultClear();
        Manager.ClearedTrainings.Enqueue(new TrainingClearanceInfo(TutorialType, Closing));
    }
}
