using System.Collections;
using Kiv.Client.Platform;
using R3;

namespace Kiv.Client.Tutorials;

/// <summary>One step of a tutorial. Whatever it starts or owns ends with it, however it ends.</summary>
public abstract class TutorialScript : Component, IDisposable
{
    private readonly Stack<IDisposable> _owned = [];

    public ETutorialType TutorialType { get; private set; }
    public bool IsInitialized { get; private set; }
    public bool IsDisposed { get; private set; }

    /// <summary>Anybody may end the step: the rest of its routine never runs, and the tutorial goes on with its next step.</summary>
    public bool IsEnded
    {
        get;
        set
        {
            field = value;
            if (value)
                StopRoutines();
        }
    }

    protected static bool HasStartedSceneMoving => UISceneManager.MoveState != UISceneManager.EMoveState.kNotMoving;
    protected static TutorialManager Manager => TutorialManager.Instance;

    /// <summary>Speech, spotlight and targets; made when first asked for.</summary>
    protected TutorialController_UI UICon => field ??= Own(new TutorialController_UI());

    /// <summary>Prepares, reports that loading is complete, and plays from the next frame on. Start it on the script itself.</summary>
    public IEnumerator Run(Action? onLoadComplete = null)
    {
        yield return InitializeRoutine();
        IsInitialized = true;
        onLoadComplete?.Invoke();
        yield return null;
        yield return MainRoutine();
        IsEnded = true;
    }

    public void Dispose()
    {
        if (IsDisposed)
            return;
        IsDisposed = true;
        Object.Destroy();
        while (_owned.TryPop(out var owned))
            Host.Guard(owned, static one => one.Dispose());
        GC.SuppressFinalize(this);
    }

    protected virtual IEnumerator InitializeRoutine()
    {
        yield break;
    }

    protected abstract IEnumerator MainRoutine();

    /// <summary>Disposed with the script, the last one first.</summary>
    protected T Own<T>(T part) where T : IDisposable
    {
        _owned.Push(part);
        return part;
    }

    /// <summary>Runs routines alongside the main one, until the result is disposed.</summary>
    protected IDisposable Meanwhile(params IEnumerable<IEnumerator> routines) =>
        new CompositeDisposable([.. routines.Select(steps => Disposable.Create(StartRoutine(steps).Stop))]);

    /// <summary>Runs routines side by side, and ends when all have.</summary>
    protected IEnumerator Together(params IEnumerator[] routines)
    {
        var running = Array.ConvertAll(routines, StartRoutine);
        using var stop = Disposable.Create(() => Array.ForEach(running, static routine => routine.Stop()));
        foreach (var routine in running)
            yield return routine;
    }

    /// <summary>Ends the step, and reports its tutorial and another as skipped where they aren't cleared.</summary>
    protected void Skip(ETutorialType? additionalType = null)
    {
        IsEnded = true;
        foreach (var type in new[] { TutorialType, additionalType ?? TutorialType }.Distinct().Where(type => !Manager.IsTutorialCleared(type)))
            Manager.ReportTutorialSkipped(type);
    }

    /// <summary>Tells the wall of offers how far a new player has come.</summary>
    protected static void Track(string step) => OfferwallWrapper.TrackEvent(step, DataManager.User.ServerData.LoginID);

    protected IEnumerator Speak(params string[] keys) => UICon.Speak(keys);

    public static class Factory
    {
        public static TutorialScript Create(Type scriptType, ETutorialType tutorialType)
        {
            var script = (TutorialScript)Activator.CreateInstance(scriptType)!;
            script.TutorialType = tutorialType;
            new SceneObject(scriptType.Name).Add(script);
            return script;
        }
    }
}
