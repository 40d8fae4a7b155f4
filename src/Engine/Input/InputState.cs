using System.Numerics;

namespace Kiv.Engine.Input;

public enum Device { Keys, Mouse, Pad }

/// <summary>The keys, buttons and fingers that are pressed in this frame.</summary>
public sealed class InputState
{
    private readonly HashSet<Key> _held = [];
    private readonly HashSet<Key> _pressed = [];
    private readonly HashSet<Key> _released = [];
    private readonly List<InputEvent> _events = [];
    private readonly List<Touch> _touches = [];
    private readonly List<GamePad> _pads = [];

    /// <summary>The events of this frame in order, for code that needs more than the current state.</summary>
    public IReadOnlyList<InputEvent> Events => _events;

    /// <summary>
    /// The fingers on the screen. Finger 0 is the left mouse button. A finger that was lifted stays in the list until the end of the frame.
    /// </summary>
    public IReadOnlyList<Touch> Touches => _touches;

    public IReadOnlyList<GamePad> Pads => _pads;

    /// <summary>
    /// The keys of other people who play at this keyboard. They say nothing about the user's device, and don't operate windows.
    /// </summary>
    public IReadOnlySet<Key> KeysOfOthers { get; set; } = new HashSet<Key>();

    /// <summary>In pixels, counted from the window's lower left corner.</summary>
    public Vector2 PointerPosition { get; private set; }

    public bool HasFocus { get; private set; } = true;

    /// <summary>The device that the player used last. Plugging in a gamepad counts as using it.</summary>
    public Device Device { get; set; }

    /// <summary>Whether texts should name the buttons of a gamepad instead of keys.</summary>
    public bool UsesPad => Device == Device.Pad;

    /// <summary>True after the first touch, which shows that the computer has a touch screen.</summary>
    public bool HasBeenTouched { get; private set; }

    public bool IsHeld(Key key) => _held.Contains(key);

    /// <summary>Returns whether the key was pressed in this frame. Automatic repeats don't count.</summary>
    public bool WasPressed(Key key) => _pressed.Contains(key);

    public bool WasReleased(Key key) => _released.Contains(key);

    public bool IsShiftHeld => IsDown(Key.LeftShift) || IsDown(Key.RightShift);

    /// <summary>Returns whether the key is pressed. A key that was pressed and released within the same frame counts too.</summary>
    public bool IsDown(Key key) => IsHeld(key) || WasPressed(key);

    internal void BeginFrame(IReadOnlyList<InputEvent> events)
    {
        _pressed.Clear();
        _released.Clear();
        _events.Clear();
        _touches.RemoveAll(static touch => touch.Phase is TouchPhase.Ended or TouchPhase.Canceled);
        for (var i = 0; i < _touches.Count; i++)
            _touches[i] = _touches[i] with { Phase = TouchPhase.Stationary, Delta = Vector2.Zero, IsNew = false };
        foreach (var pad in _pads)
            pad.BeginFrame();
        for (var i = 0; i < events.Count; i++)
        {
            Apply(events[i]);
            _events.Add(events[i] is KeyEvent key ? AddModifiers(key) : events[i]);
        }
    }

    private KeyEvent AddModifiers(KeyEvent key) => key with
    {
        WithControl = IsHeld(Key.LeftControl) || IsHeld(Key.RightControl),
        WithShift = IsHeld(Key.LeftShift) || IsHeld(Key.RightShift),
    };

    private void Apply(InputEvent input)
    {
        Device = GetDevice(input);
        switch (input)
        {
            case KeyEvent { IsRepeat: false, IsDown: true } key:
                _held.Add(key.Key);
                _pressed.Add(key.Key);
                break;
            case KeyEvent { IsDown: false } key when _held.Remove(key.Key):
                _released.Add(key.Key);
                break;
            case PointerMoveEvent move:
                PointerPosition = move.Position;
                MoveTouch(0, TouchPhase.Moved, move.Position);
                break;
            case PointerButtonEvent { Button: PointerButton.Left } button:
                PointerPosition = button.Position;
                MoveTouch(0, button.IsDown ? TouchPhase.Began : TouchPhase.Ended, button.Position);
                break;
            case TouchEvent touch:
                HasBeenTouched = true;
                MoveTouch(touch.Finger, touch.Phase, touch.Position);
                break;
            case PadConnectionEvent { IsConnected: true } pad when FindPad(pad.Pad) == null:
                _pads.Add(new GamePad(pad.Pad));
                break;
            case PadConnectionEvent { IsConnected: false } pad:
                _pads.RemoveAll(old => old.Id == pad.Pad);
                break;
            case PadButtonEvent button:
                FindPad(button.Pad)?.Set(button.Button, button.IsDown);
                break;
            case PadAxisEvent axis:
                FindPad(axis.Pad)?.Set(axis.Axis, axis.Value);
                break;
            case FocusEvent focus:
                HasFocus = focus.HasFocus;
                if (!HasFocus)
                    ReleaseAll();
                break;
        }
    }

    private Device GetDevice(InputEvent input) => input switch
    {
        KeyEvent key when KeysOfOthers.Contains(key.Key) => Device,
        KeyEvent or TextEvent => Device.Keys,
        PointerButtonEvent or TouchEvent => Device.Mouse,
        PadConnectionEvent { IsConnected: true } or PadButtonEvent or PadAxisEvent { Value: > 0.5f or < -0.5f } => Device.Pad,
        PadConnectionEvent lost when UsesPad && _pads.TrueForAll(pad => pad.Id == lost.Pad) => Device.Keys,
        _ => Device,
    };

    /// <summary>Releases everything, because a window without focus doesn't receive the releases.</summary>
    private void ReleaseAll()
    {
        _released.UnionWith(_held);
        _held.Clear();
        for (var i = 0; i < _touches.Count; i++)
            _touches[i] = _touches[i] with { Phase = TouchPhase.Canceled };
        foreach (var pad in _pads)
            pad.ReleaseAll();
    }

    private GamePad? FindPad(int id)
    {
        foreach (var pad in _pads)
            if (pad.Id == id)
                return pad;
        return null;
    }

    private void MoveTouch(int finger, TouchPhase phase, Vector2 position)
    {
        var index = _touches.FindIndex(touch => touch.Finger == finger && touch.Phase is not (TouchPhase.Ended or TouchPhase.Canceled));
        if (index >= 0)
        {
            // A finger that touched the screen in this frame keeps the phase "began", even if it has moved since.
            var old = _touches[index];
            if (phase == TouchPhase.Moved && old.Phase == TouchPhase.Began)
                phase = TouchPhase.Began;
            _touches[index] = old with { Phase = phase, Position = position, Delta = old.Delta + position - old.Position };
        }
        else if (phase == TouchPhase.Began)
        {
            _touches.Add(new Touch(finger, phase, position, position, Vector2.Zero) { IsNew = true });
        }
    }
}

public readonly record struct Touch(int Finger, TouchPhase Phase, Vector2 Position, Vector2 StartPosition, Vector2 Delta)
{
    /// <summary>Whether the finger touched the screen in this frame. It may already be lifted again.</summary>
    public bool IsNew { get; init; }

    /// <summary>Whether the finger is on the screen. A finger that was lifted within the same frame counts too.</summary>
    public bool IsDown => Phase is not (TouchPhase.Ended or TouchPhase.Canceled) || IsNew && Phase == TouchPhase.Ended;
}

public sealed class GamePad(int id)
{
    private readonly bool[] _held = new bool[Enum.GetValues<PadButton>().Length];
    private readonly bool[] _pressed = new bool[Enum.GetValues<PadButton>().Length];
    private readonly float[] _axes = new float[Enum.GetValues<PadAxis>().Length];

    public int Id { get; } = id;

    public bool IsHeld(PadButton button) => _held[(int)button];

    public bool WasPressed(PadButton button) => _pressed[(int)button];

    /// <summary>Returns whether the button is pressed. A button that was pressed and released within the same frame counts too.</summary>
    public bool IsDown(PadButton button) => IsHeld(button) || WasPressed(button);

    public float this[PadAxis axis] => _axes[(int)axis];

    internal void BeginFrame() => Array.Clear(_pressed);

    internal void Set(PadButton button, bool isDown)
    {
        _held[(int)button] = isDown;
        _pressed[(int)button] |= isDown;
    }

    internal void Set(PadAxis axis, float value) => _axes[(int)axis] = value;

    internal void ReleaseAll()
    {
        Array.Clear(_held);
        Array.Clear(_axes);
    }
}
