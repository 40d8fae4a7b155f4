using Kiv.Client.Match;
using Kiv.Client.Widgets;
using Kiv.Engine.Input;
using Kiv.Engine.Ui;
using Kiv.Simulation.Events;

namespace Kiv.Client.Tutorials;

/// <summary>The keys with which the player continues in a lesson, and the names of keys in its texts.</summary>
public static class TutorialKeys
{
    private static readonly GameKeys Keys = new();

    /// <summary>The marks that stand for buttons in texts.</summary>
    public static IReadOnlyList<(string Mark, GamepadComponentType Part)> Marks { get; } =
    [
        ("[move]", GamepadComponentType.kJoyStick), ("[bubble]", GamepadComponentType.kLaunchBubble), ("[skill1]", GamepadComponentType.kSkill1),
        ("[skill2]", GamepadComponentType.kSkill2), ("[super]", GamepadComponentType.kSuperSkill),
    ];

    /// <summary>Only a new key press counts. Otherwise a key that the player still holds from the match would skip several texts.</summary>
    public static bool WasGameKeyPressed => !IsBoxOpen && !WentBack && Enum.GetValues<EGameKeyType>().Any(GameKey.WasPressed);

    /// <summary>
    /// Whether the player has pressed Enter, the right mouse button or a key for an action. Keys for walking don't count, because a player who
    /// is on the move would miss the text.
    /// </summary>
    public static bool WasConfirmed => WasGameKeyPressed
        || !IsBoxOpen && (Input.WasPressed(Key.Return) || Input.WasPressed(Key.KeypadEnter) || Input.WasRightClicked());

    public static bool WasClicked => !IsBoxOpen && Input.Touches.Any(static touch => touch.Phase == TouchPhase.Ended);

    /// <summary>On a game pad, the button for the super skill is also the one that goes back in menus.</summary>
    private static bool WentBack => EventSystem.Current is { UsesKeys: true } && Input.WasPressed(PadButton.East);

    /// <summary>
    /// The device of which the texts speak. Over a match, this is the one with which the player walks, as on the buttons of the match.
    /// </summary>
    public static Device Device =>
        KivUIs.Instance.GetSlotStatus(UISlotType.kInGame_GamePadView) == UISlotStatus.kUnloaded ? Input.Device : SteeringDevice.Current;

    /// <summary>What the player presses to read on.</summary>
    public static string NameOfNext => Device == Device.Keys ? "Enter" : NameToPress(GamepadComponentType.kLaunchBubble);

    private static bool IsBoxOpen => SharedOkCancelMessagebox.Instance.IsShowing || PopupImplQuitApplication.IsOpen;
    private static InputState Input => Host.Current.Input;

    /// <summary>
    /// Calls this action when the player presses the key for going back, until the returned object is disposed. Open controls and questions
    /// handle the key first.
    /// </summary>
    public static IDisposable OnBack(Action leave) => Host.Current.On(FramePhase.Input, () =>
    {
        if (IsBoxOpen || !Input.WasPressed(Key.Escape) && !Input.WasPressed(PadButton.East))
            return;
        EventSystem.Current?.TakeCancel();
        leave();
    }, order: 1);

    /// <summary>
    /// Calls this action now, and again each time the player changes to another device, until the returned object is disposed. Use it for
    /// everything that names keys and stays on the screen.
    /// </summary>
    public static IDisposable OnEachDevice(Action show)
    {
        var device = Device;
        show();
        return Host.Current.On(FramePhase.Input, () =>
        {
            if (Device == device)
                return;
            device = Device;
            show();
        }, order: 1);
    }

    /// <summary>
    /// Returns the text for the player's current device. Instead of [move], [bubble], [skill1], [skill2] and [super], it names the player's
    /// own keys. For a player who uses the mouse, it shows the pictures of the buttons, if they are on the screen.
    /// </summary>
    public static string Text(string key, params object[] args) => Marks.Aggregate(DeviceWords.Get(Device, key, args),
        static (text, mark) => text.Contains(mark.Mark) ? text.Replace(mark.Mark, Show(mark.Part)) : text);

    /// <summary>Returns the name of the button's key, or "Click" for a player who uses the mouse.</summary>
    public static string NameToPress(GamepadComponentType part) => Device == Device.Mouse ? I18N.Get("DEVICE:WORD_CLICK") : NameOf(part);

    public static string NameOf(GamepadComponentType part)
    {
        var hasPad = Input.UsesPad;
        return part switch
        {
            GamepadComponentType.kJoyStick => DeviceWords.Get(Device, "TUTORIAL:WORD_MOVE"),
            GamepadComponentType.kSkill1 => Keys.NameOf(EInputType.kNormalSkill01Button, hasPad),
            GamepadComponentType.kSkill2 => Keys.NameOf(EInputType.kNormalSkill02Button, hasPad),
            GamepadComponentType.kSuperSkill => Keys.NameOf(EInputType.kSuperSkillButton, hasPad),
            _ => Keys.NameOf(EInputType.kBubbleButton, hasPad),
        };
    }

    private static string Show(GamepadComponentType part) => Device == Device.Mouse && ButtonText.FindPicture(part) != null
        ? ButtonText.TagOf(part, size: 34) : $"<b><color=#D9480F>{NameOf(part)}</color></b>";
}
