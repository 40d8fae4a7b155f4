using System.Numerics;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;

namespace Kiv.Engine.Ui;

/// <summary>Sends input to the controls: pointers to what lies under them, keys to what is selected.</summary>
public sealed class EventSystem : Component
{
    /// <summary>Canvas units a pointer may move before its press becomes a drag.</summary>
    public const float DragThreshold = 6;

    /// <summary>In seconds. A click that is answered later than this would surprise.</summary>
    private const double LongestInterruption = 2;

    /// <summary>In seconds: about what a hand needs to stop.</summary>
    private const double TimeToNotice = 0.4;

    private readonly Dictionary<int, PointerEvent> _pointers = [];
    private readonly List<Graphic> _hits = [];
    private readonly Navigation _navigation;
    private SceneObject? _selected;
    private SceneObject? _pointedAt;
    private IDisposable? _input;
    private long _ignoredFrame = -1;
    private long _clickedFrame = -1;
    private long _submittedFrame = -1;
    private double _heldBackUntil;
    private (SceneObject Control, Vector2 Position, double Until)? _interrupted;

    public EventSystem() => _navigation = new Navigation(this);

    public static EventSystem? Current { get; private set; }

    /// <summary>The control that keys go to, or null.</summary>
    public SceneObject? Selected => _selected.IsAlive() && _selected.IsActive ? _selected : null;

    /// <summary>Whether the selection was last moved by keys or a game pad: only then a focus ring helps.</summary>
    public bool ShowsFocus { get; internal set; }

    /// <summary>Whether keys and game pads move between the controls. Switch it off while they steer something else, such as a character.</summary>
    public bool UsesKeys { get; set; } = true;

    /// <summary>
    /// What covers the screen now will be gone in a moment. Typing goes on under it, and a click that it came into the middle of is answered after it.
    /// </summary>
    public bool IsBrieflyCovered { get; set; }

    /// <summary>Whether Escape uses the button that is marked as the way back. Switch it off where something else answers that key.</summary>
    public bool UsesCancelButtons { get; set; } = true;

    /// <summary>Whether a control took the last Escape, as a text field does to end the typing.</summary>
    public bool WasCancelTaken { get; internal set; }

    /// <summary>This Escape has been answered, and its release must do nothing more.</summary>
    public void TakeCancel() => WasCancelTaken = true;

    /// <summary>The control whose click, or Enter, is being answered right now.</summary>
    public SceneObject? Used { get; private set; }

    /// <summary>Whether it is used by Enter or a game pad. The key may be up again already: a slow frame brings both at once.</summary>
    public bool IsUsedByKey { get; private set; }

    /// <summary>Whether a key or game pad has used a control in this frame, and the press is spent.</summary>
    public bool WasUsedByKey => Host.Clock.Frame == _submittedFrame;

    /// <summary>Whether Enter or the lower button of a game pad is down.</summary>
    public bool IsSubmitHeld => Navigation.IsSubmitHeld(Host.Input);

    /// <summary>Whether the selection is only what was clicked last, with no ring around it.</summary>
    internal bool IsSelectedByPointer => !ShowsFocus && _selected == _pointedAt;

    /// <summary>Raised before anything else sees a press.</summary>
    public event Action<PointerEvent>? Pressing;

    /// <summary>
    /// A slow frame brings several clicks at once. All but the first were aimed at a screen that may be about to go, or to wait for the server.
    /// </summary>
    private bool IsIgnored => Host.Clock.Frame == _ignoredFrame || Host.Clock.Frame == _clickedFrame || IsHeldBack;

    /// <summary>Whether presses reach no control for the moment. Typing goes on.</summary>
    public bool IsHeldBack => Host.Clock.UnscaledTime < _heldBackUntil;

    /// <summary>Presses and keys of the next frame reach no control.</summary>
    public void IgnoreNextFrame() => _ignoredFrame = Host.Clock.Frame + 1;

    /// <summary>For a question that comes unasked: a press that was aimed at what it covers must not answer it.</summary>
    public void HoldBack(double seconds = TimeToNotice) => _heldBackUntil = Host.Clock.UnscaledTime + seconds;

    /// <summary>Shows the focus on the default control of a window that opens in the middle of play. Arrows that are still held don't move it.</summary>
    public void FocusDefault() => _navigation.Restart();

    /// <summary>The focus begins anew, at the default control of what comes next.</summary>
    public void ForgetFocus() => _navigation.Forget();

    /// <summary>The focus begins anew in a window that stays open for the next question.</summary>
    public void ForgetFocusIn(SceneObject window) => _navigation.Forget(window);

    /// <summary>Takes the focus from a choice that was made by keys to its next step. Escape leads back.</summary>
    public void LeadOn(SceneObject next) => _navigation.LeadOn(next);

    public void Select(SceneObject? control)
    {
        var old = _selected;
        if (old == control)
            return;
        _selected = control;
        if (old.IsAlive())
            Send<IDeselect>(old, static handler => handler.OnDeselect());
        if (control.IsAlive() && _selected == control)
            Send<ISelect>(control, static handler => handler.OnSelect());
    }

    /// <summary>The way back that nothing covers. The last one lies in front.</summary>
    public static Selectable? FindCancelButton() => FocusStop.Collect().FindLast(static stop => stop is { IsDisabled: false, Control.IsCancel: true })?.Control;

    /// <summary>No click follows a press that is under way on a control.</summary>
    public void DropClickOn(SceneObject control)
    {
        foreach (var pointer in _pointers.Values)
            pointer.CanClick &= pointer.Clicked != control;
    }

    /// <summary>All graphics under a place that take hits, the front one first.</summary>
    public void RaycastAll(Vector2 position, List<Graphic> hits) => Canvas.Raycast(position, hits);

    /// <summary>Gives an event to the nearest handler at or above an object and returns the object that took it.</summary>
    public static SceneObject? SendUp<T>(SceneObject? start, PointerEvent pointer, Action<T, PointerEvent> call) where T : class
    {
        var target = FindHandler<T>(start);
        if (target != null)
            Send(target, pointer, call);
        return target;
    }

    public static SceneObject? FindHandler<T>(SceneObject? start) where T : class
    {
        for (var at = start; at != null; at = at.Parent)
            foreach (var component in at.Components)
                if (component is T && component.IsActive)
                    return at;
        return null;
    }

    protected override void OnEnable()
    {
        Current = this;
        _input = Host.On(FramePhase.Input, Process);
    }

    protected override void OnDisable()
    {
        _input?.Dispose();
        if (Current == this)
            Current = null;
    }

    internal void Submit(SceneObject control)
    {
        (Used, IsUsedByKey, _submittedFrame) = (control, true, Host.Clock.Frame);
        Send<ISubmit>(control, static submit => submit.OnSubmit());
        (Used, IsUsedByKey) = (null, false);
    }

    private void Process()
    {
        var input = Host.Input;
        if (!IsBrieflyCovered)
            FinishInterruptedClick();
        // A press and a release may come in one frame, so events are followed one by one.
        for (var i = 0; i < input.Events.Count; i++)
            if (!IsIgnored || input.Events[i] is not (PointerButtonEvent { IsDown: true } or TouchEvent { Phase: TouchPhase.Began })
                || input.Events[i] is PointerButtonEvent press && IsStillMeant(press))
                Process(input.Events[i]);
        for (var i = 0; i < input.Touches.Count; i++)
            if (input.Touches[i].Phase == TouchPhase.Canceled && _pointers.GetValueOrDefault(input.Touches[i].Finger) is { } lost)
                Release(lost, isCanceled: true);
        // What a click has opened covers the control on which the mouse still rests.
        if (!IsBrieflyCovered && _pointers.GetValueOrDefault(0) is { Hovered.Count: > 0 } mouse)
            LookBelow(mouse);
        WasCancelTaken &= !input.WasPressed(Key.Escape) && (input.IsHeld(Key.Escape) || input.WasReleased(Key.Escape));
        if (!IsIgnored)
            _navigation.Process(input);
    }

    private void Process(InputEvent input)
    {
        switch (input)
        {
            case PointerMoveEvent move:
                Move(GetPointer(0), move.Position);
                break;
            case PointerButtonEvent { Button: PointerButton.Left, IsDown: true } button:
                Press(GetPointer(0), button.Position, button.Button);
                break;
            case PointerButtonEvent { Button: PointerButton.Left } button:
                Move(GetPointer(0), button.Position);
                Release(GetPointer(0), isCanceled: false);
                break;
            case WheelEvent wheel:
                var pointer = GetPointer(0);
                pointer.Scroll = wheel.Steps;
                Hover(pointer);
                SendUp<IScroll>(pointer.Hit, pointer, static (handler, at) => handler.OnScroll(at));
                break;
            case TouchEvent { Phase: TouchPhase.Began } touch:
                Press(GetPointer(touch.Finger), touch.Position, PointerButton.Left);
                break;
            case TouchEvent { Phase: TouchPhase.Moved } touch:
                Move(GetPointer(touch.Finger), touch.Position);
                break;
            case TouchEvent { Phase: TouchPhase.Ended or TouchPhase.Canceled } touch:
                var lifted = GetPointer(touch.Finger);
                Move(lifted, touch.Position);
                Release(lifted, touch.Phase == TouchPhase.Canceled);
                Leave(lifted);
                _pointers.Remove(touch.Finger);
                break;
        }
    }

    /// <summary>A text field that is there after the first click can be chosen by the next: that spends nothing, and letters may follow.</summary>
    private bool IsStillMeant(PointerButtonEvent press) =>
        Host.Clock.Frame == _clickedFrame && !IsHeldBack && FocusStop.GetHit(ToCanvas(press.Position))?.FindAbove<InputField>() != null;

    private PointerEvent GetPointer(int id) =>
        _pointers.TryGetValue(id, out var pointer) ? pointer : _pointers[id] = new PointerEvent { Id = id };

    private Vector2 ToCanvas(Vector2 pixel) => Host.Screen.ToCanvas(pixel) - Host.Screen.CanvasSize / 2;

    private void Press(PointerEvent pointer, Vector2 pixel, PointerButton button)
    {
        Move(pointer, pixel);
        ShowsFocus = InputField.WasInterrupted = false;
        (pointer.Button, pointer.PressPosition) = (button, pointer.Position);
        (pointer.IsDragging, pointer.CanClick) = (false, true);
        Pressing?.Invoke(pointer);
        // A touch stops a gliding list, even if another control in the list takes the press.
        for (var at = pointer.Hit; at != null; at = at.Parent)
            at.Get<ScrollRect>()?.Stop();
        Select(_pointedAt = FindHandler<ISelect>(pointer.Hit));
        pointer.Clicked = FindHandler<IPointerClick>(pointer.Hit);
        pointer.Dragged = FindHandler<IDrag>(pointer.Hit);
        pointer.Pressed = SendUp<IPointerDown>(pointer.Hit, pointer, static (handler, at) => handler.OnPointerDown(at)) ?? pointer.Clicked;
    }

    private void Move(PointerEvent pointer, Vector2 pixel)
    {
        var position = ToCanvas(pixel);
        (pointer.Delta, pointer.Position) = (position - pointer.Position, position);
        Hover(pointer);
        if (!pointer.Dragged.IsAlive() || pointer.Delta == Vector2.Zero)
            return;
        if (!pointer.IsDragging)
        {
            if (Vector2.Distance(pointer.Position, pointer.PressPosition) < DragThreshold)
                return;
            pointer.IsDragging = true;
            if (pointer.Pressed != pointer.Dragged)
            {
                // The press turned out to be meant for something behind, such as the list around a button.
                pointer.CanClick = false;
                LetGo(pointer);
            }
            Send<IBeginDrag>(pointer.Dragged, pointer, static (handler, at) => handler.OnBeginDrag(at));
        }
        if (pointer.Dragged.IsAlive())
            Send<IDrag>(pointer.Dragged, pointer, static (handler, at) => handler.OnDrag(at));
    }

    private void Release(PointerEvent pointer, bool isCanceled)
    {
        var clicked = pointer.Clicked;
        LetGo(pointer);
        if (!isCanceled && pointer.CanClick && clicked.IsAlive())
        {
            if (FindHandler<IPointerClick>(pointer.Hit) == clicked)
                Click(clicked, pointer);
            else if (IsBrieflyCovered)
                _interrupted = (clicked, pointer.Position, Host.Clock.UnscaledTime + LongestInterruption);
        }
        if (pointer.IsDragging && pointer.Dragged.IsAlive())
            Send<IEndDrag>(pointer.Dragged, pointer, static (handler, at) => handler.OnEndDrag(at));
        (pointer.Dragged, pointer.Clicked, pointer.IsDragging) = (null, null, false);
    }

    private void Click(SceneObject control, PointerEvent pointer)
    {
        _clickedFrame = Host.Clock.Frame;
        Used = control;
        Send<IPointerClick>(control, pointer, static (handler, at) => handler.OnPointerClick(at));
        Used = null;
    }

    private void FinishInterruptedClick()
    {
        if (_interrupted is not var (control, position, until))
            return;
        _interrupted = null;
        var pointer = new PointerEvent { Position = position, PressPosition = position };
        LookBelow(pointer);
        if (Host.Clock.UnscaledTime < until && control.IsAlive() && FindHandler<IPointerClick>(pointer.Hit) == control)
            Click(control, pointer);
    }

    private static void LetGo(PointerEvent pointer)
    {
        if (pointer.Pressed.IsAlive())
            Send<IPointerUp>(pointer.Pressed, pointer, static (handler, at) => handler.OnPointerUp(at));
        pointer.Pressed = null;
    }

    private void Hover(PointerEvent pointer)
    {
        LookBelow(pointer);
        for (var at = pointer.Hit; at != null; at = at.Parent)
        {
            if (pointer.Hovered.Contains(at))
                continue;
            pointer.Hovered.Add(at);
            Send<IPointerEnter>(at, pointer, static (handler, entered) => handler.OnPointerEnter(entered));
        }
    }

    /// <summary>Finds what the pointer would hit, and leaves what it no longer stands on.</summary>
    private void LookBelow(PointerEvent pointer)
    {
        _hits.Clear();
        RaycastAll(pointer.Position, _hits);
        pointer.Hit = _hits.Count > 0 ? _hits[0].Object : null;
        for (var i = pointer.Hovered.Count - 1; i >= 0; i--)
        {
            var old = pointer.Hovered[i];
            if (old.IsAlive() && pointer.Hit?.IsBelow(old) == true)
                continue;
            pointer.Hovered.RemoveAt(i);
            if (old.IsAlive())
                Send<IPointerExit>(old, pointer, static (handler, at) => handler.OnPointerExit(at));
        }
    }

    private static void Leave(PointerEvent pointer)
    {
        foreach (var old in pointer.Hovered)
            if (old.IsAlive())
                Send<IPointerExit>(old, pointer, static (handler, at) => handler.OnPointerExit(at));
        pointer.Hovered.Clear();
    }

    internal static void Send<T>(SceneObject target, PointerEvent pointer, Action<T, PointerEvent> call) where T : class
    {
        for (var i = 0; i < target.Components.Count; i++)
        {
            if (target.Components[i] is not T handler || !target.Components[i].IsActive)
                continue;
            try { call(handler, pointer); }
            catch (Exception error) { target.Host.Report(error); }
        }
    }

    internal static bool Send<T>(SceneObject target, Action<T> call) where T : class
    {
        var found = false;
        for (var i = 0; i < target.Components.Count; i++)
        {
            if (target.Components[i] is not T handler || target.Components[i].IsDestroyed)
                continue;
            found = true;
            try { call(handler); }
            catch (Exception error) { target.Host.Report(error); }
        }
        return found;
    }
}
