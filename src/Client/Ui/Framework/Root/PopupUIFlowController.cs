namespace Kiv.Client.Ui;

/// <summary>Opens reserved popups one after another: each that closes asks for the next.</summary>
/// <param name="chainOrder">Which one comes first. A popup that isn't listed comes before all others.</param>
public sealed class PopupUIFlowController(IEnumerable<UISlotType> chainOrder)
{
    private readonly List<UISlotType> _chainOrder = [.. chainOrder];
    private readonly List<(UISlotType SlotType, Action Open)> _tasks = [];
    private Action? _onFinished;
    private bool _suspended;

    /// <summary>The order for a stage, from the rows of the rule table. Names of slots that don't exist are passed over.</summary>
    public static PopupUIFlowController For(string stage, IEnumerable<(string StageEnum, string UISlotType)> rules) =>
        new(rules.Where(rule => rule.StageEnum == stage)
            .Select(static rule => Enum.TryParse<UISlotType>(rule.UISlotType, out var type) ? type : UISlotType.kUndefined)
            .Where(static type => type != UISlotType.kUndefined));

    public bool InOperation { get; private set; }

    /// <summary>Nothing more opens until this is cleared, or <see cref="OpenFirst"/> is called by force.</summary>
    public bool Suspended
    {
        get => _suspended;
        set
        {
            _suspended = value;
            InOperation &= !value;
        }
    }

    /// <summary>False when the popup is reserved already.</summary>
    /// <param name="openHandler">By default the slot is shown.</param>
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
        if (forceOffSuspended)
            _suspended = false;
        if (InOperation || _suspended)
            return false;
        InOperation = true;
        return OpenNext();
    }

    /// <summary>False when nothing opened: the queue is suspended, or empty and so finished.</summary>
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

    /// <summary>Called once, when the queue has run empty.</summary>
    public void AttachFinishedCallback(Action onFinished) => _onFinished = onFinished;
}
