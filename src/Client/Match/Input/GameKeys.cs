using Kiv.Engine.Input;
using Kiv.Simulation.Events;

namespace Kiv.Client.Match;

/// <summary>The keyboard keys of one player. An action can have several keys; its button on the screen shows the first one.</summary>
public sealed record GameKeys
{
    private const int PictureSize = 18;

    public IReadOnlyList<Key> Left { get; init; } = [Key.Left, Key.A];
    public IReadOnlyList<Key> Right { get; init; } = [Key.Right, Key.D];
    public IReadOnlyList<Key> Up { get; init; } = [Key.Up, Key.W];
    public IReadOnlyList<Key> Down { get; init; } = [Key.Down, Key.S];
    public IReadOnlyList<Key> Bubble { get; init; } = [Key.Space];
    public IReadOnlyList<Key> BasicSkill1 { get; init; } = [Key.D1, Key.Z];
    public IReadOnlyList<Key> BasicSkill2 { get; init; } = [Key.D2, Key.X];
    public IReadOnlyList<Key> SuperSkill { get; init; } = [Key.D3, Key.C];

    internal IEnumerable<IReadOnlyList<Key>> Buttons => [Bubble, BasicSkill1, BasicSkill2, SuperSkill];

    internal IEnumerable<Key> All => [.. Left, .. Right, .. Up, .. Down, .. Buttons.SelectMany(static keys => keys)];

    /// <summary>The name of the key or game pad button for an action.</summary>
    public string NameOf(EInputType deed, bool onGamePad) => deed switch
    {
        EInputType.kNormalSkill01Button => onGamePad ? "X" : NameOf(BasicSkill1[0]),
        EInputType.kNormalSkill02Button => onGamePad ? "Y" : NameOf(BasicSkill2[0]),
        EInputType.kSuperSkillButton => onGamePad ? "B" : NameOf(SuperSkill[0]),
        _ => onGamePad ? "A" : NameOf(Bubble[0]),
    };

    /// <summary>What places a bubble: a key, a button of the game pad, or the picture of a mouse button.</summary>
    public string NameOfBubble(Device device) =>
        device == Device.Mouse ? ButtonText.TagOf(GamepadComponentType.kLaunchBubble, PictureSize) : NameOf(EInputType.kBubbleButton, device == Device.Pad);

    /// <summary>How the player walks: the keys, the symbol of the game pad's directional buttons, or a click.</summary>
    public string NameOfMoving(Device device) => device switch
    {
        Device.Mouse => I18N.Get("DEVICE:WORD_CLICK"),
        Device.Pad => "\u271a",
        _ when Left[0] == Key.Left => "\u2190 \u2191 \u2193 \u2192",
        _ => $"{NameOf(Up[0])} {NameOf(Left[0])} {NameOf(Down[0])} {NameOf(Right[0])}",
    };

    public static string NameOf(Key key) => key switch
    {
        >= Key.D0 and <= Key.D9 => $"{key - Key.D0}",
        Key.Space => I18N.Get("DEVICE:WORD_SPACE"),
        _ => Host.Current.Platform.NameOf(key),
    };
}
