namespace Kiv.Client.Ui;

/// <summary>Opens reserved popups one after another. Each popup calls <see cref="OpenNext"/> when it closes.</summary>
/// <param name="chainOrder">The order of the popups. A popup that isn't listed comes before all others.</param>
public sealed class PopupUIFlowController(IEnumerable<UISlotType> chainOrder)
{
    private readonly List<UISlotType> _chainOrder = [.. chainOrder];
    private readonly List<(UISlotType SlotType, Action Open)> _tasks = [];
    private Action? _onFinished;
    private bool _suspended;

    /// <summary>
    /// Creates the controller for a stage, with the order from the table of rules. Ignores names of slots that don't exist.
    /// </summary>
    public static PopupUIFlowController For(string stage, IEnumerable<(string StageEnum, string UISlotType)> rules) =>
        new(rules.Where(rule => rule.StageEnum == stage)
            .Select(static rule => Enum.TryParse<UISlotType>(rule.UISlotType, out var type) ? type : UISlotType.kUndefined)
            .Where(static type => type != UISlotType.kUndefined));

    public bool InOperation { get; private set; }

    /// <summary>While this is true, no further popup opens. Set it to false, or force <see cref="OpenFirst"/>.</summary>
    public bool Suspended
    {
        get => _suspended;
        set
        {
            _suspended = value;
            InOperation &= !value;
        }
    }

    /// <summary>Returns false if the popup is already reserved.</summary>
    /// <param name="openHandler">Opens the popup. The default shows its slot.</param>
    public bool Reserve(UISlotType slotType, Action? openHandler = null)
    {
        if (_tasks.Exists(task => task.SlotType == slotType))
            return false;
        var place = _chainOrder.IndexOf(slotType);
        var index = _tasks.FindIndex(task => _chainOrder.IndexOf(task.SlotType) > place);
        _tasks.Insert(index < 0 ? _tasks.Count : index, (slotType, openHandler ?? (() => KivUIs.Instance.ActivateSlot(slotType))));
        return true;
    }

    public bool OpenFirst(bool forceOffSuspended)
    {
        if (InOperation)
            return false;
        _suspended &= !forceOffSuspended;
        InOperation = true;
        return OpenNext();
    }

    /// <summary>Returns false if no popup opened, because the queue is suspended or empty. An empty queue is finished.</summary>
    public bool OpenNext()
    {
        if (_suspended)
            return false;
        if (_tasks.Count > 0)
        {
            var task = _tasks[0];
            _tasks.RemoveAt(0);
            task.Open.SafeInvoke();
            return true;
        }
        InOperation = false;
        _onFinished?.Invoke();
        _onFinished = null;
        return false;
    }

    public void FlushAll() => _tasks.Clear();

    /// <summary>The callback runs once, when the queue is empty.</summary>
    public void AttachFinishedCallback(Action onFinished) => _onFinished = onFinished;
}
