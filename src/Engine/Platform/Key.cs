/*
 * Gives keys fixed numbers in runs, with gaps where the standard has keys that aren't listed here.
 */
namespace Kiv.Engine.Platform;

/// <summary>Places on a keyboard, named after the American layout. The numbers are those of the USB standard.</summary>
public enum Key
{
    None = 0,
    /// <summary>
    /// Names without a number count on from the one before: A is 4, so Z is 29 and Digit1 follows
    /// at 30. A name inserted within a run would shift the ones after it.
    /// </summary>
    A = 4, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    Digit1 = 30, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9, Digit0,
    Enter = 40, Escape, Backspace, Tab, Space, Minus, Equals, LeftBracket, RightBracket, Backslash,
    Semicolon = 51, Apostrophe, Grave, Comma, Period, Slash, CapsLock,
    F1 = 58, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12, PrintScreen, ScrollLock, Pause,
    Insert = 73, Home, PageUp, Delete, End, PageDown, Right, Left, Down, Up,
    NumLock = 83, PadDivide, PadMultiply, PadMinus, PadPlus, PadEnter,
    Pad1 = 89, Pad2, Pad3, Pad4, Pad5, Pad6, Pad7, Pad8, Pad9, Pad0, PadPeriod,
    Menu = 101,
    LeftControl = 224, LeftShift, LeftAlt, LeftCommand, RightControl, RightShift, RightAlt, RightCommand,
}
