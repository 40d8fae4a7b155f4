using Kiv.Client.Widgets;

namespace Kiv.Client.Stages;

/// <summary>
/// A place in the program, such as the launch, the login, the lobby, a room or a match. It contains screens, and is enabled while the
/// player is there. Overrides must call the base method.
/// </summary>
public class GameStage : Component, IJOVUILayer
{
    private readonly List<StageImpl> _stageImpls = [];
    private CompositeAsyncResult _finalizeTask = new();
    private UserBehaviourLogManager.LogResolver? _visit;

    public StageEnum MyStage { get; internal set; }

    /// <summary>Handles problems with the connection; null in stages that need none.</summary>
    public NetworkUIComponent? NetworkUIView { get; protected set; } = new();

    public IReadOnlyList<StageImpl> StageImpls => _stageImpls;

    /// <summary>
    /// Whether the stage continues to load after it was entered. It then calls <see cref="CompleteLoadSequence"/> at the end.
    /// </summary>
    public virtual bool HasAsyncLoadSequence => false;

    /// <summary>
    /// The answer that inviters get at once while the player is in this stage. A stage that doesn't show invitations needs one, because the
    /// inviters would wait in vain. Null if the player answers, and in rooms and matches, where the server refuses invitations.
    /// </summary>
    public virtual InviteAnswer? AnswerToInvitations => null;

    public bool IsLoadComplete { get; set; }

    public bool IsPendingFinalizeTask => _finalizeTask.IsPending;

    public bool IsMyStageEnabled() => Enabled;

    public void CompleteLoadSequence()
    {
        IsLoadComplete = true;
        GameStageContainer.Profiler?.NotifySceneLoadingComplete();
    }

    /// <summary>The program leaves the stage only when this task has ended.</summary>
    public void AddFinalizeTask(AsyncResult task) => _finalizeTask.Add(task);

    public void FlushFinalizeTask()
    {
        _finalizeTask.Dispose();
        _finalizeTask = new CompositeAsyncResult();
    }

    public virtual void InitializeOnceAtStartup() { }

    /// <summary>Called when a change to this stage is requested. The previous stage is still the current one.</summary>
    public virtual void PreloadStage(StageContext? context) { }

    public virtual void EnterStage(StageContext? context)
    {
        SharedOkCancelMessagebox.Instance.Flush();
        KivGameServerManager.Instance.IsWallclockSyncEnabled = false;
        NetworkUIView?.EnterStage();
        JOVResources.UnloadUnusedAssets();
        _visit = UserBehaviourLogManager.Instance?.StartLogging(GetType().Name);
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

    /// <summary>Called when the player has come back to this stage, from a later stage or from one of its own screens.</summary>
    public virtual void OnEnterBackward() { }

    /// <summary>Called when the player has come back from one of this stage's own screens.</summary>
    public virtual void OnReturnFromImpl() { }

    /// <summary>
    /// Called when the player presses the back key and there is nothing to go back to. If this returns false, the game asks whether to
    /// quit.
    /// </summary>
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

    /// <summary>The screen of exactly this class, not of a derived one.</summary>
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
