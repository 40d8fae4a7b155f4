using System.Numerics;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;

namespace Kiv.Engine.Ui;

/// <summary>Sends input to the controls. Pointer events go to the control under the pointer, and keys go to the selected control.</summary>
public sealed class EventSystem : Component
{
    /// <summary>The distance in canvas units after which a press becomes a drag.</summary>
    public const float DragThreshold = 6;

    /// <summary>The time in seconds after which an interrupted click is dropped. A later reaction would surprise the player.</summary>
    private const double LongestInterruption = 2;

    /// <summary>The distance in canvas units within which two presses count as presses at the same place.</summary>
    private const float SamePlace = 10;

    /// <summary>The time in seconds that a player needs to notice something new and stop pressing.</summary>
    public const double TimeToNotice = 0.4;

    private readonly Dictionary<int, PointerEvent> _pointers = [];
    private readonly HashSet<int> _fingersOnControls = [];
    private readonly List<Graphic> _hits = [];
    private readonly Navigation _navigation;
    private SceneObject? _selected;
    private SceneObject? _pointedAt;
    private IDisposable? _input;

    /// <summary>The place is null if a key or gamepad has pressed the control.</summary>
    private (double Time, SceneObject? Control, Vector2? Place) _lastUse = (double.NegativeInfinity, null, null);
    private (SceneObject Control, Vector2 Position, double Until)? _interrupted;

    public EventSystem() => _navigation = new Navigation(this);

    public static EventSystem? Current { get; private set; }

    /// <summary>The control that receives keys, or null.</summary>
    public SceneObject? Selected => _selected.IsAlive() && _selected.IsActive ? _selected : null;

    /// <summary>Whether the player last used the controls by keyboard or gamepad. Only then is the focus ring visible.</summary>
    public bool ShowsFocus { get; set; }

    /// <summary>Whether the player sees the focus on another control, which Enter would press.</summary>
    public bool ShowsFocusBeside(SceneObject control) => ShowsFocus && Selected is { } selected && selected != control;

    /// <summary>
    /// Whether keys and gamepads move the focus between controls. Set it to false while they control something else, such as a character.
    /// </summary>
    public bool UsesKeys { get; set; } = true;

    /// <summary>
    /// Whether something covers the screen only for a moment. The player can continue to type, and a click that was interrupted takes
    /// effect afterwards.
    /// </summary>
    public bool IsBrieflyCovered { get; set; }

    /// <summary>
    /// Whether Escape presses the button that is marked as the way back. Set it to false if something else handles this key.
    /// </summary>
    public bool UsesCancelButtons { get; set; } = true;

    /// <summary>Whether Tab moves the focus. Set it to false if something else handles this key. The arrows still move the focus then.</summary>
    public bool UsesTab { get; set; } = true;

    /// <summary>Whether a control has handled the last Escape. For example, a text field ends the input with it.</summary>
    public bool WasCancelTaken { get; internal set; }

    /// <summary>Marks the current Escape as handled, so that releasing the key has no further effect.</summary>
    public void TakeCancel() => WasCancelTaken = true;

    /// <summary>The control whose click handler is running now, or null.</summary>
    public SceneObject? Used { get; private set; }

    /// <summary>Whether a key or gamepad has already pressed a control in this frame. The same press must not do anything else.</summary>
    public bool WasUsedByKey => _lastUse.Place == null && _lastUse.Time == Host.Clock.UnscaledTime;

    /// <summary>Whether the player holds Enter or the lower button of a gamepad.</summary>
    public bool IsSubmitHeld => Navigation.IsSubmitHeld(Host.Input);

    /// <summary>Whether the selected control is just the one that was clicked last. No focus ring is shown then.</summary>
    internal bool IsSelectedByPointer => !ShowsFocus && _selected == _pointedAt;

    /// <summary>Whether the focus has come to the selected control by itself, for example because another screen has opened.</summary>
    public bool IsSelectedByItself => _selected != null && _selected == _navigation.Found;

    /// <summary>
    /// Raised before any control receives a press, but not for the second half of a double click that was meant for another control.
    /// </summary>
    public event Action<PointerEvent>? Pressing;

    /// <summary>Whether the screen of this object has only just opened. Presses there don't count yet.</summary>
    public bool IsNew(SceneObject target) => Host.Clock.UnscaledTime < FocusStop.GetScreen(target)?.OpenedAt + TimeToNotice;

    /// <summary>
    /// Returns whether a press on this control counts. It does if the player has had time to see the control. Of several presses in a slow
    /// frame, only the first one counts.
    /// </summary>
    /// <param name="isRepeat">Whether the press may be the second half of a double press, which was meant for what was there before.</param>
    internal bool Counts(SceneObject? control, bool isRepeat) =>
        !isRepeat && control != null && !IsNew(control) && Host.Clock.UnscaledTime > _lastUse.Time;

    /// <summary>
    /// Shows the focus on the default control of a window that opens during play, unless the player uses the mouse. Arrow keys that the
    /// player is still holding don't move it.
    /// </summary>
    public void FocusDefault() => _navigation.Restart();

    /// <summary>The focus starts again at the default control of the next screen.</summary>
    public void ForgetFocus() => _navigation.Forget();

    /// <summary>Returns an action that brings the focus back to the control that has it now, or to the one that has led away from it.</summary>
    public Action KeepFocus() => _navigation.Keep();

    /// <summary>The focus in this window starts again at the default control, for windows that stay open for another question.</summary>
    public void ForgetFocusIn(SceneObject window) => _navigation.Forget(window);

    /// <summary>After a choice by keyboard, moves the focus to the control for the next step. Escape moves it back.</summary>
    public void LeadOn(SceneObject next) => _navigation.LeadOn(next);

    /// <summary>Does the same with the first default control that is visible. Does nothing if there is none.</summary>
    public void LeadOn() => _navigation.LeadOn();

    /// <summary>
    /// Moves the focus to the control that a guide points to, unless the player uses the mouse. It returns there after a window.
    /// </summary>
    public void PointTo(SceneObject control)
    {
        if (Host.Input.Device == Device.Mouse)
            return;
        ShowsFocus = true;
        LeadOn(control);
        _navigation.Note(control);
    }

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

    /// <summary>Returns the frontmost button that is marked as the way back and isn't covered.</summary>
    public static Selectable? FindCancelButton() => FocusStop.Collect().FindLast(static stop => stop is { IsDisabled: false, Control.IsCancel: true })?.Control;

    /// <summary>Returns the button that Enter presses if the player has chosen no other one.</summary>
    public static Selectable? FindDefaultButton() => FocusStop.Collect().Find(static stop => stop is { IsDisabled: false, Control.IsDefault: true })?.Control;

    /// <summary>A press on this control that is in progress, or was interrupted, doesn't become a click.</summary>
    public void DropClickOn(SceneObject control)
    {
        foreach (var pointer in _pointers.Values)
            pointer.CanClick &= pointer.Clicked != control;
        if (_interrupted?.Control == control)
            _interrupted = null;
    }

    /// <summary>Whether the last press of this finger began on a control. The press may have hidden the control since.</summary>
    public bool HasPressedControl(int finger) => _fingersOnControls.Contains(finger);

    /// <summary>Finds all graphics at this position that can be hit, with the front one first.</summary>
    public void RaycastAll(Vector2 position, List<Graphic> hits) => Canvas.Raycast(position, hits);

    /// <summary>Sends an event to the nearest handler on the object or above, and returns the handler's object.</summary>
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
        NoteUse(control, place: null);
        Send<ISubmit>(control, static submit => submit.OnSubmit());
        Used = null;
    }

    private void NoteUse(SceneObject control, Vector2? place) =>
        (Used, _lastUse) = (control, (Host.Clock.UnscaledTime, control, place));

    private void Process()
    {
        var input = Host.Input;
        if (!IsBrieflyCovered)
            FinishInterruptedClick();
        NotePressedControls(input.Touches);
        // A press and its release can arrive in the same frame, so the events are processed one by one.
        for (var i = 0; i < input.Events.Count; i++)
            Process(input.Events[i]);
        for (var i = 0; i < input.Touches.Count; i++)
            if (input.Touches[i].Phase == TouchPhase.Canceled && _pointers.GetValueOrDefault(input.Touches[i].Finger) is { } lost)
                Release(lost, isCanceled: true);
        // After a click, a new window may cover the control under the mouse.
        if (!IsBrieflyCovered && _pointers.GetValueOrDefault(0) is { Hovered.Count: > 0 } mouse)
            LookBelow(mouse);
        WasCancelTaken &= !input.WasPressed(Key.Escape) && (input.IsHeld(Key.Escape) || input.WasReleased(Key.Escape));
        _navigation.Process(input);
    }

    private void NotePressedControls(IReadOnlyList<Touch> touches)
    {
        for (var i = 0; i < touches.Count; i++)
        {
            if (!touches[i].IsNew)
                continue;
            _hits.Clear();
            RaycastAll(ToCanvas(touches[i].StartPosition), _hits);
            if (_hits.Count > 0)
                _fingersOnControls.Add(touches[i].Finger);
            else
                _fingersOnControls.Remove(touches[i].Finger);
        }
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

    private PointerEvent GetPointer(int id) =>
        _pointers.TryGetValue(id, out var pointer) ? pointer : _pointers[id] = new PointerEvent { Id = id };

    private Vector2 ToCanvas(Vector2 pixel) => Host.Screen.ToCanvas(pixel) - Host.Screen.CanvasSize / 2;

    private void Press(PointerEvent pointer, Vector2 pixel, PointerButton button)
    {
        Move(pointer, pixel);
        ShowsFocus = InputField.WasInterrupted = false;
        _navigation.ForgetPlaces();
        pointer.Clicked = FindHandler<IPointerClick>(pointer.Hit);
        var isRepeat = Host.Clock.UnscaledTime < _lastUse.Time + TimeToNotice
            && pointer.Clicked != _lastUse.Control && _lastUse.Place is { } place && Vector2.Distance(pointer.Position, place) < SamePlace;
        pointer.CanClick = Counts(pointer.Clicked, isRepeat);
        (pointer.Button, pointer.PressPosition, pointer.IsDragging) = (button, pointer.Position, false);
        // The second half of a double click leaves the caret in a text field that the first half has opened.
        if (!isRepeat)
        {
            Pressing?.Invoke(pointer);
            Select(_pointedAt = FindHandler<ISelect>(pointer.Hit));
        }
        // A touch stops a list that is still moving, even if another control in the list receives the press.
        for (var at = pointer.Hit; at != null; at = at.Parent)
            at.Get<ScrollRect>()?.Stop();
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
                // The player is dragging something behind the button, such as the list that contains it.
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
            if (FindHandler<IPointerClick>(pointer.Hit) == clicked || HasScrolledAway(clicked, pointer))
                Click(clicked, pointer);
            else if (IsBrieflyCovered)
                _interrupted = (clicked, pointer.Position, Host.Clock.UnscaledTime + LongestInterruption);
        }
        if (pointer.IsDragging && pointer.Dragged.IsAlive())
            Send<IEndDrag>(pointer.Dragged, pointer, static (handler, at) => handler.OnEndDrag(at));
        (pointer.Dragged, pointer.Clicked, pointer.IsDragging) = (null, null, false);
    }

    /// <summary>Whether a list has moved the control away from under the resting pointer, as a chat does when a new line arrives.</summary>
    private static bool HasScrolledAway(SceneObject control, PointerEvent pointer) =>
        Vector2.Distance(pointer.Position, pointer.PressPosition) < DragThreshold
        && FindHandler<IScroll>(control) is { } list && list == FindHandler<IScroll>(pointer.Hit);

    private void Click(SceneObject control, PointerEvent pointer)
    {
        NoteUse(control, pointer.Position);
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

    /// <summary>Finds the object under the pointer, and ends the hovering of objects that are no longer there.</summary>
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
