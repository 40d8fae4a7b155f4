/*
 * Turns keys and game pad input into changes of the selection, submits and cancels for the UI.
 * Process handles one input state: it looks for a first selection after a Restart, then handles
 * directions and submit, then Tab, then cancel. The selection itself lives in the EventSystem;
 * this class keeps only the timing of held directions and two lists that it reuses. Candidates
 * come from CollectReachable, which tests with raycasts what is uncovered and sorts it with
 * TreeOrder. That order decides what Tab visits next, which control is first and which cancel
 * button lies in front.
 */
using System.Numerics;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;

namespace Kiv.Engine.Ui;

/// <summary>Moves the selection by keys and game pads over all controls that a pointer could reach.</summary>
internal sealed class Navigation(EventSystem events)
{
    /// <summary>
    /// Seconds of unscaled time. A direction held from time 10 moves at once, again at about 10.4
    /// and then about every 0.11.
    /// </summary>
    private const float FirstRepeat = 0.4f;
    private const float NextRepeat = 0.11f;
    private const float StickThreshold = 0.55f;
    /// <summary>
    /// How long after a Restart, in seconds, Process keeps trying to select a first control.
    /// </summary>
    private const float LongestOpening = 0.5f;

    /// <summary>
    /// Refilled by CollectReachable; its content is only as fresh as the last call.
    /// </summary>
    private readonly List<Selectable> _reachable = [];
    private readonly List<Graphic> _hits = [];
    private Vector2 _heldDirection;
    private double _nextRepeat;
    /// <summary>
    /// Set by Restart so that a direction still held from before doesn't move the new selection. It
    /// clears once no direction is held.
    /// </summary>
    private bool _awaitsRelease;
    /// <summary>
    /// Negative infinity means that nothing is searched for until the first Restart.
    /// </summary>
    private double _seeksDefaultUntil = double.NegativeInfinity;

    public void Restart()
    {
        events.Select(null);
        (events.ShowsFocus, _awaitsRelease, _seeksDefaultUntil) = (true, true, events.Host.Clock.UnscaledTime + LongestOpening);
    }

    public void Process(InputState input)
    {
        // A window's controls can't be reached before it is laid out.
        if (events is { Selected: null, ShowsFocus: true } && events.Host.Clock.UnscaledTime < _seeksDefaultUntil)
            SelectFirst();
        // While a text field has the focus, directions and submit are left to it, but Tab and
        // cancel still work.
        if (InputField.Focused != null)
            DropCoveredSelection();
        // The focus is read again instead of using an else, so if dropping the selection ends it,
        // the keys count in this same call.
        if (InputField.Focused == null)
        {
            Move(input);
            if (WasPressed(input, Key.Return, PadButton.South) || input.WasPressed(Key.KeypadEnter))
                Submit();
        }
        if (input.WasPressed(Key.Tab))
            Step(input.IsShiftHeld ? -1 : 1);
        // The flag is written only when cancel was pressed, and tells whether something here used
        // the press.
        if (WasPressed(input, Key.Escape, PadButton.East))
            events.WasCancelTaken = Cancel();
    }

    private static bool WasPressed(InputState input, Key key, PadButton button)
    {
        if (input.WasPressed(key))
            return true;
        foreach (var pad in input.Pads)
            if (pad.WasPressed(button))
                return true;
        return false;
    }

    private void Move(InputState input)
    {
        var direction = GetDirection(input);
        // The flag can only go from true to false here, and it does so on the first call without a
        // direction.
        if (_awaitsRelease &= direction != Vector2.Zero)
            return;
        var now = events.Host.Clock.UnscaledTime;
        // Nothing happens while the same direction is held and its repeat isn't due, or while
        // nothing is held.
        if (direction == _heldDirection && (direction == Vector2.Zero || now < _nextRepeat))
            return;
        // A new direction waits the long delay before it repeats, an unchanged one the short
        // delay. Letting go also passes here and stores zero, so pressing the same direction again
        // moves at once.
        _nextRepeat = now + (direction == _heldDirection ? NextRepeat : FirstRepeat);
        _heldDirection = direction;
        if (direction != Vector2.Zero)
            Move(direction);
    }

    private static Vector2 GetDirection(InputState input)
    {
        // Keys, pad buttons and sticks are added up, so opposite inputs cancel out; only the sign
        // counts in the end. Up is positive.
        var x = (input.IsHeld(Key.Right) ? 1 : 0) - (input.IsHeld(Key.Left) ? 1 : 0);
        var y = (input.IsHeld(Key.Up) ? 1 : 0) - (input.IsHeld(Key.Down) ? 1 : 0);
        foreach (var pad in input.Pads)
        {
            x += (pad.IsHeld(PadButton.Right) ? 1 : 0) - (pad.IsHeld(PadButton.Left) ? 1 : 0);
            y += (pad.IsHeld(PadButton.Up) ? 1 : 0) - (pad.IsHeld(PadButton.Down) ? 1 : 0);
            if (Math.Abs(pad[PadAxis.LeftX]) > StickThreshold)
                x += Math.Sign(pad[PadAxis.LeftX]);
            if (Math.Abs(pad[PadAxis.LeftY]) > StickThreshold)
                y += Math.Sign(pad[PadAxis.LeftY]);
        }
        // One axis at a time: up and down win, as lists are the most common.
        return y != 0 ? new Vector2(0, Math.Sign(y)) : new Vector2(Math.Sign(x), 0);
    }

    /// <summary>
    /// Offers the direction to the selected object's active components first, then to a focus scope
    /// above it, and only then looks for the nearest control. With nothing selected, the press is
    /// spent on selecting a first control.
    /// </summary>
    private void Move(Vector2 direction)
    {
        events.ShowsFocus = true;
        DropCoveredSelection();
        if (events.Selected is not { } selected)
        {
            SelectFirst();
            return;
        }
        foreach (var component in selected.Components)
            if (component is IMove mover && component.IsActive && mover.OnMove(direction))
                return;
        if (selected.Parent?.FindAbove<IFocusScope>()?.MoveFocus(selected, direction) == true)
            return;
        if (FindNext(selected, direction) is { } next)
            Select(next);
    }

    /// <summary>The nearest control in that direction; what lies straight ahead counts as nearer.</summary>
    private Selectable? FindNext(SceneObject selected, Vector2 direction)
    {
        CollectReachable();
        var from = GetCenter(selected);
        // Swapping the parts gives the sideways axis, which works because directions are purely
        // horizontal or vertical.
        var across = new Vector2(direction.Y, direction.X);
        Selectable? best = null;
        var bestScore = float.MaxValue;
        foreach (var control in _reachable)
        {
            if (control.Object == selected)
                continue;
            var way = GetCenter(control.Object) - from;
            var ahead = Vector2.Dot(way, direction);
            // Skips what lies behind, level with, or less than about one unit ahead of the current
            // control.
            if (ahead <= 1)
                continue;
            // Sideways distance costs 2.5 times as much: a control 100 straight ahead scores 100
            // and beats one that is 50 ahead and 30 aside, which scores 125. On a tie the earlier
            // one in the scene wins.
            var score = ahead + 2.5f * Math.Abs(Vector2.Dot(way, across));
            if (score >= bestScore)
                continue;
            (best, bestScore) = (control, score);
        }
        return best;
    }

    private void Step(int step)
    {
        events.ShowsFocus = true;
        CollectReachable();
        if (_reachable.Count == 0)
            return;
        var index = _reachable.FindIndex(control => control.Object == events.Selected);
        // Without a reachable selection, stepping forward starts at the first control and backward
        // at the last. Otherwise the index wraps: of 3 controls, stepping on from index 2 gives 6
        // % 3 = 0. Adding the count keeps the index from going negative on a step back.
        index = index < 0 ? (step > 0 ? 0 : _reachable.Count - 1) : (index + step + _reachable.Count) % _reachable.Count;
        Select(_reachable[index]);
        (_reachable[index] as InputField)?.Activate();
    }

    /// <summary>
    /// Prefers the first default control in scene order, then the first control at all. If none is
    /// reachable, the selection stays as it is.
    /// </summary>
    private void SelectFirst()
    {
        CollectReachable();
        if (_reachable.Find(static control => control.IsDefault) is { } wanted)
            Select(wanted);
        else if (_reachable.Count > 0)
            Select(_reachable[0]);
    }

    private void Select(Selectable control)
    {
        events.Select(control.Object);
        // Controls scrolled out of view count as reachable, so the list has to bring the new
        // selection into view.
        control.Object.Parent?.FindAbove<ScrollRect>()?.Reveal(control.Rect);
    }

    private void Submit()
    {
        DropCoveredSelection();
        var target = events.Selected;
        // With nothing selected, the default control gets the submit, without becoming selected.
        if (target == null)
        {
            CollectReachable();
            target = _reachable.Find(static control => control.IsDefault)?.Object;
        }
        if (target != null && EventSystem.FindHandler<ISubmit>(target) is { } handler)
            EventSystem.Send<ISubmit>(handler, static submit => submit.OnSubmit());
    }

    private bool Cancel()
    {
        DropCoveredSelection();
        // Walks from the selected object up to the root and stops at the first active component
        // that reports using the cancel. Only if none does may a cancel button stand in for it.
        for (var at = events.Selected; at != null; at = at.Parent)
            foreach (var component in at.Components)
                if (component is ICancel cancel && component.IsActive && cancel.OnCancel())
                    return true;
        if (!events.UsesCancelButtons)
            return false;
        CollectReachable();
        // The last one lies in front.
        if (_reachable.FindLast(static control => control.IsCancel) is not { } button)
            return false;
        // The button is triggered through its submit handler, just as if it had been selected and
        // confirmed.
        EventSystem.Send<ISubmit>(button.Object, static submit => submit.OnSubmit());
        return true;
    }

    /// <summary>Keys must not reach what a popup or a spotlight has covered since it was selected.</summary>
    private void DropCoveredSelection()
    {
        // Checks only whether the control is covered, not whether it is still interactable. A
        // selected object without a Selectable stays selected.
        if (events.Selected?.Get<Selectable>() is { } control && !IsReachable(control))
            events.Select(null);
    }

    /// <summary>
    /// Controls that can be used and that nothing covers, in the order of the scene. One scrolled out of view counts as
    /// reachable when its list is.
    /// </summary>
    private void CollectReachable()
    {
        _reachable.Clear();
        foreach (var control in Selectable.All)
            if (control is { IsActive: true, Interactable: true, TakesFocus: true } && IsReachable(control))
                _reachable.Add(control);
        // Step, SelectFirst and Cancel rely on this order.
        _reachable.Sort(static (a, b) => TreeOrder.Compare(a.Object, b.Object));
    }

    /// <summary>
    /// Casts at the center of the control's focus rect and accepts it only if the first hit belongs
    /// to the control. No hit at all counts as unreachable.
    /// </summary>
    private bool IsReachable(Selectable control)
    {
        var target = control.Object;
        var center = GetCenter(control.FocusRect.Object);
        // A center outside its scroll list can't be hit, so the list is tested in its place, at
        // the list's own center.
        if (target.Parent?.FindAbove<ScrollRect>() is { } list && !list.Rect.ContainsWorld(center))
        {
            target = list.Object;
            center = GetCenter(target);
        }
        _hits.Clear();
        events.RaycastAll(center, _hits);
        return _hits.Count > 0 && _hits[0].Object.IsBelow(target);
    }

    private static Vector2 GetCenter(SceneObject target)
    {
        var rect = target.Get<UiRect>();
        // An object without a UiRect counts as a point at its own origin.
        var center = Vector3.Transform(new Vector3(rect?.Rect.Center ?? Vector2.Zero, 0), target.Transform.World);
        return new Vector2(center.X, center.Y);
    }
}

/// <summary>
/// Compares two objects by lifting the deeper one to the depth of the other, then climbing with
/// both until they share a parent, where the sibling index decides. A negative result puts the
/// first object earlier.
/// </summary>
internal static class TreeOrder
{
    /// <summary>Orders objects as a walk through the tree meets them.</summary>
    public static int Compare(SceneObject a, SceneObject b)
    {
        var (depthA, depthB) = (GetDepth(a), GetDepth(b));
        var (upA, upB) = (a, b);
        for (var i = depthA; i > depthB; i--)
            upA = upA.Parent!;
        for (var i = depthB; i > depthA; i--)
            upB = upB.Parent!;
        // One object is an ancestor of the other, or they are the same. The ancestor comes first:
        // depths 1 and 3 give -2.
        if (upA == upB)
            return depthA - depthB;
        // At equal depth both reach a root together, where both parents are null and the loop ends
        // at the latest.
        while (upA.Parent != upB.Parent)
            (upA, upB) = (upA.Parent!, upB.Parent!);
        return upA.SiblingIndex - upB.SiblingIndex;
    }

    /// <summary>
    /// Counts the ancestors, so a root has depth 0.
    /// </summary>
    private static int GetDepth(SceneObject at)
    {
        var depth = 0;
        for (var parent = at.Parent; parent != null; parent = parent.Parent)
            depth++;
        return depth;
    }
}
