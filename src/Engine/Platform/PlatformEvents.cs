using System.Numerics;

namespace Kiv.Engine.Platform;

/// <summary>What the player or the system did. Positions are pixels of the drawn area, from its lower left corner, y up.</summary>
public abstract record PlatformEvent;

/// <summary><paramref name="Key"/> is the place on the keyboard, <paramref name="Symbol"/> what the user's layout prints there, or '\0'.</summary>
public sealed record KeyEvent(Key Key, char Symbol, KeyModifiers Modifiers, bool Down, bool Repeat) : PlatformEvent;

public sealed record TextEvent(string Text) : PlatformEvent;

/// <summary>Text still being composed by an input method; empty when the composition ended.</summary>
public sealed record CompositionEvent(string Text, int SelectionStart, int SelectionLength) : PlatformEvent;

public sealed record MouseMoveEvent(Vector2 Position) : PlatformEvent;

public sealed record MouseButtonEvent(MouseButton Button, bool Down, Vector2 Position, int Clicks) : PlatformEvent;

public sealed record WheelEvent(Vector2 Scroll, Vector2 Position) : PlatformEvent;

public sealed record TouchEvent(long Finger, TouchPhase Phase, Vector2 Position) : PlatformEvent;

public sealed record GamepadEvent(int Pad, string Name, bool Connected) : PlatformEvent;

public sealed record GamepadButtonEvent(int Pad, GamepadButton Button, bool Down) : PlatformEvent;

/// <summary>Sticks give -1 to 1, up and right positive; triggers 0 to 1.</summary>
public sealed record GamepadAxisEvent(int Pad, GamepadAxis Axis, float Value) : PlatformEvent;

public sealed record FocusEvent(bool Focused) : PlatformEvent;

public sealed record MinimizeEvent(bool Minimized) : PlatformEvent;

/// <summary>The drawn area changed its size in pixels, or the display its scale.</summary>
public sealed record ResizeEvent(int Width, int Height, float DisplayScale) : PlatformEvent;

public sealed record QuitEvent : PlatformEvent;

public enum TouchPhase { Began, Moved, Ended, Canceled }

public enum MouseButton { Left = 1, Middle, Right, Back, Forward }

[Flags]
public enum KeyModifiers { None = 0, Shift = 1, Control = 2, Alt = 4, Command = 8 }

public enum GamepadButton
{
    South, East, West, North, Back, Guide, Start, LeftStick, RightStick, LeftShoulder, RightShoulder, Up, Down, Left, Right,
}

public enum GamepadAxis { LeftX, LeftY, RightX, RightY, LeftTrigger, RightTrigger }
