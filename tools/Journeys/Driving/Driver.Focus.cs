using System.Numerics;
using Kiv.Client.Ui;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using Kiv.Engine.Ui;
using Keys = Kiv.Engine.Input.Key;

namespace Kiv.Journeys.Driving;

public enum Hands { Mouse, Keys, Pad }

public partial class Driver
{
    private const int MostSteps = 300;

    private static readonly TimeSpan FastestPress = TimeSpan.FromSeconds(0.42);

    /// <summary>The buttons of a game pad that have the same effect as these keys.</summary>
    private static readonly Dictionary<Key, PadButton> PadButtons = new()
    {
        [Keys.Left] = PadButton.Left, [Keys.Right] = PadButton.Right, [Keys.Up] = PadButton.Up, [Keys.Down] = PadButton.Down,
        [Keys.Space] = PadButton.South, [Keys.Return] = PadButton.South, [Keys.Escape] = PadButton.East, [Keys.Tab] = PadButton.Back,
        [Keys.D1] = PadButton.West, [Keys.D2] = PadButton.North, [Keys.D3] = PadButton.East,
        [Keys.Q] = PadButton.LeftShoulder, [Keys.E] = PadButton.RightShoulder, [Keys.M] = PadButton.LeftStick, [Keys.I] = PadButton.RightStick,
    };

    /// <summary>Controls with their own key. It is needed while the arrow keys move a figure.</summary>
    private static readonly Dictionary<string, Key> OwnKeys = new()
    {
        ["StopButton"] = Keys.Escape, ["PauseButton"] = Keys.Escape, ["Back"] = Keys.Escape, ["Menu"] = Keys.Escape, ["TouchButton"] = Keys.Return,
        ["GuideTarget"] = Keys.Space, ["GameSetting"] = Keys.Tab, ["Skip"] = Keys.Escape, ["Swap"] = Keys.M, ["Item0"] = Keys.D1, ["Item1"] = Keys.D2,
        ["skill1"] = Keys.D3, ["skill2"] = Keys.D1, ["skill3"] = Keys.D2,
    };

    private Key? _heldKey;
    private (long Time, Vector2 Pointer) _lastPress;

    private bool IsSteering => KivUIs.Instance.GetSlotStatus(UISlotType.kInGame_GamePadView) == UISlotStatus.kLoadedAndActive && !Host.Clock.IsPaused;

    /// <summary>
    /// The device with which journeys click. With keys or a pad, the driver moves the focus to the control and confirms. With a pad,
    /// the keys in a journey become the pad's buttons.
    /// </summary>
    public Hands Hands { get; set; }

    /// <summary>The control with the focus ring, or null.</summary>
    public Place? Focused => EventSystem.Current is { ShowsFocus: true, Selected: { } selected } ? new Place(this, selected) : null;

    public void Submit() => Press(Keys.Return, PadButton.South);

    public void Back() => Press(Keys.Escape, PadButton.East);

    /// <summary>Presses and releases the key or the pad button, depending on which device the player uses.</summary>
    public void Press(Key key, PadButton button)
    {
        if (Hands == Hands.Pad)
            Pad(button);
        else
            Key(key);
    }

    public void PressArrow(Vector2 way) => Key(way.X > 0 ? Keys.Right : way.X < 0 ? Keys.Left : way.Y > 0 ? Keys.Up : Keys.Down);

    internal void CheckFocusIsWhole()
    {
        if (Focused?.Object is { } focused && FocusStop.Of(focused) is { Control: not null } stop)
            Check(!Reach.IsCutOff(stop), $"the page follows the focus to {Reach.NameOf(focused)}");
    }

    internal void Steer(SceneObject target)
    {
        // While the arrow keys move a figure, this key leads to the buttons.
        if (EventSystem.Current is { UsesKeys: false } && InputField.Focused == null)
            Key(Keys.Tab);
        // Tries again in each frame, since something that disappears by itself may cover the control for a moment.
        for (var steps = 0; Focused?.Object != target || FocusStop.Of(target) == null; steps++)
        {
            var stops = FocusStop.Collect();
            if (FocusScope.Current is { } menu && !target.IsBelow(menu.Object) && !stops.Exists(stop => stop.Object == target))
                Back();
            else if (stops.Find(stop => stop.Object == target) is { } goal)
                StepTowards(goal, stops);
            else if (target.Parent?.FindAbove<ScrollRect>() is { } list && !list.Rect.GetWorldArea().Contains(Looks.AreaOf(target).Center))
                // An arrow has scrolled the list to other rows.
                Leaf(list, backwards: IsBefore(target, list));
            else
                Run();
            Check(steps < MostSteps && target.IsAlive(), $"the focus gets to {target}; it is on {Focused?.Object}");
        }
    }

    /// <summary>Moves the focus one step into a list, or one step within it.</summary>
    internal void Leaf(ScrollRect list, bool backwards)
    {
        var stops = FocusStop.Collect();
        if (Focused?.Object.IsBelow(list.Object) == true)
            PressArrow((list.Vertical ? -Vector2.UnitY : Vector2.UnitX) * (backwards ? -1 : 1));
        else
            StepTowards(stops.Find(stop => stop.Scroller == list) ?? throw Failure($"The focus can't get into {list.Object}."), stops);
    }

    /// <summary>Waits as long as a hand would, since the game ignores the second half of a double press.</summary>
    internal void RestHand() =>
        Wait(() => Hands == Hands.Mouse && _pointer != _lastPress.Pointer || Time.GetElapsedTime(_lastPress.Time) > FastestPress, atMost: 1);

    /// <summary>Does the same before Enter, which doesn't count on a screen that has only just opened either.</summary>
    private void RestBeforeSubmit()
    {
        Wait(() => !ShownSlots.Any(static slot => EventSystem.Current?.IsNew(slot.Object) == true), atMost: 1);
        RestHand();
        NotePress();
    }

    private void NotePress() => _lastPress = (Time.GetTimestamp(), _pointer);

    /// <summary>Presses the key that confirms the focused control, or the control's own key.</summary>
    internal void HoldKeyOf(SceneObject control)
    {
        NotePress();
        // With a pad, Return ends the input into a text field, so this uses another key.
        _heldKey = HasOwnKey(control) ? OwnKeys[control.Name] : Hands == Hands.Pad ? Keys.Space : Keys.Return;
        Press(_heldKey.Value);
    }

    internal static bool HasOwnKey(SceneObject control) =>
        OwnKeys.ContainsKey(control.Name) && (EventSystem.Current is { UsesKeys: false } || control.Get<Selectable>() is not { TakesFocus: true });

    /// <summary>Closes the keyboard on the screen, which covers the lower half of it.</summary>
    internal void PutKeyboardAway()
    {
        if (Hands == Hands.Pad && InputField.Focused is { UsesScreenKeys: true })
            Back();
    }

    /// <summary>Converts keys to buttons of a pad. Texts are still typed on a real keyboard, and so is the Return at their end.</summary>
    private InputEvent ToPad(InputEvent input) => input switch
    {
        KeyEvent { Key: Keys.Return } when InputField.Focused != null => input,
        KeyEvent { Key: Keys.Escape } stop when IsSteering => new PadButtonEvent(0, PadButton.Start, stop.IsDown),
        KeyEvent key when PadButtons.TryGetValue(key.Key, out var button) => new PadButtonEvent(0, button, key.IsDown),
        _ => input,
    };

    private static bool IsBefore(SceneObject row, ScrollRect list)
    {
        var way = Looks.AreaOf(row).Center - list.Rect.GetWorldArea().Center;
        return list.Vertical ? way.Y > 0 : way.X < 0;
    }

    private void StepTowards(FocusStop goal, List<FocusStop> stops)
    {
        // Escape could close the window of the text field.
        if (Hands == Hands.Keys && InputField.Focused != null)
            PressArrow(Vector2.UnitY);
        else if (stops.Find(stop => stop.Object == EventSystem.Current!.Selected) is { } from && from != goal)
        {
            PressArrow(new FocusMap(stops).GetWay(from, goal) ?? throw Failure($"No arrows lead from {from.Object} to {goal.Object}."));
            CheckFocusIsWhole();
        }
        else
            PressArrow(Vector2.UnitY);
    }

    private void JudgeReach()
    {
        if (_options.OnOutOfReach is { } report && EventSystem.Current is { UsesKeys: true })
            foreach (var flaw in Reach.FindFlaws(Host.Root))
                report(flaw);
    }
}
