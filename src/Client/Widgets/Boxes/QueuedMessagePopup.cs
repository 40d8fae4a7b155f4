using System.Collections;
using Kiv.Engine.Drawing;

namespace Kiv.Client.Widgets;

/// <summary>
/// Shows short notices one after another, each for its set time or until the next one is waiting. If none is waiting, a notice stays a
/// little longer, so that the player can read all of it. The player can already use the screen below during that time.
/// </summary>
public abstract class QueuedMessagePopup<TSelf> : JOVSingleton<TSelf>, ISharedMessageBox where TSelf : QueuedMessagePopup<TSelf>, new()
{
    private const float Pause = 0.1f, TimeToNotice = 0.5f, LettersPerSecond = 20;

    private readonly Queue<Notice> _tasks = [];
    private readonly HashSet<int> _taskIDsNotCompleted = [];
    private Routine? _running;
    private int _lastTaskID;

    public bool IsTaskEnded(int taskID) => !_taskIDsNotCompleted.Contains(taskID);

    public IEnumerator WaitForTask(int taskID)
    {
        while (!IsTaskEnded(taskID))
            yield return null;
    }

    /// <summary>A notice that is already visible stays until its end.</summary>
    public void Flush()
    {
        _taskIDsNotCompleted.Clear();
        _tasks.Clear();
    }

    public void Terminate()
    {
        Flush();
        _running?.Stop();
        _running = null;
    }

    protected override void OnCreate() => SharedMessageBox.Register(this);

    protected int Enqueue(UISlotType slot, string message, string? subMessage, float duration, bool isGuaranteed, Sprite? picture = null)
    {
        _tasks.Enqueue(new Notice(++_lastTaskID, slot, message, subMessage, duration, isGuaranteed, picture));
        _taskIDsNotCompleted.Add(_lastTaskID);
        SharedMessageBox.OnMessage();
        if (_running is not { IsDone: false })
            _running = StartRoutine(ShowAll());
        return _lastTaskID;
    }

    private IEnumerator ShowAll()
    {
        // Waits for a frame. If several notices arrive in the same frame, only the last one is then shown.
        yield return null;
        while (_tasks.TryDequeue(out var notice))
        {
            var view = KivUIs.Instance.GetProxyBySlotType<ProxyData_MessageBox>(notice.Slot);
            view?.Set(notice.Message, notice.SubMessage, notice.Picture);
            KivUIs.Instance.ActivateSlot(notice.Slot);
            for (var left = notice.Duration; left > 0 && (_tasks.Count == 0 || notice.IsGuaranteed); left -= Host.Clock.UnscaledDelta)
                yield return null;
            _taskIDsNotCompleted.Remove(notice.ID);
            KivUIs.Instance.GetSlotFromAllBones(notice.Slot)?.LetTouchesThrough();
            for (var left = notice.TimeToRead - notice.Duration; left > 0 && _tasks.Count == 0; left -= Host.Clock.UnscaledDelta)
                yield return null;
            KivUIs.Instance.InactivateSlot(notice.Slot);
            yield return Wait.RealSeconds(Pause);
        }
    }

    private sealed record Notice(int ID, UISlotType Slot, string Message, string? SubMessage, float Duration, bool IsGuaranteed, Sprite? Picture)
    {
        /// <summary>
        /// The time in seconds that a player needs to read the notice. Korean and Chinese characters count as two letters.
        /// </summary>
        public float TimeToRead => TimeToNotice + (Message + SubMessage).Sum(static letter => letter >= '\u1100' ? 2 : 1) / LettersPerSecond;
    }
}

public sealed class Shared1LineMessagePopup : QueuedMessagePopup<Shared1LineMessagePopup>
{
    public int AddTask(string message, float duration, bool isModal = true, bool needToBeGuaranteed = false) =>
        AddTask(message, null, duration, isModal, needToBeGuaranteed);

    /// <param name="isModal">Whether the notice blocks the screen below.</param>
    /// <param name="needToBeGuaranteed">Whether the notice stays for its full time even if others are waiting.</param>
    public int AddTask(string message, string? subMessage, float duration, bool isModal = true, bool needToBeGuaranteed = false) =>
        Enqueue(isModal ? UISlotType.kGlobal_MessageBox : UISlotType.kGlobal_MessageBox_NotModal, message, subMessage, duration, needToBeGuaranteed);
}

/// <summary>Announces an add-on of the Monster Mode, with its picture, in the middle of the upper edge.</summary>
public sealed class SharedMMAddOnMessagePopup : QueuedMessagePopup<SharedMMAddOnMessagePopup>
{
    public int AddTask(string message, string? subMessage, float duration, Sprite? picture) =>
        Enqueue(UISlotType.kMMIngame_AddOnSplash, message, subMessage, duration, isGuaranteed: false, picture);
}

public class ProxyData_MessageBox : ProxyData
{
    public readonly StringField Message = new(), SubMessage = new();
    public readonly BoolField SubMessageActive = new();
    public readonly SpriteField ProgressImage = new(), Picture = new();

    public void Set(string message, string? subMessage, Sprite? picture = null)
    {
        Picture.Value = picture;
        Message.Value = message;
        SubMessage.Value = subMessage;
        SubMessageActive.Value = !string.IsNullOrEmpty(subMessage);
    }
}
