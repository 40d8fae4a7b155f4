/*
 * Translates SDL scancodes to keys through a table that is built once, when the class is
 * initialized.
 */
using Kiv.Engine.Input;
using SDL;

namespace Kiv.Engine.Platform;

internal static class KeyMap
{
    private static readonly Key[] Keys = Build();

    /// <summary>
    /// The cast turns negative codes into huge numbers, so one comparison rejects codes on both
    /// sides of the table.
    /// </summary>
    public static Key Find(SDL_Scancode code) => (uint)code < Keys.Length ? Keys[(int)code] : Key.None;

    /// <summary>Both lists of keys are in the order of the USB standard, so whole ranges can be assigned at once.</summary>
    private static Key[] Build()
    {
        // The right GUI key is the highest code mapped below, so it sets the length. Entries that
        // no range fills keep the default value of Key.
        var keys = new Key[(int)SDL_Scancode.SDL_SCANCODE_RGUI + 1];
        Map(SDL_Scancode.SDL_SCANCODE_A, Key.A, Key.Z);
        Map(SDL_Scancode.SDL_SCANCODE_1, Key.D1, Key.D9);
        Map(SDL_Scancode.SDL_SCANCODE_0, Key.D0, Key.D0);
        Map(SDL_Scancode.SDL_SCANCODE_RETURN, Key.Return, Key.Backslash);
        Map(SDL_Scancode.SDL_SCANCODE_SEMICOLON, Key.Semicolon, Key.F12);
        Map(SDL_Scancode.SDL_SCANCODE_INSERT, Key.Insert, Key.Up);
        Map(SDL_Scancode.SDL_SCANCODE_KP_ENTER, Key.KeypadEnter, Key.KeypadEnter);
        Map(SDL_Scancode.SDL_SCANCODE_KP_1, Key.Keypad1, Key.Keypad9);
        Map(SDL_Scancode.SDL_SCANCODE_KP_0, Key.Keypad0, Key.Keypad0);
        Map(SDL_Scancode.SDL_SCANCODE_LCTRL, Key.LeftControl, Key.RightSuper);
        return keys;

        void Map(SDL_Scancode code, Key first, Key last)
        {
            // Includes the last key, and moves the scancode along with it, so both ranges must
            // have the same order and no differing gaps.
            for (var key = first; key <= last; key++)
                keys[(int)code++] = key;
        }
    }
}
