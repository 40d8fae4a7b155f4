using System.Collections;
using Kiv.Tables.Menus;
using R3;
using static Kiv.Client.Tutorials.TutorialStep.Status;

namespace Kiv.Client.Tutorials;

/// <summary>Chooses the script that runs in a stage and runs it. It leads a tutorial through its steps and from stage to stage.</summary>
public sealed partial class TutorialManager : Singleton<TutorialManager>, IStageTutorials
{
    private readonly List<(StageEnum Stage, Func<ETutorialType, bool> Allows)> _conditions = [];

    // Tutorials that must not start by themselves again. Those in the first list may start again when another stage is entered, those in
    // the second list only after a restart of the game.
    private readonly HashSet<ETutorialType> _played = [];
    private readonly HashSet<ETutorialType> _broken = [];

    public TutorialManager()
    {
        var server = KivGameServerManager.Instance;
        server.PlayerChanged += ClearedTrainings.Clear;
        server.PlayerChanged += _trainingStartInfos.Clear;
    }

    public Tutorial? CurrentTutorial
    {
        get;
        private set
        {
            field = value;
            if (value == null)
                UISceneManager.OnTutorialEnded();
        }
    }

    public TutorialStep? CurrentStep => CurrentTutorial?.CurrentStep;
    public bool IsTraining { get; private set; }

    /// <summary>Results of a step that a later step needs.</summary>
    public Dictionary<string, object> StepOverStorage { get; } = [];

    public bool IsRunning => CurrentTutorial != null;

    /// <summary>Adds a condition for tutorials that start by themselves. All conditions of the stage must allow the tutorial.</summary>
    public void AddCondition(StageEnum stage, Func<ETutorialType, bool> allows) => _conditions.Add((stage, allows));

    public IEnumerable<ETutorialType> GetTutorialIdsToAutorun(StageEnum stage)
    {
        if (TutorialTable.Get() is not { } table)
        {
            Debug.Log("Tutorial Table is null!");
            return [];
        }
        return from row in table.Rows
               let type = (ETutorialType)row.TutorialIndex
               where row.Autorun == stage.ToString() && IsDue(type, stage)
               orderby type
               select type;
    }

    /// <summary>Whether a tutorial may start by itself in this stage.</summary>
    public bool IsDue(ETutorialType type, StageEnum stage) => !IsTutorialCleared(type) && !_broken.Contains(type) && Tutorial.All.Contains(type)
        && _conditions.TrueForAll(condition => condition.Stage != stage || condition.Allows(type));

    public bool HasScriptToRun(StageEnum stage) => CurrentStep is { } step ? step.CurrentStatus == kNotStartedYet : GetTutorialIdsToAutorun(stage).Any();

    /// <summary>
    /// Returns the script to run in this stage. If a tutorial has already begun, this is its next step, no matter to which stage that step
    /// belongs.
    /// </summary>
    public TutorialScript? GetTutorialScriptToRun(StageEnum stage) => CurrentStep is { } step
        ? step.CurrentStatus == kNotStartedYet ? GetTutorialScriptFromTutorial(CurrentTutorial) : null
        : GetTutorialScriptFromTutorial(Tutorial.Factory.Create(GetTutorialIdsToAutorun(stage).Except(_played).FirstOrDefault()));

    /// <summary>Makes this tutorial the current one and creates the script for its current step.</summary>
    public TutorialScript? GetTutorialScriptFromTutorial(Tutorial? tutorial)
    {
        if (tutorial == null)
            return null;
        CurrentTutorial = tutorial;
        return TutorialScript.Factory.Create(tutorial.CurrentStep.ScriptType, tutorial.TutorialType);
    }

    public void StopCurrentTutorial() => (CurrentTutorial, IsTraining) = (null, false);

    public void Abandon() => StopCurrentTutorial();

    public IDisposable ShowLoadingScreen() => LoadingUIForTutorial.CreateBare();

    public IEnumerator Run(StageEnum stage, CompositeDisposable owner)
    {
        _played.Clear();
        yield return TutorialRoutineForGameStage(GetTutorialScriptToRun(stage), owner);
    }

    /// <summary>
    /// Starts a tutorial that was requested, even if the table has no row for it. Does nothing if another tutorial is running.
    /// </summary>
    /// <param name="owner">The list of objects that the current stage disposes. The script is added to it while it runs.</param>
    public IEnumerator Start(ETutorialType type, CompositeDisposable owner, GameStageTutorial.InitToken? token = null)
    {
        if (!IsRunning)
            yield return TutorialRoutineForGameStage(GetTutorialScriptFromTutorial(Tutorial.Factory.Create(type, isForce: true)), owner, token);
    }

    /// <summary>
    /// Runs the script and all scripts that follow it in this stage. If the tutorial continues in another stage, it stays the current one.
    /// </summary>
    public IEnumerator TutorialRoutineForGameStage(
        TutorialScript? script, CompositeDisposable owner, GameStageTutorial.InitToken? token = null, Action? onLoadComplete = null)
    {
        while (script != null)
        {
            owner.Add(script);
            yield return RunStep(script, token?.IsTraining == true, onLoadComplete);
            var command = ReportTutorialStepEnded(script);
            owner.Remove(script);
            if (command?.TargetStage is { } target && !MoveTo(target, token))
                StopCurrentTutorial();
            (script, token, onLoadComplete) = (command?.AnotherTutorial, null, null);
        }
    }

    /// <summary>
    /// Ends the current step and returns what follows. Returns null if nothing follows, or if this script isn't the current step. After the
    /// last step, another tutorial can follow.
    /// </summary>
    public AfterTutorialCommand? ReportTutorialStepEnded(TutorialScript script)
    {
        if (CurrentTutorial is not { CurrentStep: { CurrentStatus: kInProgress } step } tutorial || step.ScriptType != script.GetType())
            return null;
        (step.CurrentStatus, IsTraining) = (kEnded, false);
        if (!tutorial.GotoNextStep())
            CurrentTutorial = null;
        else if (tutorial.CurrentStep.Container != step.Container)
            return new(TargetStage: tutorial.CurrentStep.Container);
        // Another guide begins on the stage's main screen. If something covers it, the guide comes when the player is back.
        if (CurrentTutorial == null && UISceneManager.GetLastScene() != GameStageContainer.Instance.CurrentStageComponent)
            return null;
        return GetTutorialScriptToRun(step.Container) is { } next ? new(AnotherTutorial: next) : null;
    }

    private static bool MoveTo(StageEnum target, GameStageTutorial.InitToken? token) => UISceneManager.IsInHistory(target)
        ? UISceneManager.Rewind(target)
        : UISceneManager.MoveNext(target, token ?? new(), ignoreGlobalBackBtnVisibility: target == StageEnum.kTutorial);

    private IEnumerator RunStep(TutorialScript script, bool isTraining, Action? onLoadComplete)
    {
        var tutorial = CurrentTutorial!;
        ReportTutorialStepStarted(tutorial, isTraining);
        var hasEnded = false;
        try
        {
            var routine = script.StartRoutine(script.Run(onLoadComplete));
            yield return routine;
            if (routine.Error != null)
                _broken.Add(tutorial.TutorialType);
            hasEnded = script.IsEnded;
        }
        finally
        {
            // If a step fails or its stage is left, the tutorial is stopped. Otherwise it would block the next tutorial and the key for
            // going back.
            if (!hasEnded && CurrentTutorial == tutorial && tutorial.CurrentStep.CurrentStatus == kInProgress)
                StopCurrentTutorial();
            script.Dispose();
        }
    }

    private void ReportTutorialStepStarted(Tutorial tutorial, bool isTraining)
    {
        (tutorial.CurrentStep.CurrentStatus, IsTraining) = (kInProgress, isTraining);
        _played.Add(tutorial.TutorialType);
        if (tutorial.CurrentStep == tutorial.Steps[0])
            ReportTutorialStarted(tutorial.TutorialType, isTraining);
    }
}
