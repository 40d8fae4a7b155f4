using Kiv.Engine.Input;

namespace Kiv.Client.Match;

/// <summary>Methods that check several keys or all game pads at once.</summary>
public static class InputStateExtensions
{
    public static bool IsAnyHeld(this InputState input, IReadOnlyList<Key> keys) => Any(input, keys, static (input, key) => input.IsHeld(key));

    public static bool WasAnyPressed(this InputState input, IReadOnlyList<Key> keys) => Any(input, keys, static (input, key) => input.WasPressed(key));

    public static bool WasPressed(this InputState input, PadButton button) => Any(button, input.Pads, static (button, pad) => pad.WasPressed(button));

    /// <summary>Whether the user has pressed the right mouse button.</summary>
    public static bool WasRightClicked(this InputState input) =>
        Any(input, input.Events, static (_, one) => one is PointerButtonEvent { Button: PointerButton.Right, IsDown: true });

    /// <summary>Whether the user has pressed the key or button that opens the pause menu.</summary>
    public static bool WasStopPressed(this InputState input) => input.WasPressed(Key.Escape) || input.WasPressed(PadButton.Start);

    /// <summary>
    /// Whether the user has pressed the key or button that opens the score table, the settings or the other buttons of a match.
    /// </summary>
    public static bool WasTabPressed(this InputState input) => input.WasPressed(Key.Tab) || input.WasPressed(PadButton.Back);

    public static bool IsDown(this InputState input, PadButton button) =>
        Any(button, input.Pads, static (button, pad) => pad.IsDown(button));

    // PERF: runs in every frame. The state is a parameter so that no delegate has to be allocated.
    private static bool Any<TState, T>(TState state, IReadOnlyList<T> items, Func<TState, T, bool> test)
    {
        for (var i = 0; i < items.Count; i++)
            if (test(state, items[i]))
                return true;
        return false;
    }
}
