using static Kiv.Client.Stages.NetworkUIComponent.ENetworkUIType;

namespace Kiv.Client.Stages;

/// <summary>
/// Changes between stages and screens, and keeps the history of all of them. A change of the stage enters the history at once. It is
/// carried out at the end of the frame, or later if the current stage still has tasks to finish.
/// </summary>
public static partial class UISceneManager
{
    /// <summary>The stage in which the back key stops. The player can't go back further.</summary>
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

    /// <summary>
    /// Whether the player can use the back button now. If <paramref name="behaviour"/> is set, the button runs it instead of going back
    /// directly.
    /// </summary>
    public delegate bool GetBackBtnStateDelegate(out Action? behaviour);

    public static EMoveState MoveState
    {
        get => State.MoveState;
        private set => State.MoveState = value;
    }

    /// <summary>
    /// Set by the code that shows the back button. Without it, the player can go back only from entries that ignore the button.
    /// </summary>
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

    /// <summary>The stages and screens in the history, with the oldest first.</summary>
    public static IEnumerable<IJOVUILayer> Scenes => History.Select(static entry => entry.SceneRef);

    private static Navigation State => Navigation.Instance;
    private static SceneHistory History => State.History;

    public static bool MoveNext(
        StageEnum sceneType, StageContext? stageContext = null, Action? overridenOpenHandler = null, Action? overridenCloseHandler = null,
        bool ignoreGlobalBackBtnVisibility = false, bool dontOmit = false, bool groupedWithPrev = false) =>
        MoveNext(GameStageContainer.GetScene(sceneType), stageContext, overridenOpenHandler, overridenCloseHandler,
            ignoreGlobalBackBtnVisibility, dontOmit, groupedWithPrev);

    /// <summary>
    /// Enters a stage, or adds a screen to the history that is about to open itself. Does nothing while the history opens a screen on the
    /// way back.
    /// </summary>
    /// <param name="dontOmit">True keeps an earlier entry of the same stage or screen. False removes it together with all entries after
    /// it.</param>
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

    /// <summary>Closes the last popup. If none is open, goes back one step.</summary>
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
        // The button's own action checks whether the player may leave, and then calls this method again.
        MoveState = EMoveState.kBackwardPreMove;
        behaviour.SafeInvoke();
        Settle();
        return EMoveBackResult.kInBackwardPreMove;
    }

    /// <summary>
    /// Returns to the last entry of a stage and removes all entries after it. Returns false if the stage isn't in the history or is already
    /// the last entry.
    /// </summary>
    /// <param name="stageContext">Replaces the arguments with which the stage was entered; null keeps them.</param>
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

    /// <summary>Goes back from a stage that has ended, to where the player came from. Does nothing if they have already left it.</summary>
    public static void Leave(StageEnum stage)
    {
        var last = History.LastStage;
        if (last < 1 || History[last].StageType != stage)
            return;
        History.CloseThenPop(last);
        StepBack();
    }

    /// <summary>
    /// Stores the arguments with which the current screen opens again when the player comes back. Returns false on the way back.
    /// </summary>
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

    /// <summary>
    /// Adds the lobby to the history if the player joins a room or match directly after the login, so that they can return to it.
    /// </summary>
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
        public List<IClosePopup> PopupsOfTutorial { get; } = [];
        public Queue<Action> WaitingChanges { get; } = [];
        public EMoveState MoveState { get; set; }
        public bool IsLocked { get; set; }
        public GetBackBtnStateDelegate? EnabledBackBtn { get; set; }
        public Action? OnBeforeMove { get; set; }
    }
}
