using Kiv.Engine.Input;
using R3;

namespace Kiv.Client.Match;

public enum EGameKeyType
{
    kBubble,
    kSkill1,
    kSkill2,
    kSuperSkill,
}

/// <summary>Reports whether the user is using one of the player's four actions, on any device. Lessons wait for these actions.</summary>
public static class GameKey
{
    private static readonly (IReadOnlyList<Key> Keys, PadButton Button)[] Deeds = CreateDeeds(new GameKeys());

    public static bool IsHeld(EGameKeyType type)
    {
        var input = Host.Current.Input;
        var (keys, button) = Deeds[(int)type];
        return keys.Any(input.IsHeld) || input.Pads.Any(pad => pad.IsHeld(button));
    }

    public static bool WasPressed(EGameKeyType type)
    {
        var input = Host.Current.Input;
        var (keys, button) = Deeds[(int)type];
        return keys.Any(input.WasPressed) || input.Pads.Any(pad => pad.WasPressed(button));
    }

    /// <summary>The first of the keyboard keys that trigger this action.</summary>
    public static Key KeyOf(EGameKeyType type) => Deeds[(int)type].Keys[0];

    public static bool IsAnyHeld => Enum.GetValues<EGameKeyType>().Any(IsHeld);

    public static bool IsTouched => Host.Current.Input.Touches.Count > 0;

    /// <summary>Sends a value in every frame in which the action is held.</summary>
    public static Observable<Unit> Observe(EGameKeyType type) => Observable.EveryUpdate().Where(_ => IsHeld(type));

    private static (IReadOnlyList<Key>, PadButton)[] CreateDeeds(GameKeys keys) =>
        [(keys.Bubble, PadButton.South), (keys.BasicSkill1, PadButton.West), (keys.BasicSkill2, PadButton.North), (keys.SuperSkill, PadButton.East)];
}
