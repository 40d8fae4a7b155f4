using System.Numerics;

namespace Kiv.Engine.Input;

/// <summary>The base of all input from the platform. Events come in the order in which they happened.</summary>
public abstract record InputEvent;

public sealed record KeyEvent(Key Key, bool IsDown, bool IsRepeat = false) : InputEvent
{
    /// <summary>
    /// Whether Control was held when the key was pressed. At the end of a slow frame it may already be released. <see cref="InputState"/>
    /// sets this.
    /// </summary>
    public bool WithControl { get; init; }

    /// <summary>Whether Shift was held when the key was pressed.</summary>
    public bool WithShift { get; init; }
}

/// <summary>Finished text from the keyboard or an input method.</summary>
public sealed record TextEvent(string Text) : InputEvent;

/// <summary>Unfinished text from an input method, and the position of its cursor. The text is empty when the player has finished.</summary>
public sealed record CompositionEvent(string Text, int Caret) : InputEvent;

/// <param name="Position">In pixels, counted from the window's lower left corner.</param>
public sealed record PointerMoveEvent(Vector2 Position) : InputEvent;

public sealed record PointerButtonEvent(PointerButton Button, bool IsDown, Vector2 Position) : InputEvent;

public sealed record WheelEvent(Vector2 Steps) : InputEvent;

/// <param name="Finger">Fingers have numbers from 1. Number 0 is the left mouse button, for which <see cref="InputState"/> creates this
/// event.</param>
public sealed record TouchEvent(int Finger, TouchPhase Phase, Vector2 Position) : InputEvent;

public sealed record PadButtonEvent(int Pad, PadButton Button, bool IsDown) : InputEvent;

/// <param name="Value">From -1 to 1, where up and right are positive. Triggers go from 0 to 1.</param>
public sealed record PadAxisEvent(int Pad, PadAxis Axis, float Value) : InputEvent;

public sealed record PadConnectionEvent(int Pad, bool IsConnected) : InputEvent;

public sealed record FocusEvent(bool HasFocus) : InputEvent;

/// <summary>The window was minimised or restored.</summary>
public sealed record VisibilityEvent(bool IsVisible) : InputEvent;

/// <param name="DisplayScale">The number of pixels for each point of the display.</param>
public sealed record ResizeEvent(int Width, int Height, float DisplayScale) : InputEvent;

public sealed record QuitEvent : InputEvent;

public enum PointerButton { Left, Right, Middle }

public enum TouchPhase { Began, Moved, Stationary, Ended, Canceled }

public enum PadButton { South, East, West, North, Back, Guide, Start, LeftStick, RightStick, LeftShoulder, RightShoulder, Up, Down, Left, Right }

public enum PadAxis { LeftX, LeftY, RightX, RightY, LeftTrigger, RightTrigger }

/// <summary>The keys by their position on the keyboard, with the names of the US layout.</summary>
public enum Key
{
    None,
    A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    D0, D1, D2, D3, D4, D5, D6, D7, D8, D9,
    Return, Escape, Backspace, Tab, Space, Minus, Equals, LeftBracket, RightBracket, Backslash,
    Semicolon, Apostrophe, Grave, Comma, Period, Slash, CapsLock,
    F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
    Insert, Home, PageUp, Delete, End, PageDown, Right, Left, Down, Up,
    KeypadEnter, Keypad0, Keypad1, Keypad2, Keypad3, Keypad4, Keypad5, Keypad6, Keypad7, Keypad8, Keypad9,
    LeftControl, LeftShift, LeftAlt, LeftSuper, RightControl, RightShift, RightAlt, RightSuper,
}
