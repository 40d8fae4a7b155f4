using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

public enum EButtonSound
{
    kNone,
    kBtnPositive,
    kBtnNegative,
}

/// <summary>A button that calls the click handler of its view-model field.</summary>
[TemplateKind("button")]
public class JOVButton : JOVButtonBase, IJOVControl
{
    public ProxyData? ProxyData;

    [FieldPath(typeof(ProxyData.ButtonField)), Authored]
    public string OnClickHandlerName = "";

    public ProxyData.ButtonField? ProxyField;

    /// <summary>Shown while the button is enabled.</summary>
    [Authored]
    public Graphic? EnabledImage;

    /// <summary>Shown while the button is disabled.</summary>
    [Authored]
    public Graphic? DisabledImage;

    [Authored("sound")]
    public EButtonSound ButtonSound = EButtonSound.kBtnPositive;

    public override bool Answers => Interactable || ProxyField?.Refused != null;

    public virtual void Init() { }

    public virtual bool UpdateBindingProxy()
    {
        ProxyData = JOVDefaultControls.GetProxyDataInParent(this);
        if (ProxyData == null)
            return false;
        ProxyField = null;
        // Replaces only the handler of this binding, because rows add their own handlers to the same event.
        Clicked -= RaiseFieldHandler;
        if (string.IsNullOrEmpty(OnClickHandlerName))
            return true;
        ProxyField = ProxyData.Resolve<ProxyData.ButtonField>(OnClickHandlerName, this);
        if (ProxyField == null)
            return false;
        ProxyField.OnChangedEvent = null;
        // Other buttons may share the field, and must go on following it.
        ProxyField.Enabled.OnChangedEnable -= SetEnable;
        Clicked += RaiseFieldHandler;
        SetEnable(Interactable);
        ProxyField.Enable = Interactable;
        ProxyField.Enabled.OnChangedEnable += SetEnable;
        ProxyField.IsDefault.OnChangedEvent = isDefault => IsDefault = isDefault;
        ProxyField.LeadOn = () => EventSystem.Current?.LeadOn(Object);
        return true;
    }

    /// <summary>Enables or disables the control and shows the matching picture. The view model isn't changed.</summary>
    public void SetEnable(bool value)
    {
        if (EnabledImage.IsAlive())
            EnabledImage.Object.ActiveSelf = value;
        if (DisabledImage.IsAlive())
            DisabledImage.Object.ActiveSelf = !value;
        Interactable = value;
        if (!value)
            UnregisterControl();
    }

    public void PlayButtonSound()
    {
        if (ButtonSound != EButtonSound.kNone)
            UiSound.Play(ButtonSound == EButtonSound.kBtnPositive ? UiSound.Positive : UiSound.Negative);
    }

    public override void OnPointerClick(PointerEvent pointer)
    {
        if (!Interactable)
            ProxyField?.Refused?.Invoke();
        else if (CanClick)
            base.OnPointerClick(pointer);
    }

    public override void OnSubmit()
    {
        if (!Interactable)
            ProxyField?.Refused?.Invoke();
        else
            base.OnSubmit();
    }

    protected override void Click()
    {
        if (!IsActive || !Interactable)
            return;
        PlayButtonSound();
        base.Click();
    }

    protected override void OnDestroy()
    {
        if (ProxyField == null)
            return;
        ProxyField.Value = null;
        ProxyField.Enabled.OnChangedEnable -= SetEnable;
    }

    private void RaiseFieldHandler()
    {
        if (CanClick)
            ProxyField?.Value.SafeInvoke();
    }
}
