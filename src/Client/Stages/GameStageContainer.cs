using System.Reflection;
using Kiv.Client.Developer;

namespace Kiv.Client.Stages;

/// <summary>
/// Creates one object for each stage when the program starts, and updates the current one. <see cref="UISceneManager"/> changes between
/// them.
/// </summary>
public sealed class GameStageContainer : JOVSingleton<GameStageContainer>, IUpdate, ILateUpdate
{
    private readonly SortedDictionary<StageEnum, GameStage> _stages = [];

    public bool BInitialized { get; private set; }

    public StageEnum CurrentStage { get; private set; }

    /// <summary>The stage before the current one.</summary>
    public StageEnum PreviousStage { get; private set; }

    /// <summary>Null until the first stage is entered.</summary>
    public GameStage? CurrentStageComponent { get; private set; }

    /// <summary>Null when nobody measures.</summary>
    internal static ApplicationProfilerManager? Profiler => ApplicationProfilerManager.Instance is { IsHandleable: true } profiler ? profiler : null;

    /// <summary>The stage's object; null if the stage has no class.</summary>
    public static GameStage? GetScene(StageEnum stage) =>
        Instance.BInitialized
            ? Instance._stages.GetValueOrDefault(stage)
            : throw new InvalidOperationException($"{stage} - GetStage needs to be initialized before using it");

    /// <summary>Creates the stages and enters the first one.</summary>
    /// <param name="types">The classes in which to look for <see cref="StageAttribute"/> and <see cref="ScreenOfAttribute"/>; null for all
    /// classes of the client.</param>
    public void Initialize(StageEnum first = StageEnum.kLaunch, IEnumerable<Type>? types = null)
    {
        if (BInitialized)
            return;
        BInitialized = true;
        var layers = (types ?? typeof(GameStage).Assembly.GetTypes())
            .Where(static type => type.IsAssignableTo(typeof(IJOVUILayer)))
            .OrderBy(static type => type.Name, StringComparer.Ordinal)
            .ToArray();
        AddScene(StageEnum.kNone, typeof(GameStage));
        foreach (var type in layers)
            if (type.GetCustomAttribute<StageAttribute>() is { } mark)
                Host.Guard(type, stage => AddScene(mark.Stage, stage));
        foreach (var type in layers)
            foreach (var mark in type.GetCustomAttributes<ScreenOfAttribute>())
                GetScene(mark.Stage)?.AddStageImpl(type);
        foreach (var stage in _stages.Values)
            stage.InitializeOnceAtStartup();
        UISceneManager.MoveNext(first);
    }

    public void Update()
    {
        if (CurrentStageComponent is { IsActive: true } stage)
            stage.UpdateStage();
    }

    public void LateUpdate() => UISceneManager.RunWaitingChanges();

    /// <summary>Leaves the current stage and enters the next. An error while leaving doesn't prevent this.</summary>
    internal void Change(GameStage next, StageContext? context)
    {
        var left = CurrentStageComponent;
        if (left != null)
        {
            Profiler?.NotifySceneLeavingStarted(left.MyStage);
            Host.Guard(left, static stage => stage.ExitStage());
            left.ExitStageImpls(next.MyStage);
            UISceneManager.ClosePopupsOfStage();
            left.Enabled = false;
            left.IsLoadComplete = false;
            left.FlushFinalizeTask();
            Profiler?.NotifySceneLeavingComplete();
        }
        (PreviousStage, CurrentStage, CurrentStageComponent) = (CurrentStage, next.MyStage, next);
        // Enable the stage before it is entered, so that it can start routines. They end when the stage is left.
        next.Enabled = true;
        Profiler?.NotifySceneLoadingStarted(next.MyStage);
        Host.Guard(next, stage => stage.EnterStage(context));
        Host.Guard(next, static stage => stage.EnterStageImpls());
        if (!next.HasAsyncLoadSequence)
            Profiler?.NotifySceneLoadingComplete();
        Debug.Log($"Stage {CurrentStage}");
    }

    private void AddScene(StageEnum stage, Type type)
    {
        if (_stages.ContainsKey(stage))
            throw new InvalidOperationException($"{stage} - AddStage is not allowed to duplicate the stage, The same stage is not allowed to add");
        var component = (GameStage)new SceneObject(stage.ToString()[1..], Object).Add((GameStage)Activator.CreateInstance(type)!);
        (component.MyStage, component.Enabled) = (stage, false);
        _stages.Add(stage, component);
    }
}
