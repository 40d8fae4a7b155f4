using System.Collections;
using Kiv.Tables.Menus;
using R3;
using static Kiv.Client.Tutorials.TutorialStep.Status;

namespace Kiv.Client.Tutorials;

/// <summary>Decides which script runs in a stage, runs it there, and carries a tutorial from step to step and from stage to stage.</summary>
public sealed partial class TutorialManager : Singleton<TutorialManager>, IStageTutorials
{
    private readonly List<(StageEnum Stage, Func<ETutorialType, bool> Allows)> _conditions = [];

    // Tutorials that must not start automatically again: played ones until a stage checks again, broken ones until the program restarts.
    private readonly HashSet<ETutorialType> _played = [];
    private readonly HashSet<ETutorialType> _broken = [];

    public TutorialManager()
    {
        var server = KivGameServerManager.Instance;
        server.PlayerChanged += ClearedTrainings.Clear;
        server.PlayerChanged += _trainingStartInfos.Clear;
    }

    public Tutorial? CurrentTutorial { get; private set; }
    public TutorialStep? CurrentStep => CurrentTutorial?.CurrentStep;
    public bool IsTraining { get; private set; }

    /// <summary>Results that one step leaves for a later one.</summary>
    public Dictionary<string, object> StepOverStorage { get; } = [];

    public bool IsRunning => CurrentTutorial != null;

    /// <summary>A tutorial starts by itself only where all conditions of the stage allow it.</summary>
    public void AddCondition(StageEnum stage, Func<ETutorialType, bool> allows) => _conditions.Add((stage, allows));

    public IEnumerable<ETutorialType> GetTutorialIdsToAutorun(StageEnum stage) =>
        from row in TutorialTable.Get()?.Rows ?? []
        let type = (ETutorialType)row.TutorialIndex
        where row.Autorun == stage.ToString() && IsDue(type, stage)
        orderby type
        select type;

    /// <summary>Whether it may start there without being asked for.</summary>
    public bool IsDue(ETutorialType type, StageEnum stage) => !IsTutorialCleared(type) && !_broken.Contains(type) && Tutorial.All.Contains(type)
        && _conditions.TrueForAll(condition => condition.Stage != stage || condition.Allows(type));

    public bool HasScriptToRun(StageEnum stage) => CurrentStep is { } step ? step.CurrentStatus == kNotStartedYet : GetTutorialIdsToAutorun(stage).Any();

    /// <summary>The next step of the current tutorial comes first, in whatever stage.</summary>
    public TutorialScript? GetTutorialScriptToRun(StageEnum stage) => CurrentStep is { } step
        ? step.CurrentStatus == kNotStartedYet ? GetTutorialScriptFromTutorial(CurrentTutorial) : null
        : GetTutorialScriptFromTutorial(Tutorial.Factory.Create(GetTutorialIdsToAutorun(stage).Except(_played).FirstOrDefault()));

    /// <summary>Makes the tutorial the current one.</summary>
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

    /// <summary>Starts a tutorial on demand, also one without a row. Does nothing while another runs.</summary>
    /// <param name="owner">Of the current stage, on which the routine is to run.</param>
    public IEnumerator Start(ETutorialType type, CompositeDisposable owner, GameStageTutorial.InitToken? token = null)
    {
        if (!IsRunning)
            yield return TutorialRoutineForGameStage(GetTutorialScriptFromTutorial(Tutorial.Factory.Create(type, isForce: true)), owner, token);
    }

    /// <summary>Runs the script and those that follow it in this stage. The tutorial is still current afterwards only when it goes on in another.</summary>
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

    /// <summary>Null when nothing follows, and for a script that isn't the one in progress. The last step looks for another tutorial.</summary>
    public AfterTutorialCommand? ReportTutorialStepEnded(TutorialScript script)
    {
        if (CurrentTutorial is not { CurrentStep: { CurrentStatus: kInProgress } step } tutorial || step.ScriptType != script.GetType())
            return null;
        (step.CurrentStatus, IsTraining) = (kEnded, false);
        if (!tutorial.GotoNextStep())
            CurrentTutorial = null;
        else if (tutorial.CurrentStep.Container != step.Container)
            return new(TargetStage: tutorial.CurrentStep.Container);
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
            // A step that fails, or whose stage is left under it, must not keep the next tutorial and the back key waiting.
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
