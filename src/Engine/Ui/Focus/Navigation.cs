using System.Numerics;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;

namespace Kiv.Engine.Ui;

/// <summary>Moves the focus by keyboard and gamepad. It can go to every control that the mouse could reach.</summary>
internal sealed class Navigation(EventSystem events)
{
    private const float FirstRepeat = 0.4f;
    private const float NextRepeat = 0.11f;
    private const float StickThreshold = 0.55f;
    private const float SeekInterval = 0.1f;
    private const float ScrollStep = 30;

    /// <summary>
    /// The longest distance of one step, as a part of the visible area. It is more than a half, because a list of pages would otherwise
    /// snap back.
    /// </summary>
    private const float LongestScroll = 0.55f;

    private readonly FocusMemory _memory = new();
    private readonly FocusTrail _trail = new();
    private Vector2 _heldDirection;
    private double _nextRepeat;
    private bool _awaitsRelease;
    private double _nextSeek;
    private double _submittedAt = double.NegativeInfinity;

    /// <summary>The last time at which the keyboard on the screen was open. Null if that was more than a moment ago.</summary>
    private double? _wroteAt;

    /// <summary>
    /// The control that was selected automatically, or null if the player has selected one. It may change, because a screen's controls
    /// don't all appear at once.
    /// </summary>
    private SceneObject? _found;

    /// <summary>The control that the player has chosen, while the focus is on the control for the next step.</summary>
    private SceneObject? _choice;

    /// <summary>The screen that was open when the player moved the focus.</summary>
    private Canvas? _page;

    /// <summary>
    /// The text field in which the player types with real keys. With the on-screen keyboard, the focus moves between its keys instead.
    /// </summary>
    private static InputField? Typing => InputField.Focused is { UsesScreenKeys: false } typing ? typing : null;

    private double Now => events.Host.Clock.UnscaledTime;

    /// <summary>
    /// Whether the keyboard on the screen has only just closed. If a window has closed it, the player may still press arrows and the button
    /// for the next letters.
    /// </summary>
    private bool MayStillWrite => Now < _wroteAt + InputField.TimeToRead;

    /// <inheritdoc cref="_found"/>
    public SceneObject? Found => _found;

    public static bool IsSubmitHeld(InputState input) =>
        input.IsHeld(Key.Return) || input.IsHeld(Key.KeypadEnter) || input.Pads.Any(static pad => pad.IsHeld(PadButton.South));

    public void Forget()
    {
        events.Select(null);
        _memory.Clear();
    }

    public Action Keep()
    {
        var recall = _memory.Keep();
        return () =>
        {
            events.Select(null);
            recall();
        };
    }

    public void Forget(SceneObject window)
    {
        // The focused control may be hidden for the moment, and would have the focus again as soon as the window appears.
        if (events.Selected?.IsBelow(window) != false)
            events.Select(null);
        _memory.Forget(window);
    }

    /// <summary>After the player has used the mouse, the focus begins at the default control again, and Escape leaves the screen.</summary>
    public void ForgetPlaces()
    {
        _memory.Clear();
        _choice = null;
    }

    public void Restart()
    {
        InputField.Focused?.Interrupt();
        Forget();
        (events.ShowsFocus, _awaitsRelease) = (events.Host.Input.Device != Device.Mouse, true);
    }

    /// <summary>Lets the focus return to the control after a window has closed.</summary>
    public void Note(SceneObject control)
    {
        if (FocusStop.Of(control) is { } stop)
            _memory.Note(stop, FocusStop.Collect());
    }

    public void LeadOn(SceneObject next)
    {
        if (!events.ShowsFocus)
            return;
        // If the game has waited for the server after the choice, nothing is selected.
        var stops = FocusStop.Collect();
        var choice = events.Selected ?? _memory.Recall(stops)?.Object;
        (_choice, _found, _page) = (choice == _found ? null : choice, null, FocusMemory.FindPage(stops));
        events.Select(next);
    }

    public void LeadOn()
    {
        if (events.ShowsFocus && FindDefault(FocusStop.Collect()) is { } next)
            LeadOn(next.Object);
    }

    public void Process(InputState input)
    {
        if (!events.UsesKeys && InputField.Focused == null)
        {
            if (events.ShowsFocus)
                events.Select(null);
            // The player may be holding keys to move a character. Those keys must not move the focus in the next window.
            _awaitsRelease = true;
            // The player is playing again, so no later press is meant for the text that was interrupted.
            InputField.WasInterrupted = false;
            return;
        }
        if (InputField.Focused is { UsesScreenKeys: true })
            _wroteAt = Now;
        else if (_wroteAt != null && !MayStillWrite)
            (_wroteAt, InputField.WasInterrupted) = (null, false);
        if (InputField.Focused is { } writing && !events.IsBrieflyCovered && FocusStop.Of(writing.Object) == null)
        {
            writing.Interrupt();
            DropCoveredSelection();
        }
        _awaitsRelease &= GetDirection(input) != Vector2.Zero;
        // In a slow frame several presses can arrive at once, so they are processed one by one.
        for (var i = 0; i < input.Events.Count; i++)
            Answer(input.Events[i]);
        GoOn(GetDirection(input));
        if (events is { ShowsFocus: true, UsesKeys: true } && Typing == null && Now >= _nextSeek)
            KeepFocus();
    }

    private void Answer(InputEvent input)
    {
        switch (input)
        {
            case KeyEvent others when events.Host.Input.KeysOfOthers.Contains(others.Key):
                break;
            case KeyEvent { IsDown: true, IsRepeat: false, Key: Key.Tab } tab when events.UsesTab:
                Step(tab.WithShift ? -1 : 1);
                break;
            case KeyEvent { IsDown: true, IsRepeat: false, Key: Key.Home } when InputField.Focused == null:
                LeadOn();
                break;
            case KeyEvent { IsDown: true, IsRepeat: false } key when InputField.Focused?.Keeps(key.Key) != true:
                Answer(GetButton(key.Key), byPad: false);
                break;
            case PadButtonEvent { IsDown: true } pad:
                Answer(pad.Button, byPad: true);
                break;
            case TextEvent or CompositionEvent when InputField.Focused == null && events.ShowsFocus:
                events.Selected?.Get<InputField>()?.StartTyping();
                break;
        }
    }

    private void Answer(PadButton? button, bool byPad)
    {
        switch (button)
        {
            case PadButton.South:
                Submit(byPad);
                break;
            case PadButton.East:
                events.WasCancelTaken = Cancel();
                break;
            case PadButton.Left:
                Tap(-Vector2.UnitX);
                break;
            case PadButton.Right:
                Tap(Vector2.UnitX);
                break;
            case PadButton.Up:
                Tap(Vector2.UnitY);
                break;
            case PadButton.Down:
                Tap(-Vector2.UnitY);
                break;
        }
    }

    /// <summary>Returns the gamepad button that does the same as the key.</summary>
    private static PadButton? GetButton(Key key) => key switch
    {
        Key.Return or Key.KeypadEnter => PadButton.South,
        Key.Escape => PadButton.East,
        Key.Left => PadButton.Left,
        Key.Right => PadButton.Right,
        Key.Up => PadButton.Up,
        Key.Down => PadButton.Down,
        _ => null,
    };

    private void Tap(Vector2 direction)
    {
        if (_awaitsRelease || !events.UsesKeys)
            return;
        Move(direction);
        // Set after the move, because an arrow key that leaves a text field counts as held only from now on.
        (_heldDirection, _nextRepeat) = (GetDirection(events.Host.Input), Now + FirstRepeat);
    }

    /// <summary>
    /// Repeats the move while the player holds an arrow key. A move with the stick also starts here, because a stick has no press event.
    /// </summary>
    private void GoOn(Vector2 direction)
    {
        if (_awaitsRelease || direction == _heldDirection && (direction == Vector2.Zero || Now < _nextRepeat))
            return;
        _nextRepeat = Now + (direction == _heldDirection ? NextRepeat : FirstRepeat);
        _heldDirection = direction;
        if (direction != Vector2.Zero && events.UsesKeys)
            Move(direction);
    }

    private static Vector2 GetDirection(InputState input)
    {
        var withKeys = InputField.Focused == null;
        var x = IsDown(Key.Right) - IsDown(Key.Left);
        var y = IsDown(Key.Up) - IsDown(Key.Down);
        for (var i = 0; i < input.Pads.Count; i++)
        {
            var pad = input.Pads[i];
            x += (pad.IsDown(PadButton.Right) ? 1 : 0) - (pad.IsDown(PadButton.Left) ? 1 : 0);
            y += (pad.IsDown(PadButton.Up) ? 1 : 0) - (pad.IsDown(PadButton.Down) ? 1 : 0);
            if (Math.Abs(pad[PadAxis.LeftX]) > StickThreshold)
                x += Math.Sign(pad[PadAxis.LeftX]);
            if (Math.Abs(pad[PadAxis.LeftY]) > StickThreshold)
                y += Math.Sign(pad[PadAxis.LeftY]);
        }
        // Only one axis counts at a time. Up and down come first, because most lists are vertical.
        return y != 0 ? new Vector2(0, Math.Sign(y)) : new Vector2(Math.Sign(x), 0);

        int IsDown(Key key) => withKeys && input.IsDown(key) && !input.KeysOfOthers.Contains(key) ? 1 : 0;
    }

    /// <summary>
    /// Answers an arrow. A control that needs the arrow itself, such as a slider, gets it. Otherwise, the focus moves to where
    /// <see cref="FocusTrail"/> and <see cref="FocusMap"/> lead. If that is outside a list, the list first scrolls to its end.
    /// </summary>
    private void Move(Vector2 direction)
    {
        events.ShowsFocus = true;
        Typing?.Deactivate();
        var stops = FocusStop.Collect();
        // Enter would press the default control, so the player expects the focus there even before the ring is visible.
        if ((FindSelected(stops) ?? _memory.Recall(stops) ?? FindDefault(stops)) is not { } from)
        {
            Choose(FindStart(stops) ?? stops.MinBy(IsMostlyHidden), stops);
            return;
        }
        if (from.Control is IMove mover && mover.Takes(direction))
        {
            mover.OnMove(direction);
            return;
        }
        var next = _trail.Follow(from, direction, stops, new FocusMap(stops));
        foreach (var list in from.Scrollers)
            if (list.CanScroll(direction.X != 0 ? 0 : 1) && next?.Object.IsBelow(list.Object) != true && Scroll(from, list, direction))
                return;
        Choose(next ?? from, stops);
    }

    /// <summary>Scrolls until another control becomes visible, or by half a page. Returns false at the end of the list.</summary>
    private bool Scroll(FocusStop from, ScrollRect list, Vector2 direction)
    {
        var moved = 0f;
        var whole = from.Control?.Rect.GetWorldArea();
        while (moved < LongestScroll * list.Rect.Size[direction.X != 0 ? 0 : 1] && list.ScrollBy(direction * ScrollStep) is var step and > 0.5f)
        {
            moved += step;
            var stops = FocusStop.Collect();
            var inside = stops.Where(stop => stop.Control != null && stop.Object.IsBelow(list.Object));
            // The selected row may already show another record, so only its position counts. It isn't ahead of itself if its end is cut off.
            var next = whole is { } area && Rect.Around(area.Center - direction * moved, area.Size) is var start
                ? FocusMap.FindNearest(start, direction,
                    inside.Where(stop => Vector2.Dot(stop.Control!.Rect.GetWorldArea().Center - start.Center, direction) > 1), list)
                : inside.FirstOrDefault();
            if (next == null)
                continue;
            if (FocusMap.IsAside(next) && !FocusMap.IsAside(from))
            {
                // A reward came into view before its button.
                var row = GetRow(next.Control!, list);
                list.Reveal(row);
                stops = FocusStop.Collect();
                next = stops.Find(stop => stop.Object.IsBelow(row.Object) && !FocusMap.IsAside(stop)) ?? next;
            }
            events.Select(null);
            Choose(next, stops);
            return true;
        }
        if (moved <= ScrollStep)
            return false;
        var left = FocusStop.Collect();
        Choose(FindSelected(left) ?? left.Where(stop => stop.Object.IsBelow(list.Object)).MaxBy(stop => Vector2.Dot(stop.Area.Center, direction)), left);
        return true;
    }

    internal static UiRect GetRow(Selectable control, ScrollRect list)
    {
        var row = control.Rect;
        while (row.Parent is { } parent && parent != list.Content && parent != list.Rect)
            row = parent;
        return row;
    }

    private void Step(int step)
    {
        events.ShowsFocus = true;
        if (InputField.Focused is { UsesScreenKeys: true } field)
            field.Deactivate();
        var stops = FocusStop.Collect();
        if (stops.Count == 0)
            return;
        var index = stops.FindIndex(stop => stop.Object == events.Selected);
        index = index < 0 ? (step > 0 ? 0 : stops.Count - 1) : (index + step + stops.Count) % stops.Count;
        Choose(stops[index], stops);
        (stops[index].Control as InputField)?.StartTyping();
    }

    /// <summary>
    /// Makes sure that there is always a focused control while the focus is visible. The focus moves into a new window, and back when the
    /// window closes.
    /// </summary>
    private void KeepFocus()
    {
        _nextSeek = Now + SeekInterval;
        var isChosen = events.Selected != _found;
        // The controls of a new window may only be reachable after a moment.
        if (isChosen && events.Selected is { } selected && FocusStop.Of(selected) != null
            && (FocusScope.Current is not { } scope || selected.IsBelow(scope.Object)) && selected.FindAbove<FocusAside>() is not { IsBar: true })
            return;
        var stops = FocusStop.Collect();
        // While the game waits for the server, everything is covered. The focus stays, so that the player can go back from the next step.
        if (stops.Count > 0 && (!isChosen || FindSelected(stops) is not { } stop || FocusMap.IsOnBar(stop) && HasPageChanged(stops)))
            events.Select(_found = FindStart(stops)?.Object);
    }

    /// <summary>Returns whether another screen has opened since the player moved the focus. All screens share the bar.</summary>
    private bool HasPageChanged(List<FocusStop> stops) =>
        FocusMemory.FindPage(stops) != null && !stops.Exists(stop => FocusStop.GetScreen(stop.Object) == _page);

    private FocusStop? FindSelected(List<FocusStop> stops) => stops.Find(stop => stop.Object == events.Selected);

    private FocusStop? FindStart(List<FocusStop> stops)
    {
        if ((_memory.Recall(stops) ?? FindDefault(stops)) is { } known)
            return known;
        var first = stops.Where(static stop => !stop.IsDisabled && (FocusScope.Current != null || stop.Object.FindAbove<FocusAside>() == null))
            .MinBy(static stop => (stop.Control is { IsCancel: true }, IsMostlyHidden(stop)));
        // In a row of tabs, the focus begins at the open one.
        return first?.Control?.ChoiceGroup is { } tabs
            ? stops.Find(stop => stop.Control is { IsChosen: true } tab && tab.ChoiceGroup == tabs) ?? first : first;
    }

    /// <summary>Returns whether less than half of the control is visible in its list.</summary>
    private static bool IsMostlyHidden(FocusStop stop) =>
        stop.Control?.Rect.GetWorldArea() is { } whole && stop.Area.Width * stop.Area.Height < whole.Width * whole.Height / 2;

    private static FocusStop? FindDefault(List<FocusStop> stops) => stops.Find(static stop => stop is { IsDisabled: false, Control.IsDefault: true });

    /// <summary>Selects a control that the player has chosen.</summary>
    private void Choose(FocusStop? stop, List<FocusStop> stops)
    {
        if (stop == null)
            return;
        _choice = _found = null;
        InputField.WasInterrupted &= MayStillWrite;
        events.Select(stop.Object);
        if (stop.Control is { } control)
            foreach (var list in stop.Scrollers)
            {
                // Scrolls until the whole row is visible, if it fits, and otherwise at least the control.
                var row = GetRow(control, list);
                if (row.Width <= list.Rect.Width + 1 && row.Height <= list.Rect.Height + 1)
                    list.Reveal(row);
                list.Reveal(control.Rect);
            }
        _page = FocusMemory.FindPage(stops);
        _memory.Note(FocusStop.Of(stop.Object) ?? stop, stops);
    }

    private void Submit(bool byPad)
    {
        events.ShowsFocus |= byPad;
        if (Typing is { } typing)
        {
            typing.UsesScreenKeys = true;
            return;
        }
        if (InputField.WasInterrupted)
        {
            // The player pressed Enter to send a text, or the button for the next letter. It only shows the focus, so that the player sees
            // what the next press will do.
            (events.ShowsFocus, InputField.WasInterrupted) = (true, MayStillWrite);
            return;
        }
        var stops = FocusStop.Collect();
        var selected = FindSelected(stops) is { Control: not null } found ? found : null;
        // After a click with the mouse, Enter presses the default button instead of repeating the click.
        if ((events.IsSelectedByPointer ? FindDefault(stops) ?? selected : selected ?? FindDefault(stops)) is not { } stop)
        {
            // There is nothing that Enter could press. It shows the focus, so that the player sees what the next Enter will press.
            events.ShowsFocus = true;
            return;
        }
        if (!events.Counts(stop.Object, isRepeat: Now < _submittedAt + EventSystem.TimeToNotice && !_memory.IsOnScreenOf(stop)))
            return;
        _submittedAt = Now;
        if (!events.ShowsFocus)
        {
            events.ShowsFocus = true;
            events.Select(_found = stop.Object);
        }
        _memory.Note(stop, stops);
        _choice = null;
        var scope = FocusScope.Current;
        events.Submit(stop.Object);
        // Using a control outside a menu also closes the menu, as a click with the mouse does.
        if (scope is { IsActive: true } && !stop.Object.IsBelow(scope.Object) && !scope.Area.Contains(stop.Area.Center))
            scope.TryClose();
    }

    private bool Cancel()
    {
        DropCoveredSelection();
        for (var at = events.Selected; at != null; at = at.Parent)
            foreach (var component in at.Components)
                if (component is ICancel cancel && component.IsActive && cancel.OnCancel())
                    return true;
        if (FocusScope.Current?.TryClose() == true)
            return true;
        if (_choice is { } choice && FocusStop.Of(choice) != null)
        {
            _choice = null;
            events.Select(choice);
            return true;
        }
        if (!events.UsesCancelButtons || EventSystem.FindCancelButton() is not { } button)
            return false;
        events.Submit(button.Object);
        return true;
    }

    /// <summary>
    /// Removes the selection if a popup or spotlight now covers the selected control, so that it doesn't receive keys any more.
    /// </summary>
    private void DropCoveredSelection()
    {
        if (events.Selected is { } selected && FocusStop.Of(selected) == null)
            events.Select(null);
    }
}
