/*
 * Holds the bindable fields through which the login stage's code fills its views and receives
 * clicks. The classes contain no logic: PopupImplSignup and PopupImplLoginRestriction, for
 * example, open a view, set its values and put their handlers into the button fields.
 */
namespace Kiv.Client.Launch;

public sealed class ProxyData_Login : ProxyData_Title
{
    public readonly BoolField LoginBtnsActive = new(), UserIdentifierLabelActivation = new();
    public readonly StringField UserIdentifierLabel = new(), CountryLabel = new();
    public readonly ButtonField OnGuxLogin = new();
}

public sealed class ProxyData_Signup : ProxyData
{
    public readonly StringField NickNameTitle = new();
    public readonly InputField InputName = new();
    /// <summary>
    /// PopupImplSignup disables OnSignup while a request is under way and enables it again if the
    /// server refuses the name.
    /// </summary>
    public readonly ButtonField OnSignup = new(), OnRandomNickName = new(), ButtonCancel = new();
    public readonly BoolField RandomNickButtonActive = new();

    /// <summary>
    /// The widget itself, needed for the cursor and the character limit; the typed text is read
    /// from InputName.
    /// </summary>
    public JOVInputField NameField = null!;

    /// <summary>The toggles for male, female and no answer.</summary>
    public readonly ToggleGroupField Genders = new();
}

public sealed class ProxyData_RestrictionPopup : ProxyData
{
    public readonly StringField ReasonText = new(), TimeLeftText = new(), SupportText = new();
    public readonly ButtonField CloseButton = new();
}

public sealed class ProxyData_ModeSelect : ProxyData
{
    public readonly ButtonField PvPModeButton = new(), PvEModeButton = new();
    public readonly SpriteField BlockerSprite = new();
    public readonly BoolField ActiveBlocker = new();
}
