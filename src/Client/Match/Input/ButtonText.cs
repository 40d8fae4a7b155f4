using Kiv.Engine.Drawing;
using Kiv.Engine.Templates;

namespace Kiv.Client.Match;

/// <summary>
/// A text that can show the pictures on the buttons over a match. Players who use the mouse see them where others read the name of a key.
/// </summary>
[TemplateKind("buttontext")]
public sealed class ButtonText : JOVText
{
    /// <summary>Returns the tag that shows the button's picture.</summary>
    public static string TagOf(GamepadComponentType button, int size) => $"<size={size}><quad name={button} /></size>";

    /// <summary>
    /// Null while the button isn't on the screen. A player with a mouse sees its right button in place of the bubble button, because it
    /// places bubbles wherever the pointer is.
    /// </summary>
    public static Sprite? FindPicture(GamepadComponentType button)
    {
        if (button == GamepadComponentType.kLaunchBubble && !Host.Current.Input.HasBeenTouched)
            return JOVResources.Load<Sprite>("UI/Ingame/right_click");
        var pad = KivUIs.Instance.FindProxyBySlotType<ProxyData_GamePad>(UISlotType.kInGame_GamePadView);
        var icon = button switch
        {
            GamepadComponentType.kLaunchBubble => pad?.BubbleIcon,
            GamepadComponentType.kSkill1 => pad?.Skills[(int)ESkillButton.kBasicSkill1].Icon,
            GamepadComponentType.kSkill2 => pad?.Skills[(int)ESkillButton.kBasicSkill2].Icon,
            GamepadComponentType.kSuperSkill => pad?.Skills[(int)ESkillButton.kSuperSkill].Icon,
            _ => null,
        };
        return icon?.Value;
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        Pictures = static name => Enum.TryParse<GamepadComponentType>(name, out var button) ? FindPicture(button) : null;
    }
}
