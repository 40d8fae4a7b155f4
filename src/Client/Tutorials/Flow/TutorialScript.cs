using System.Collections;
using Kiv.Client.Platform;
using R3;

namespace Kiv.Client.Tutorials;

/// <summary>One step of a tutorial. Everything that the script starts or owns is disposed at its end, even if the script fails.</summary>
public abstract class TutorialScript : Component, IDisposable
{
    private readonly Stack<IDisposable> _owned = [];

    public ETutorialType TutorialType { get; private set; }
    public bool IsInitialized { get; private set; }
    public bool IsDisposed { get; private set; }

    /// <summary>True to end the step early. The rest of its routine doesn't run, and the tutorial continues with its next step.</summary>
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

    /// <summary>True if the script shows the first picture of its stage. The screen would be black for a frame if it waited for the next one.</summary>
    protected virtual bool StartsAtOnce => false;

    protected static bool HasStartedSceneMoving => UISceneManager.MoveState != UISceneManager.EMoveState.kNotMoving;
    protected static TutorialManager Manager => TutorialManager.Instance;

    /// <summary>Controls the texts, the spotlight and the highlighted buttons. It is created when it is first used.</summary>
    protected TutorialController_UI UICon => field ??= Own(new TutorialController_UI());

    /// <summary>
    /// Prepares the script, reports that loading is complete, and runs the script, usually from the next frame on. Start this routine on the
    /// script itself.
    /// </summary>
    public IEnumerator Run(Action? onLoadComplete = null)
    {
        yield return InitializeRoutine();
        IsInitialized = true;
        onLoadComplete?.Invoke();
        if (!StartsAtOnce)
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

    /// <summary>Keeps an object that is disposed together with the script. The last object is disposed first.</summary>
    protected T Own<T>(T part) where T : IDisposable
    {
        _owned.Push(part);
        return part;
    }

    /// <summary>Runs other routines at the same time as the script, until the returned object is disposed.</summary>
    protected IDisposable Meanwhile(params IEnumerable<IEnumerator> routines) =>
        new CompositeDisposable([.. routines.Select(steps => Disposable.Create(StartRoutine(steps).Stop))]);

    /// <summary>Runs several routines at the same time and ends when all of them have ended.</summary>
    protected IEnumerator Together(params IEnumerator[] routines)
    {
        var running = Array.ConvertAll(routines, StartRoutine);
        using var stop = Disposable.Create(() => Array.ForEach(running, static routine => routine.Stop()));
        foreach (var routine in running)
            yield return routine;
    }

    /// <summary>Ends the step. This tutorial and the additional one are reported as skipped, unless they are cleared already.</summary>
    protected void Skip(ETutorialType? additionalType = null)
    {
        IsEnded = true;
        foreach (var type in new[] { TutorialType, additionalType ?? TutorialType }.Distinct().Where(type => !Manager.IsTutorialCleared(type)))
            Manager.ReportTutorialSkipped(type);
    }

    /// <summary>Reports to the offer wall how far a new player has come.</summary>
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
