using System.Numerics;

namespace Kiv.Engine.Input;

public enum Device { Keys, Mouse, Pad }

/// <summary>What is held, pressed and touched in this frame.</summary>
public sealed class InputState
{
    private readonly HashSet<Key> _held = [];
    private readonly HashSet<Key> _pressed = [];
    private readonly HashSet<Key> _released = [];
    private readonly List<InputEvent> _events = [];
    private readonly List<Touch> _touches = [];
    private readonly List<GamePad> _pads = [];

    /// <summary>This frame's events in order, for those who need more than the state.</summary>
    public IReadOnlyList<InputEvent> Events => _events;

    /// <summary>Fingers on the screen; the left mouse button is finger 0. One that ended stays for the frame it ended in.</summary>
    public IReadOnlyList<Touch> Touches => _touches;

    public IReadOnlyList<GamePad> Pads => _pads;

    /// <summary>In pixels from the window's lower left corner.</summary>
    public Vector2 PointerPosition { get; private set; }

    public bool HasFocus { get; private set; } = true;

    /// <summary>What the player used last; a game pad that is plugged in counts as used.</summary>
    public Device Device { get; private set; }

    /// <summary>Whether texts name the buttons of a game pad in place of keys.</summary>
    public bool UsesPad => Device == Device.Pad;

    /// <summary>A finger has touched the screen, so there is a touch screen.</summary>
    public bool HasBeenTouched { get; private set; }

    public bool IsHeld(Key key) => _held.Contains(key);

    /// <summary>Whether the key went down in this frame; repeats don't count.</summary>
    public bool WasPressed(Key key) => _pressed.Contains(key);

    public bool WasReleased(Key key) => _released.Contains(key);

    public bool IsShiftHeld => IsDown(Key.LeftShift) || IsDown(Key.RightShift);

    /// <summary>A key that went down and up within a slow frame counts for that frame.</summary>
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
        KeyEvent or TextEvent => Device.Keys,
        PointerButtonEvent or TouchEvent => Device.Mouse,
        PadConnectionEvent { IsConnected: true } or PadButtonEvent or PadAxisEvent { Value: > 0.5f or < -0.5f } => Device.Pad,
        PadConnectionEvent when UsesPad => Device.Keys,
        _ => Device,
    };

    /// <summary>No release reaches a window without focus, so everything held is let go with it.</summary>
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
            // A finger that came down in this frame stays "began", however it moved since.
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
    /// <summary>It came down in this frame, and may have gone up again.</summary>
    public bool IsNew { get; init; }

    /// <summary>A finger that came down and went up within a frame counts for that frame.</summary>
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

    /// <summary>A button that went down and up within a slow frame counts for that frame.</summary>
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
