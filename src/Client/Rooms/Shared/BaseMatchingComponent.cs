using Kiv.Client.Widgets;

namespace Kiv.Client.Rooms;

/// <summary>One area of a room's screen. It keeps no copy of the room's state, and redraws from the model after every change.</summary>
public abstract class BaseMatchingComponent
{
    /// <summary>From this second of the countdown on, the start is committed.</summary>
    public const int CONST_READY_CANCELABLE_COUNT = 3;

    protected static MatchDataContainer Room => DataManager.Match.CustomData.Data;
    protected static KivGameServerManager Server => KivGameServerManager.Instance;
    protected static bool IsLocked => MatchingUILock.Instance.IsLock;

    public static bool IsRunning(MatchData.StMatchCountDown countdown) => countdown.Type is CountDownType.CDT_READY or CountDownType.CDT_START;
    public static bool IsCommitted(MatchData.StMatchCountDown countdown) => IsRunning(countdown) && countdown.Count <= CONST_READY_CANCELABLE_COUNT;

    public virtual void Init() { }
    public virtual void OnStageUpdate() { }

    /// <summary>After the set-up, and once in each frame in which the room has changed.</summary>
    public virtual void OnRefresh(MatchDataContainer data) { }

    public virtual void OnCountDown(MatchData.StMatchCountDown countdown) { }
    public virtual void OnMatchStart() { }

    /// <summary>Called when the player becomes ready; closes what the player has open.</summary>
    public virtual void UILockEvent() { }

    public virtual void OnDestory() { }

    protected static void TellRefusal(ErrorCode result, float seconds, bool isModal = true) => Tell.Succeeded(result, seconds, isModal);
}

/// <summary>On while the player is ready, and may change nothing in the room.</summary>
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
