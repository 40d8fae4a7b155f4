/*
 * Polls SDL's event queue and turns each event into at most one engine event, except that a
 * pressed key can also add its letter as text. Read drives this: Translate handles window, key and
 * text events and passes the rest to TranslatePointer, then to TranslatePad. Pointer and touch
 * positions come out in pixels from the lower left corner. Two tables outlive a call: the open
 * gamepads, which Rumble and Dispose also use, and the fingers on the screen, whose places in the
 * list number the touches.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using SDL;
using static SDL.SDL3;

namespace Kiv.Engine.Platform;

/// <summary>Converts the events of the system to those of the engine.</summary>
internal sealed unsafe class EventReader(GameWindow window) : IDisposable
{
    /// <summary>
    /// The handles are stored as nint, because a pointer type can't be a generic argument. This
    /// class owns them and closes each one on removal or in Dispose.
    /// </summary>
    private readonly Dictionary<SDL_JoystickID, nint> _pads = [];
    /// <summary>
    /// A default entry marks a free place. Places are reused but not removed, so that the numbers
    /// of the other fingers stay the same.
    /// </summary>
    private readonly List<SDL_FingerID> _fingers = [];

    public void Read(List<InputEvent> events)
    {
        SDL_Event next;
        // Starts as false in each call, so letters are only added after an event of the same batch
        // has chosen a place to write.
        var maySpell = false;
        while (SDL_PollEvent(&next))
        {
            if (Translate(in next) is not { } translated)
                continue;
            events.Add(translated);
            maySpell |= Host.ChoosesWhereToWrite(translated);
            // In a slow frame, the click on a text field arrives together with the first keys. The system hasn't converted these keys to
            // letters, because no field was active yet.
            if (maySpell && translated is KeyEvent { IsDown: true } && Spell(in next.key) is { } letter)
                events.Add(new TextEvent(letter));
        }
    }

    public void Rumble(TimeSpan duration)
    {
        // For SDL, 0 means that the vibration never ends.
        if (duration <= TimeSpan.Zero)
            return;
        // Both motors run at about half strength, because SDL's largest value is 0xFFFF.
        foreach (var pad in _pads.Values)
            SDL_RumbleGamepad((SDL_Gamepad*)pad, 0x8000, 0x8000, (uint)duration.TotalMilliseconds);
    }

    public void Dispose()
    {
        foreach (var pad in _pads.Values)
            SDL_CloseGamepad((SDL_Gamepad*)pad);
    }

    private string? Spell(in SDL_KeyboardEvent key)
    {
        // While text input is active, the system sends the letters itself, and spelling them here
        // would double them. Keys pressed with Ctrl, Alt or the system key are shortcuts, not
        // text.
        if (window.TakesText || (key.mod & (SDL_Keymod.SDL_KMOD_CTRL | SDL_Keymod.SDL_KMOD_ALT | SDL_Keymod.SDL_KMOD_GUI)) != 0)
            return null;
        var letter = (uint)SDL_GetKeyFromScancode(key.scancode, key.mod, false);
        // Drops control characters such as Enter (13) and Delete (127). Keys without a character,
        // such as the arrows, have codes far above char.MaxValue in SDL, so they are dropped too.
        return letter is >= ' ' and < char.MaxValue and not 127 ? $"{(char)letter}" : null;
    }

    private InputEvent? Translate(in SDL_Event e)
    {
        switch ((SDL_EventType)e.type)
        {
            case SDL_EventType.SDL_EVENT_QUIT:
                return new QuitEvent();
            case SDL_EventType.SDL_EVENT_KEY_DOWN or SDL_EventType.SDL_EVENT_KEY_UP:
                return new KeyEvent(KeyMap.Find(e.key.scancode), e.key.down, e.key.repeat);
            case SDL_EventType.SDL_EVENT_TEXT_INPUT:
                return new TextEvent(Marshal.PtrToStringUTF8((nint)e.text.text) ?? "");
            case SDL_EventType.SDL_EVENT_TEXT_EDITING:
                var text = Marshal.PtrToStringUTF8((nint)e.edit.text) ?? "";
                // A negative start means that no caret position is known, so the caret goes to the
                // end of the text.
                return new CompositionEvent(text, e.edit.start < 0 ? text.Length : CaretIndex(text, e.edit.start));
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED:
                return new FocusEvent(true);
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST:
                return new FocusEvent(false);
            case SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED:
                return new VisibilityEvent(false);
            case SDL_EventType.SDL_EVENT_WINDOW_RESTORED:
                return new VisibilityEvent(true);
            case SDL_EventType.SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED or SDL_EventType.SDL_EVENT_WINDOW_DISPLAY_SCALE_CHANGED:
                // Must come before the event is created, because it updates the three values that
                // the event carries.
                window.Measure();
                return new ResizeEvent(window.Width, window.Height, window.DisplayScale);
            default:
                // A mouse event that TranslatePointer ignores also reaches TranslatePad, which has
                // no case for it and returns null.
                return TranslatePointer(in e) ?? TranslatePad(in e);
        }
    }

    private InputEvent? TranslatePointer(in SDL_Event e)
    {
        switch ((SDL_EventType)e.type)
        {
            // SDL reports each touch also as a mouse event. Those are ignored, because the touch itself is reported too.
            case SDL_EventType.SDL_EVENT_MOUSE_MOTION when e.motion.which != SDL_TOUCH_MOUSEID:
                return new PointerMoveEvent(window.ToPixels(e.motion.x, e.motion.y));
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN or SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP when e.button.which != SDL_TOUCH_MOUSEID:
                return Button(e.button.button) is { } button
                    ? new PointerButtonEvent(button, e.button.down, window.ToPixels(e.button.x, e.button.y)) : null;
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                return new WheelEvent(new Vector2(e.wheel.x, e.wheel.y));
            case SDL_EventType.SDL_EVENT_FINGER_DOWN:
                return Touch(in e.tfinger, TouchPhase.Began);
            case SDL_EventType.SDL_EVENT_FINGER_MOTION:
                return Touch(in e.tfinger, TouchPhase.Moved);
            case SDL_EventType.SDL_EVENT_FINGER_UP:
                return Touch(in e.tfinger, TouchPhase.Ended);
            case SDL_EventType.SDL_EVENT_FINGER_CANCELED:
                return Touch(in e.tfinger, TouchPhase.Canceled);
            default:
                return null;
        }
    }

    private InputEvent? TranslatePad(in SDL_Event e)
    {
        switch ((SDL_EventType)e.type)
        {
            case SDL_EventType.SDL_EVENT_GAMEPAD_ADDED:
                // SDL reports buttons and axes only for opened gamepads. If opening fails, the
                // engine isn't told of the connection.
                var opened = SDL_OpenGamepad(e.gdevice.which);
                if (opened == null)
                    return null;
                _pads[e.gdevice.which] = (nint)opened;
                return new PadConnectionEvent((int)e.gdevice.which, true);
            case SDL_EventType.SDL_EVENT_GAMEPAD_REMOVED:
                // A gamepad that couldn't be opened has no entry and nothing to close, but its
                // removal is still reported.
                if (_pads.Remove(e.gdevice.which, out var pad))
                    SDL_CloseGamepad((SDL_Gamepad*)pad);
                return new PadConnectionEvent((int)e.gdevice.which, false);
            case SDL_EventType.SDL_EVENT_GAMEPAD_BUTTON_DOWN or SDL_EventType.SDL_EVENT_GAMEPAD_BUTTON_UP:
                // The buttons and axes of the engine have the same numbers as those of the system.
                return Enum.IsDefined((PadButton)e.gbutton.button)
                    ? new PadButtonEvent((int)e.gbutton.which, (PadButton)e.gbutton.button, e.gbutton.down) : null;
            case SDL_EventType.SDL_EVENT_GAMEPAD_AXIS_MOTION:
                var axis = (PadAxis)e.gaxis.axis;
                // The raw range is -32768 to 32767, so the lowest value would give slightly less
                // than -1 without the limit.
                var value = Math.Max(-1, e.gaxis.value / 32767f);
                // SDL's vertical axes grow downwards. They are negated, so a stick pushed fully up
                // gives 1.
                return new PadAxisEvent((int)e.gaxis.which, axis, axis is PadAxis.LeftY or PadAxis.RightY ? -value : value);
            default:
                return null;
        }
    }

    private TouchEvent Touch(in SDL_TouchFingerEvent touch, TouchPhase phase)
    {
        // Fingers A and B get the numbers 1 and 2. If A is lifted, its place becomes free, and the
        // next finger gets 1 while B keeps 2.
        var index = _fingers.IndexOf(touch.fingerID);
        if (index < 0)
        {
            index = _fingers.IndexOf(default);
            if (index < 0)
            {
                index = _fingers.Count;
                _fingers.Add(default);
            }
            _fingers[index] = touch.fingerID;
        }
        // Frees the place for later fingers. The index stays valid for the event below, so the
        // last event of a touch has the same number as its first.
        if (phase is TouchPhase.Ended or TouchPhase.Canceled)
            _fingers[index] = default;
        // SDL gives positions from 0 to 1, counted from the upper left corner. In a window 720
        // pixels high, a y of 0.25 becomes 540.
        return new TouchEvent(index + 1, phase, new Vector2(touch.x * window.Width, (1 - touch.y) * window.Height));
    }

    private static PointerButton? Button(byte number) => number switch
    {
        1 => PointerButton.Left,
        2 => PointerButton.Middle,
        3 => PointerButton.Right,
        _ => null,
    };

    /// <summary>The system counts whole characters, but strings count units of 16 bits.</summary>
    private static int CaretIndex(string text, int characters)
    {
        // In a text of "a", an emoji made of a surrogate pair, and "b", 2 characters give the
        // index 3, just before "b". A count beyond the end gives the length of the text.
        var index = 0;
        for (; characters > 0 && index < text.Length; characters--)
            index += char.IsSurrogatePair(text, index) ? 2 : 1;
        return index;
    }
}
