using Kiv.Client.Ui;
using Kiv.Common;
using Kiv.Engine.Scene;
using Kiv.Engine.Ui;
using Kiv.Tables.Texts;

namespace Kiv.Journeys.Driving;

// Drawn or not, a journey runs the same frames: what fails in one way fails in the other.
public partial class Driver
{
    private const int FramesToOpen = 30;

    // A popup's backdrop takes the first frame that is drawn, so the picture is taken of a later one.
    private const int FramesToDraw = 3;

    private readonly HashSet<UISlotType> _openedSlots = [];

    // Those shown now that the journey's own code has opened, with what has come of them.
    private readonly HashSet<UISlotType> _openedByCode = [];
    private HashSet<UISlotType> _shownBefore = [];
    private bool _isInFrame;
    private KivUIs? _watchedInterface;
    private string? _dueShot;
    private int _framesToShot;
    private bool _isShotAsked;

    /// <summary>All slots that journeys of this process have shown.</summary>
    public static HashSet<UISlotType> EverOpened { get; } = [];

    /// <summary>Those of them that the whole program has opened by itself or after a click, with nothing on screen that a journey's code had opened.</summary>
    public static HashSet<UISlotType> EverReached { get; } = [];

    /// <summary>Whether each screen and popup gets a shot when it first opens, for which the player waits half a second.</summary>
    public bool ShootsNewScreens { get; set; } = true;

    public IEnumerable<UISlot> ShownSlots => KivUIs.Exists ? KivUIs.Instance.ActivatedSlots.Select(static pair => pair.Value) : [];

    public bool IsShown(UISlotType slot) => ShownSlots.Any(shown => shown.SlotType == slot);

    /// <summary>Waits until the slot is shown.</summary>
    public void See(UISlotType slot, float atMost = 30) => Until(() => IsShown(slot), atMost, slot.ToString());

    /// <summary>In a tour it leaves a picture, and reports what looks wrong in it.</summary>
    public void Shot(string name)
    {
        // It stands for the shot of a screen that is just opening.
        (_dueShot, _framesToShot, _isShotAsked) = (name, Math.Max(_framesToShot, FramesToDraw), true);
        Settle();
    }

    /// <summary>Lets a screen that has just come finish its entrance.</summary>
    public void Settle()
    {
        while (_dueShot != null || EventSystem.Current is { IsHeldBack: true })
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

    /// <summary>Some slots come and go between two frames of the driver.</summary>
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
