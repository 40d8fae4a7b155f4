using R3;

namespace Kiv.Client.Stages;

public static partial class UISceneManager
{
    /// <summary>True if a change of the stage is in the history but hasn't been carried out yet.</summary>
    public static bool IsChangingStage => State.WaitingChanges.Count > 0;

    /// <summary>
    /// Waits until <paramref name="waitFor"/> returns false, and then runs the action. This happens at the end of a frame, at the earliest
    /// in the current one.
    /// </summary>
    public static IDisposable WaitThenRun(Func<bool> waitFor, Action runIt)
    {
        var ticks = new SingleAssignmentDisposable();
        ticks.Disposable = Host.Current.On(FramePhase.LateStreams, () =>
        {
            if (waitFor())
                return;
            ticks.Dispose();
            runIt();
        });
        return ticks;
    }

    /// <summary>
    /// Carries out the waiting changes of the stage in their order. A change that is requested meanwhile waits for the next frame.
    /// </summary>
    internal static void RunWaitingChanges()
    {
        var changes = State.WaitingChanges;
        for (var left = changes.Count; left > 0 && changes.Count > 0; left--)
        {
            if (GameStageContainer.Instance.CurrentStageComponent is { IsPendingFinalizeTask: true })
                return;
            changes.Dequeue().SafeInvoke();
            Settle();
        }
    }

    private static bool Move(HistoryMeta? from, HistoryMeta to, EMoveState direction)
    {
        OnBeforeMove.SafeInvoke();
        var isBackward = direction == EMoveState.kBackward;
        return During(direction, () =>
        {
            if (from?.Close() == false)
                return false;
            if (to.Stage is not { } stage)
            {
                // Only a step back opens the screen here. On the way forward, the screen opens itself.
                if (isBackward)
                    MoveBackToScreen(from!, to);
            }
            else if (isBackward && from!.Stage == null)
            {
                stage.OnEnterBackward();
                stage.OnReturnFromImpl();
            }
            else
            {
                ChangeStage(stage, to.SceneParams, isBackward);
            }
            return true;
        });
    }

    private static void MoveBackToScreen(HistoryMeta from, HistoryMeta to)
    {
        if (from.Stage == null || History.FindLast(entry => entry.Stage != null && entry.Stage != from.Stage) is not { Stage: { } host } earlier)
        {
            to.Reopen();
            return;
        }
        host.PreloadStage(earlier.SceneParams);
        State.WaitingChanges.Enqueue(() =>
        {
            using var locked = Lock();
            GameStageContainer.Instance.Change(host, earlier.SceneParams);
            // Another move may have removed the screen from the history meanwhile.
            if (History.PeekLast() == to)
                to.Reopen();
        });
    }

    private static void ChangeStage(GameStage stage, StageContext? context, bool isBackward)
    {
        if (stage.MyStage == StageEnum.kLaunch)
        {
            // The session has ended. Remove everything that waits for its replies, which would never arrive or only after the next login.
            State.WaitingChanges.Clear();
            GameStageContainer.Instance.CurrentStageComponent?.FlushFinalizeTask();
        }
        stage.PreloadStage(context);
        State.WaitingChanges.Enqueue(() =>
        {
            GameStageContainer.Instance.Change(stage, context);
            if (isBackward)
                stage.OnEnterBackward();
        });
    }

    private static bool During(EMoveState state, Func<bool> work)
    {
        MoveState = state;
        try
        {
            return work();
        }
        finally
        {
            Settle();
        }
    }

    /// <summary>Ends the current move, unless a change of the stage is still waiting.</summary>
    private static void Settle()
    {
        if (State.WaitingChanges.Count == 0 || MoveState is EMoveState.kBackwardPreMove or EMoveState.kClosingPopup)
            MoveState = EMoveState.kNotMoving;
    }
}
