using Kiv.Client.Widgets;
using Kiv.Engine.Ui;

namespace Kiv.Client.Stages;

/// <summary>
/// One of the places that the program can be in: launch, login, lobby, a room, a match. It hosts screens, and is enabled
/// from its entry to its exit. Overrides call the base.
/// </summary>
public class GameStage : Component, IJOVUILayer
{
    private readonly List<StageImpl> _stageImpls = [];
    private CompositeAsyncResult _finalizeTask = new();
    private UserBehaviourLogManager.LogResolver? _visit;

    public StageEnum MyStage { get; internal set; }

    /// <summary>Null in a stage that has no session to watch.</summary>
    public NetworkUIComponent? NetworkUIView { get; protected set; } = new();

    public IReadOnlyList<StageImpl> StageImpls => _stageImpls;

    /// <summary>Whether the stage goes on loading after its entry, and reports the end by <see cref="CompleteLoadSequence"/>.</summary>
    public virtual bool HasAsyncLoadSequence => false;

    public bool IsLoadComplete { get; set; }

    public bool IsPendingFinalizeTask => _finalizeTask.IsPending;

    public bool IsMyStageEnabled() => Enabled;

    public void CompleteLoadSequence() => IsLoadComplete = true;

    /// <summary>The stage isn't left before this has concluded.</summary>
    public void AddFinalizeTask(AsyncResult task) => _finalizeTask.Add(task);

    public void FlushFinalizeTask()
    {
        _finalizeTask.Dispose();
        _finalizeTask = new CompositeAsyncResult();
    }

    public virtual void InitializeOnceAtStartup() { }

    /// <summary>Called when the move to this stage is requested, while the previous stage is still current.</summary>
    public virtual void PreloadStage(StageContext? context) { }

    public virtual void EnterStage(StageContext? context)
    {
        // A press meant for the stage before must not land on this one.
        EventSystem.Current?.IgnoreNextFrame();
        SharedOkCancelMessagebox.Instance.Flush();
        KivGameServerManager.Instance.IsWallclockSyncEnabled = false;
        NetworkUIView?.EnterStage();
        JOVResources.UnloadUnusedAssets();
        _visit = UserBehaviourLogManager.Instance.StartLogging(GetType().Name);
    }

    public virtual void EnterStageImpls()
    {
        foreach (var screen in _stageImpls)
        {
            Host.Guard(screen, static entered => entered.EnterStage());
            screen.IsStageImplEnabled = true;
        }
    }

    public virtual void UpdateStage()
    {
        for (var i = 0; i < _stageImpls.Count; i++)
            Host.Guard(_stageImpls[i], static screen => screen.UpdateImpl());
        NetworkUIView?.UpdateStage(Host.Clock.UnscaledDelta);
        Host.Guard(MyStage, BackButtonHandler.Update);
    }

    public virtual void ExitStage()
    {
        NetworkUIView?.ExitStage();
        UserBehaviourLogManager.TryFinishLogging(ref _visit);
    }

    /// <summary>The history came back to this stage, from a later stage or from one of its own screens.</summary>
    public virtual void OnEnterBackward() { }

    /// <summary>The history came back from one of this stage's own screens.</summary>
    public virtual void OnReturnFromImpl() { }

    /// <summary>The back key was pressed where there is no way back. Returns false to ask whether the player wants to leave the game.</summary>
    public virtual bool TakeBackKey() => false;

    public T AddStageImpl<T>() where T : StageImpl => (T)AddStageImpl(typeof(T));

    public virtual StageImpl AddStageImpl(Type type)
    {
        if (GetStageImpl(type) != null)
            throw new InvalidOperationException("Stage impl is not allowed to have the multiple instances");
        var screen = (StageImpl)Object.Add((StageImpl)Activator.CreateInstance(type)!);
        screen.Stage = this;
        screen.InitializeOnce();
        _stageImpls.Add(screen);
        return screen;
    }

    public void RemoveStageImpl<T>() where T : StageImpl
    {
        foreach (var screen in _stageImpls.OfType<T>().ToArray())
        {
            _stageImpls.Remove(screen);
            screen.Destroy();
        }
    }

    public T? GetStageImpl<T>() where T : StageImpl => (T?)GetStageImpl(typeof(T));

    /// <summary>The screen of exactly that class.</summary>
    public StageImpl? GetStageImpl(Type type) => _stageImpls.Find(screen => screen.GetType() == type);

    internal void ExitStageImpls(StageEnum target)
    {
        foreach (var screen in _stageImpls)
        {
            Host.Guard(screen, left => left.ExitStage(target));
            screen.IsStageImplEnabled = false;
        }
    }
}
