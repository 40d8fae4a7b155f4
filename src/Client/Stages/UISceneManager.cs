using static Kiv.Client.Stages.NetworkUIComponent.ENetworkUIType;

namespace Kiv.Client.Stages;

/// <summary>
/// Every move between stages and screens goes through this one history. A change of stage is recorded at once and carried
/// out late in the frame, or as soon after as the stage to leave has no finalize task pending.
/// </summary>
public static partial class UISceneManager
{
    /// <summary>The stage that the back key never leaves.</summary>
    public const StageEnum BaseStageCannotMoveback = StageEnum.kLobby;

    public enum EMoveState { kNotMoving, kForward, kBackward, kBackwardPreMove, kClosingPopup }

    public enum EMoveBackResult
    {
        kSucceeded,
        kFailedTransition,
        kCannotGoBackFurther,
        kAleadyInTransition,
        kInBackwardPreMove,
        kClosedPopup,
        kCannotClosePopup,
        kTemporarilyDisabledBackFeature,
        kStoppedByNetworkUI,
    }

    /// <summary>Whether the back button can be used now, and what it does in place of a plain move back.</summary>
    public delegate bool GetBackBtnStateDelegate(out Action? behaviour);

    public static EMoveState MoveState
    {
        get => State.MoveState;
        private set => State.MoveState = value;
    }

    /// <summary>Set by the code that shows the global back button. Without, only entries that ignore the button can be left backwards.</summary>
    public static GetBackBtnStateDelegate? EnabledBackBtn
    {
        get => State.EnabledBackBtn;
        set => State.EnabledBackBtn = value;
    }

    public static Action? OnBeforeMove
    {
        get => State.OnBeforeMove;
        set => State.OnBeforeMove = value;
    }

    /// <summary>The history, the oldest first.</summary>
    public static IEnumerable<IJOVUILayer> Scenes => History.Select(static entry => entry.SceneRef);

    private static Navigation State => Navigation.Instance;
    private static SceneHistory History => State.History;

    public static bool MoveNext(
        StageEnum sceneType, StageContext? stageContext = null, Action? overridenOpenHandler = null, Action? overridenCloseHandler = null,
        bool ignoreGlobalBackBtnVisibility = false, bool dontOmit = false, bool groupedWithPrev = false) =>
        MoveNext(GameStageContainer.GetScene(sceneType), stageContext, overridenOpenHandler, overridenCloseHandler,
            ignoreGlobalBackBtnVisibility, dontOmit, groupedWithPrev);

    /// <summary>Enters a stage, or records a screen that is about to open itself. Refused while the history itself reopens that screen.</summary>
    /// <param name="dontOmit">Keeps an earlier entry of the same layer; else that is dropped with all above it.</param>
    public static bool MoveNext(
        IJOVUILayer? scene, StageContext? stageContext = null, Action? overridenOpenHandler = null, Action? overridenCloseHandler = null,
        bool ignoreGlobalBackBtnVisibility = false, bool dontOmit = false, bool groupedWithPrev = false)
    {
        if (State.IsLocked || scene == null)
            return false;
        using var locked = Lock();
        if (!dontOmit && History.FindLastIndex(entry => entry.SceneRef == scene) is >= 0 and var held)
            History.CloseThenPop(held - 1);
        var next = new HistoryMeta(scene)
        {
            SceneParams = stageContext,
            GroupedWithPrev = groupedWithPrev && History.Count > 0,
            IgnoreGlobalBackBtnVisibility = ignoreGlobalBackBtnVisibility,
            OpenImplHandler = overridenOpenHandler,
            CloseImplHandler = overridenCloseHandler,
        };
        var hasMoved = Move(History.PeekLast(), next, EMoveState.kForward);
        EnsureExistenceBaseStageBefore(next.StageType);
        History.Add(next);
        return hasMoved;
    }

    /// <summary>Closes the last popup, or else goes one step back.</summary>
    public static EMoveBackResult MoveBack()
    {
        if (State.OpenedPopups.Count > 0)
            return During(EMoveState.kClosingPopup, CloseLastPopup) ? EMoveBackResult.kClosedPopup : EMoveBackResult.kCannotClosePopup;
        if (State.IsLocked)
            return EMoveBackResult.kAleadyInTransition;
        if (GameStageContainer.Instance.CurrentStageComponent?.NetworkUIView?.DisplayingUIType is kReconnectConfirmation or kSessionInvalidation)
            return EMoveBackResult.kStoppedByNetworkUI;
        if (History.Count < 2 || History.PeekLast() is not { StageType: not BaseStageCannotMoveback } top || top == History[0])
            return EMoveBackResult.kCannotGoBackFurther;
        if (top.IgnoreGlobalBackBtnVisibility)
            return StepBack();
        if (EnabledBackBtn == null || !EnabledBackBtn(out var behaviour))
            return EMoveBackResult.kTemporarilyDisabledBackFeature;
        if (behaviour == null || MoveState == EMoveState.kBackwardPreMove)
            return StepBack();
        // The custom behaviour does its own checks and then calls this method again.
        MoveState = EMoveState.kBackwardPreMove;
        behaviour.SafeInvoke();
        Settle();
        return EMoveBackResult.kInBackwardPreMove;
    }

    /// <summary>Returns to the last entry of a stage and drops all above it. False when it isn't held, or is the last entry.</summary>
    /// <param name="stageContext">Replaces the arguments that it was entered with.</param>
    public static bool Rewind(StageEnum sceneType, StageContext? stageContext = null)
    {
        var index = History.IndexOf(sceneType);
        if (index < 0 || index == History.Count - 1)
            return false;
        var target = History[index];
        MoveState = EMoveState.kBackward;
        if (index < History.LastStage)
            History.CloseThenPop(History.LastStage);
        var from = History.PopLast()[0];
        History.CloseThenPop(index);
        target.SceneParams = stageContext ?? target.SceneParams;
        return Move(from, target, EMoveState.kBackward);
    }

    /// <summary>Keeps the state that the current screen is to be reopened in. Refused on the way back.</summary>
    public static bool ReplaceCurrentSceneParams(StageContext? context)
    {
        if (MoveState is EMoveState.kBackward or EMoveState.kBackwardPreMove || History.PeekLast() is not { } top)
            return false;
        top.SceneParams = context;
        return true;
    }

    public static IJOVUILayer? GetLastScene() => History.LastOrDefault()?.SceneRef;

    public static bool IsInHistory(IJOVUILayer? scene) => History.Exists(entry => entry.SceneRef == scene);

    public static bool IsInHistory(StageEnum stageType) => History.IndexOf(stageType) >= 0;

    public static bool IsInHistory<T>() where T : IJOVUILayer => History.Exists(static entry => entry.SceneRef is T);

    public static bool RemoveHistoryTail(IJOVUILayer scene)
    {
        if (GetLastScene() != scene)
            return false;
        History.RemoveAt(History.Count - 1);
        return true;
    }

    private static EMoveBackResult StepBack()
    {
        using var locked = Lock();
        var popped = History.PopLast();
        var hasMoved = false;
        try
        {
            hasMoved = Move(popped[0], History.PeekLast()!, EMoveState.kBackward);
        }
        finally
        {
            if (!hasMoved)
                History.AddRange(popped);
        }
        return hasMoved ? EMoveBackResult.kSucceeded : EMoveBackResult.kFailedTransition;
    }

    /// <summary>A room or match that is joined straight from the login still has a lobby to return to.</summary>
    private static void EnsureExistenceBaseStageBefore(StageEnum stage)
    {
        var needsLobby = stage is StageEnum.kMatchingRoom or StageEnum.kCustomMatchingRoom or StageEnum.kSurvivalMatchingRoom
            or StageEnum.kScoringMatchingRoom or StageEnum.kGuideMatchingRoom or StageEnum.kGamePlay or StageEnum.kTutorial or StageEnum.kTrainingGround;
        if (!needsLobby || IsInHistory(BaseStageCannotMoveback))
            return;
        if (!IsInHistory(StageEnum.kLogin))
            Append(StageEnum.kLogin);
        Append(BaseStageCannotMoveback);
        if (stage == StageEnum.kGamePlay && DataManager.Match.CustomData.Data.Value.Type == GameType.GT_CUSTOM)
            Append(StageEnum.kCustomMatchingRoom);

        static void Append(StageEnum beneath)
        {
            if (GameStageContainer.GetScene(beneath) is { } scene)
                History.Add(new HistoryMeta(scene));
        }
    }

    private static IDisposable Lock()
    {
        var state = State;
        state.IsLocked = true;
        return R3.Disposable.Create(state, static locked => locked.IsLocked = false);
    }

    private sealed class Navigation : Singleton<Navigation>
    {
        public SceneHistory History { get; } = [];
        public List<IClosePopup> OpenedPopups { get; } = [];
        public Queue<Action> WaitingChanges { get; } = [];
        public EMoveState MoveState { get; set; }
        public bool IsLocked { get; set; }
        public GetBackBtnStateDelegate? EnabledBackBtn { get; set; }
        public Action? OnBeforeMove { get; set; }
    }
}
