using Kiv.Client.Widgets;

namespace Kiv.Client.Rooms;

/// <summary>A part of a room's screen. It stores nothing about the room, and is drawn again from the data after every change.</summary>
public abstract class BaseMatchingComponent
{
    /// <summary>From this second of the countdown on, the start can't be cancelled.</summary>
    public const int CONST_READY_CANCELABLE_COUNT = 3;

    protected static MatchDataContainer Room => DataManager.Match.CustomData.Data;
    protected static KivGameServerManager Server => KivGameServerManager.Instance;
    protected static bool IsLocked => MatchingUILock.Instance.IsLock;
    protected static bool IsReady => Room.MySlot?.State.Ready == true;

    public static bool IsRunning(MatchData.StMatchCountDown countdown) => countdown.Type is CountDownType.CDT_READY or CountDownType.CDT_START;
    public static bool IsCommitted(MatchData.StMatchCountDown countdown) => IsRunning(countdown) && countdown.Count <= CONST_READY_CANCELABLE_COUNT;

    public virtual void Init() { }
    public virtual void OnStageUpdate() { }

    /// <summary>Called after the set-up, and then once in each frame in which the room has changed.</summary>
    public virtual void OnRefresh(MatchDataContainer data) { }

    public virtual void OnCountDown(MatchData.StMatchCountDown countdown) { }
    public virtual void OnMatchStart() { }

    /// <summary>Called when the player becomes ready. Closes everything that the player has open.</summary>
    public virtual void UILockEvent() { }

    public virtual void OnDestory() { }

    protected static void TellRefusal(ErrorCode result, float seconds, bool isModal = true) => Tell.Succeeded(result, seconds, isModal);
}

/// <summary>Locks the room's controls while the player is ready, because they can't change anything then.</summary>
public sealed class MatchingUILock : Singleton<MatchingUILock>
{
    public bool IsLock { get; private set; }
    public Action? LockEvent { get; set; }

    public void SetLock(bool isLock)
    {
        IsLock = isLock;
        if (isLock)
            LockEvent.SafeInvoke();
    }
}
