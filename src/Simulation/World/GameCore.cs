using Kiv.Simulation.Referee;

namespace Kiv.Simulation.World;

/// <summary>
/// One match: the board, the players, the things on the board, the rules and the clock. Everything runs on the thread that calls
/// <see cref="Update"/>. Matches only share the tables, so several can run at the same time.
/// </summary>
public abstract partial class GameCore : UIDProvider, IGameWorld, IDisposable
{
    public const uint NoPlayerUID = uint.MaxValue;

    private const float DefaultGameDuration = 120;
    private const int MaxWaitingViewTasks = 256;

    private readonly SystemContainer _systems = new();
    private readonly Dictionary<ELazyEventType, LazyEvent> _lazyEvents = [];
    private readonly List<Action> _dueLazyEvents = [];
    private readonly List<IAIView> _aiViews = [];
    private readonly SimEnvironment _environment;

    protected GameCore(SimEnvironment? environment = null)
    {
        _environment = environment ?? new SimEnvironment();
        Events = new EventManager(_environment);
    }

    public enum ELazyEventType
    {
        kLostControl = 0,
    }

    /// <summary>Raised after every tick, so that the views can draw the new state.</summary>
    public event Action<float>? OnCoreUpdate;

    /// <summary>Raised when players have got another role.</summary>
    public event Action<IReadOnlyList<StPlayerMigrationResult>>? OnPlayerControlChanged;

    /// <summary>Sends tasks to the view. Until a view listens, they wait in <see cref="InitViewTasks"/>.</summary>
    public event Action<ViewTask>? OnPushViewTask;

    public EventManager Events { get; }

    public SimEnvironment Environment => _environment;

    public Queue<ViewTask> InitViewTasks { get; } = [];

    /// <summary>The constants of the match. Code that wants to change them has to give the match a table of its own.</summary>
    public InGameConfigTable Constants { get; private set; } = new();

    public InGameConfigTable.InGameData InGame => Constants.InGame;

    public GameModesConfigTable.DataData GameModeConfig { get; private set; } = new();

    public EGameModeType Type { get; protected set; }

    public GameMode CurrentGameMode { get; private set; }

    public ScoringMatchType ScoringMatchType { get; private set; }

    public float GameDuration { get; set; } = DefaultGameDuration;

    public float SuperSkillChargeTimeIncreasedSpeedRatio { get; protected set; } = 1;

    public float BasicSkillChargeTimeIncreasedSpeedRatio { get; protected set; } = 1;

    public bool IsInitialized { get; private set; }

    public bool HasStarted { get; private set; }

    public bool IsFinished { get; private set; }

    public bool DoneFinishing { get; private set; }

    public bool IsDisposed { get; private set; }

    /// <summary>The highest level to which players can charge a skill, if a training limits it.</summary>
    public int ForceChargingMaxLevel { get; set; }

    public IAICommonDataProvider? AICommonDataProvider { get; set; }

    /// <summary>The match time in seconds. During a tick it is the time at which the tick before ended.</summary>
    public float CurrentTime { get; private set; }

    public uint CurrentTimestamp => InGameConfigExtension.SecToMs(CurrentTime);

    /// <summary>When play begins, as match time. In an online match the intro comes before that.</summary>
    public float PlayStart { get; set; }

    public float PlayTime => CurrentTime - PlayStart;

    public float PlayDuration => GameDuration - PlayStart;

    public virtual float UnbufferedCurrentTime => AccumulatedTime;

    public uint UnbufferedCurrentTimestamp => InGameConfigExtension.SecToMs(UnbufferedCurrentTime);

    public virtual uint LastReceiveMessageTimestamp => CurrentTimestamp;

    protected float AccumulatedTime { get; private set; }

    /// <summary>Whether this match judges skills by itself.</summary>
    public virtual bool CanProcessSkill => false;

    public virtual bool CanProcessCooltime => true;

    public void Initialize(StInitializerConfigure configure)
    {
        if (IsInitialized)
            return;
        OnInitialize();
        IsInitialized = true;
        GameDuration = configure.GameDuration;
        SuperSkillChargeTimeIncreasedSpeedRatio = configure.SuperSkillChargeSpeedRatio;
        BasicSkillChargeTimeIncreasedSpeedRatio = configure.BasicSkillChargeSpeedRatio;
        Type = configure.GameType;
        CurrentGameMode = configure.CurrentGameMode;
        ScoringMatchType = configure.ScoringMatchType;
        RemoveOtherModes();
        _systems.AppendSystems(CreateCommonSystems());
        _systems.AppendSystems(CreateOwnSystems());
        _systems.InitialzieAllSystem();
        RegisterPlayerEvents();
    }

    /// <summary>Starts the match. The clock can start later than at 0.</summary>
    public void Start(float initialAdvanceGameTime)
    {
        if (HasStarted)
            throw new InvalidOperationException("Start already called");
        HasStarted = true;
        AdvanceTime(initialAdvanceGameTime);
        foreach (var player in Players)
            player.Start();
        OnStarted();
        Events.SendEvent(new GameStartEventData(this));
    }

    /// <summary>Runs the match for one frame. This also works before the start.</summary>
    public void Update(float timeDelta)
    {
        if (!IsInitialized || DoneFinishing)
            return;
        _environment.Advance(timeDelta);
        CurrentTime = UnbufferedCurrentTime;
        if (IsFinished)
        {
            DoneFinishing = true;
            OnFinish();
            HandleCoreUpdate(timeDelta);
            return;
        }
        HandleCoreUpdate(timeDelta);
        HandleLazyEvents(timeDelta);
    }

    /// <summary>Ends the match. One more tick follows.</summary>
    public void Finish()
    {
        IsFinished = true;
        OnFinish();
    }

    /// <summary>Lets every player know that the match is over.</summary>
    public void OnEndGame()
    {
        foreach (var player in Players)
            player.OnGameEnd();
        InvokeCoreUpdate(0);
    }

    public void Dispose()
    {
        if (IsDisposed)
            return;
        OnDispose();
        _systems.ClearAllSystems();
        ClearTileObjects();
        Events.ClearAllEventcallback();
        _environment.CancelDelayedCalls();
        SpoutWaveData.Clear();
        IsDisposed = true;
        GC.SuppressFinalize(this);
    }

    public virtual void AdvanceTime(float advanceTimeInSec) => AccumulatedTime += advanceTimeInSec;

    /// <summary>
    /// Runs the action once, after a delay. If an action of the same type is already waiting, the new one replaces
    /// it, and the longer delay counts.
    /// </summary>
    public void PushLazyThrottledEvent(ELazyEventType type, Action action, float timeLeft)
    {
        float longest = Math.Max(timeLeft, _lazyEvents.TryGetValue(type, out var pending) ? pending.TimeLeft : 0);
        _lazyEvents[type] = new LazyEvent(longest, action);
    }

    public void PushViewTask(ViewTask viewTask)
    {
        if (OnPushViewTask == null)
        {
            // Some matches never have a view, so only the newest tasks are kept.
            if (InitViewTasks.Count == MaxWaitingViewTasks)
                InitViewTasks.Dequeue();
            InitViewTasks.Enqueue(viewTask);
            return;
        }
        try
        {
            OnPushViewTask(viewTask);
        }
        catch (Exception error)
        {
            _environment.LogError($"A handler of {nameof(OnPushViewTask)} failed", error);
        }
    }

    public void InvokePlayerControlChanged(IReadOnlyList<StPlayerMigrationResult> changes) =>
        Guard(nameof(OnPlayerControlChanged), () => OnPlayerControlChanged?.Invoke(changes));

    /// <summary>The computer players.</summary>
    public IReadOnlyList<IAIView> AIViews => _aiViews;

    /// <summary>Lets a computer play this player. If the pattern is null, the computer stops playing.</summary>
    public void SetBrain(Player player, AIPattern? pattern)
    {
        _aiViews.RemoveAll(view => view is AIView brain && brain.Player == player);
        player.SetAIPattern(isAI: false, 0, 0, 0);
        if (pattern is { } ai)
            _ = new AIView(this, player, (int)ai.Type, (int)ai.Time, (int)ai.Level);
    }

    public void AddAIView(IAIView view) => _aiViews.Add(view);

    public void RemoveAIView(IAIView view) => _aiViews.Remove(view);

    public void UpdateAIView()
    {
        foreach (var view in _aiViews)
            view.UpdateInSystem();
    }

    protected virtual void OnInitialize()
    {
    }

    protected virtual void OnStarted()
    {
    }

    protected virtual void OnDispose()
    {
    }

    /// <summary>Called twice: when the match ends, and before its last tick.</summary>
    protected virtual void OnFinish()
    {
        foreach (var player in Players)
        {
            if (player.Toward != EDirectionType.kNone)
                PerformSetPlayerPosition(player, player.Position, player.FacingAngle, stopped: true, ignorePass: false);
        }
        foreach (var player in Players)
            player.ClearAllAbnormalityContainer();
    }

    /// <summary>Runs one tick. Each kind of match does its own work before and after <see cref="UpdateGameCore"/>.</summary>
    protected abstract void HandleCoreUpdate(float timeDelta);

    /// <summary>Creates the systems that only this kind of match has.</summary>
    protected abstract GameSystem[] CreateOwnSystems();

    protected void UpdateGameCore(float timeDelta)
    {
        AccumulatedTime += timeDelta;
        HandlePreCoreUpdate(timeDelta);
        Events.DispachEvent();
        _systems.PreUpdate(timeDelta);
        Events.DispachEvent();
        _systems.Update(timeDelta);
        Events.DispachEvent();
        _systems.PostUpdate(timeDelta);
        if (RaisesCoreUpdateInTick)
            InvokeCoreUpdate(timeDelta);
        Events.DispachEvent();
    }

    /// <summary>Whether the views draw the new state during the tick. In an online match they do so afterwards.</summary>
    protected virtual bool RaisesCoreUpdateInTick => true;

    protected void InvokeCoreUpdate(float timeDelta)
    {
        if (OnCoreUpdate == null)
            return;
        try
        {
            OnCoreUpdate(timeDelta);
        }
        catch (Exception error)
        {
            _environment.LogError($"A handler of {nameof(OnCoreUpdate)} failed", error);
        }
    }

    private void HandlePreCoreUpdate(float timeDelta)
    {
        ClearMoveThroughCache();
        UpdateTileObjects(timeDelta);
        HandleProjectiles(timeDelta);
        foreach (var player in Players)
            player.Update(timeDelta);
        UpdateMonsters(timeDelta);
        CheckPlayersTouchLogic();
        if (ScoringMatchType == ScoringMatchType.SMT_ZOMBIE)
            CheckPlayersTouchLogicZombieMode();
    }

    private void HandleLazyEvents(float timeDelta)
    {
        if (_lazyEvents.Count == 0)
            return;
        foreach (var (type, pending) in _lazyEvents)
        {
            float timeLeft = pending.TimeLeft - timeDelta;
            _lazyEvents[type] = pending with { TimeLeft = timeLeft };
            if (timeLeft > 0)
                continue;
            _dueLazyEvents.Add(pending.Action);
            _lazyEvents.Remove(type);
        }
        foreach (var action in _dueLazyEvents)
            Guard("lazy event", action);
        _dueLazyEvents.Clear();
    }

    private void Guard(string name, Action action)
    {
        try
        {
            action();
        }
        catch (Exception error)
        {
            _environment.LogError($"A handler of {name} failed", error);
        }
    }

    private readonly record struct LazyEvent(float TimeLeft, Action Action);
}
