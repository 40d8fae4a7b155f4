using Kiv.Client.Ui;
using Kiv.Common;
using Kiv.Engine.Scene;
using Kiv.Tables.Texts;

namespace Kiv.Journeys.Driving;

// A journey runs the same frames with and without drawing. So a fault that appears in one case also appears in the other.
public partial class Driver
{
    private const int FramesToOpen = 30;

    // The first frame that is drawn becomes the backdrop of a popup, so the picture is taken from a later one.
    private const int FramesToDraw = 3;

    private readonly HashSet<UISlotType> _openedSlots = [];

    // The slots on the screen that the journey's own code has opened, and those that were opened from them.
    private readonly HashSet<UISlotType> _openedByCode = [];
    private HashSet<UISlotType> _shownBefore = [];
    private bool _isInFrame;
    private KivUIs? _watchedInterface;
    private string? _dueShot;
    private int _framesToShot;
    private bool _isShotAsked;

    /// <summary>All slots that journeys of this process have shown.</summary>
    public static HashSet<UISlotType> EverOpened { get; } = [];

    /// <summary>
    /// The slots that the whole program has opened by itself or after a click. Slots don't count if the
    /// journey's code had opened something on the screen.
    /// </summary>
    public static HashSet<UISlotType> EverReached { get; } = [];

    /// <summary>Whether each screen and popup gets a picture when it first opens. The player waits half a second for it.</summary>
    public bool ShootsNewScreens { get; set; } = true;

    public IEnumerable<UISlot> ShownSlots => KivUIs.Exists ? KivUIs.Instance.ActivatedSlots.Select(static pair => pair.Value) : [];

    public bool IsShown(UISlotType slot) => ShownSlots.Any(shown => shown.SlotType == slot);

    /// <summary>Waits until the slot is shown.</summary>
    public void See(UISlotType slot, float atMost = 30) => Until(() => IsShown(slot), atMost, slot.ToString());

    /// <summary>Takes a picture in a tour, and reports what looks wrong in it.</summary>
    public void Shot(string name)
    {
        // If a screen is just opening, this picture replaces the one that it would get.
        (_dueShot, _framesToShot, _isShotAsked) = (name, Math.Max(_framesToShot, FramesToDraw), true);
        Settle();
    }

    /// <summary>Waits until a new screen has finished its entrance.</summary>
    public void Settle()
    {
        while (_dueShot != null)
            Step(Frame);
    }

    private void RunFrameAndLook()
    {
        WatchInterface();
        var shot = _dueShot;
        if (shot != null)
            _framesToShot--;
        Host.Graphics.IsDrawing = shot != null && _framesToShot < FramesToDraw && _options.OnPicture != null && _options.WantsPicture(shot);
        _isInFrame = true;
        using (shot != null && _framesToShot == 0 ? Host.On(FramePhase.End, () => Take(shot)) : null)
            RunFrame(Host);
        _isInFrame = false;
        if (_framesToShot == 0)
            (_dueShot, _isShotAsked) = (null, false);
        NoteNewSlots();
    }

    /// <summary>Watches the interface's events, since some slots open and close between two frames of the driver.</summary>
    private void WatchInterface()
    {
        if (!KivUIs.Exists || _watchedInterface == KivUIs.Instance)
            return;
        _watchedInterface = KivUIs.Instance;
        _watchedInterface.OnUISlotsUpdated += NoteChange;
    }

    private void NoteChange()
    {
        var shown = ShownSlots.Select(static slot => slot.SlotType).ToHashSet();
        var opened = shown.Except(_shownBefore).ToList();
        _shownBefore = shown;
        EverOpened.UnionWith(opened);
        (_isInFrame && _isWholeProgram && _openedByCode.Count == 0 ? EverReached : _openedByCode).UnionWith(opened);
    }

    private void NoteNewSlots()
    {
        _openedByCode.RemoveWhere(slot => !IsShown(slot));
        foreach (var slot in ShownSlots)
        {
            if (!_openedSlots.Add(slot.SlotType))
                continue;
            EverOpened.Add(slot.SlotType);
            if (ShootsNewScreens && !_isShotAsked)
                (_dueShot, _framesToShot) = (slot.SlotType.ToString()[1..], FramesToOpen);
        }
    }

    private void Take(string name)
    {
        if (_options.WantsPicture(name))
            _options.OnPicture?.Invoke(name, Host.Graphics.Capture());
        JudgeReach();
        if (_options.OnFlaw is { } report)
            foreach (var slot in ShownSlots)
                foreach (var flaw in Looks.FindFlaws(slot.Object))
                    report($"{slot.SlotType}: {flaw}");
    }

    private void TakeLastPicture()
    {
        if (_options.OnPicture == null)
            return;
        (_dueShot, _framesToShot, _isShotAsked) = ("FAILED", FramesToDraw, true);
        while (_dueShot != null)
            RunFrameAndLook();
    }

    private void WatchLooks()
    {
        Debug.Written += NoteWarning;
        I18N.KeyMissed += NoteKey;
    }

    private void UnwatchLooks()
    {
        Debug.Written -= NoteWarning;
        I18N.KeyMissed -= NoteKey;
    }

    private void NoteWarning(LogKind kind, string message)
    {
        if (kind == LogKind.Warning && !_expectedErrors.Exists(message.Contains))
            _options.OnFlaw?.Invoke(message);
    }

    private void NoteKey(string key)
    {
        if (Looks.IsKey(key))
            _options.OnFlaw?.Invoke($"no text has the key {key}");
    }
}
