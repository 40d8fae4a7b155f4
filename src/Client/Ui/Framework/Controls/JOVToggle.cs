/*
 * Keeps an on-off state in IsOnField and mirrors it in ProxyField.Value. Clicks, submits and the
 * field's ExecuteToggle go through InternalToggle to Set, which checks the group's rule, writes
 * the field, switches the other toggles off, updates the pictures and raises OnValueChanged.
 * Changes that start in the field arrive in ForceRefreshValue, which only updates state and
 * pictures. A toggle without a group binds itself in Init, while a group gives its toggles their
 * fields through Follow.
 */
using Kiv.Engine.Input;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

public enum EToggleTransition
{
    kNone,
    kFade,
}

/// <summary>An on-off control with separate pictures for on, off and disabled.</summary>
[TemplateKind("toggle")]
public sealed class JOVToggle : JOVButtonBase, IJOVControl
{
    public ProxyData? ProxyData;

    /// <summary>Used only if the toggle doesn't belong to a group.</summary>
    [FieldPath(typeof(ProxyData.ToggleField)), Authored]
    public string IsOnFieldName = "";

    public ProxyData.ToggleField? ProxyField;

    /// <summary>The member of the view model that is called with the new state.</summary>
    [Authored("change")]
    public string OnChangedHandlerName = "";

    [Authored("transition")]
    public EToggleTransition ToggleTransition = EToggleTransition.kFade;

    [Authored]
    public Graphic? CheckImage;

    [Authored]
    public Graphic? UncheckImage;

    [Authored]
    public Graphic? DisabledImage;

    [Authored("group")]
    public JOVToggleGroup? GroupField;

    [Authored("on")]
    public bool IsOnField = true;

    /// <summary>
    /// Kept so that the next binding can remove exactly this handler from OnValueChanged.
    /// </summary>
    private Action<bool>? _modelHandler;

    /// <summary>Raised when the player switches the toggle, or when code does so for them.</summary>
    public event Action<bool>? OnValueChanged;

    public override Component? ChoiceGroup => GroupField;

    public bool IsOn
    {
        get => IsOnField;
        set => Set(value);
    }

    public JOVToggleGroup? Group
    {
        get => GroupField;
        set
        {
            GroupField = value;
            SetToggleGroup(value, true);
            PlayEffect();
        }
    }

    public void Init()
    {
        // In a group, the group's own binding supplies the field.
        if (GroupField == null)
            UpdateBindingProxy();
    }

    public bool UpdateBindingProxy()
    {
        ProxyData = JOVDefaultControls.GetProxyDataInParent(this);
        if (ProxyData == null)
            return false;
        var found = true;
        if (!string.IsNullOrEmpty(IsOnFieldName))
        {
            ProxyField = ProxyData.Resolve<ProxyData.ToggleField>(IsOnFieldName, this);
            found = ProxyField != null;
            if (ProxyField != null)
            {
                // The state from the template wins over the field's value. On the first binding,
                // the write comes before Follow, so it doesn't call this toggle back.
                ProxyField.Value = IsOnField;
                Follow(ProxyField);
                ForceRefreshValue(ProxyField.Value);
            }
        }
        // An empty name counts as success. If only the field is missing, the handler is still
        // bound, but the result stays false.
        if (string.IsNullOrEmpty(OnChangedHandlerName))
            return found;
        OnValueChanged -= _modelHandler;
        _modelHandler = ProxyData.Resolve<Action<bool>>(OnChangedHandlerName, this);
        if (_modelHandler == null)
            return false;
        OnValueChanged += _modelHandler;
        return found;
    }

    /// <summary>
    /// Does nothing if the state is the same, or if the field is missing or disabled. The group
    /// passes false for sendCallback when it switches the others off, so one choice raises one
    /// event.
    /// </summary>
    public void Set(bool value, bool sendCallback = true)
    {
        if (IsOnField == value || ProxyField is not { Enabled.Value: true })
            return;
        // An inactive toggle is treated as if it had no group: it can go off as the last one, and
        // it doesn't switch the others off.
        var group = IsActive ? GroupField : null;
        if (group is { AllowSwitchOff: false } && !value)
        {
            // Keeps one toggle on. If only this one is on, the call ends here. If another is on
            // too, this one may go off.
            var on = group.GetTogglesSwitchedOn();
            if (on.Count == 0 || on.Count == 1 && on[0] == this)
                return;
        }
        IsOnField = value;
        // The write can lead back into ForceRefreshValue and change IsOnField. The steps after it
        // therefore read IsOnField again instead of trusting the argument.
        ProxyField.Value = value;
        // If the screen refused the change, the toggle is off again, and the others must stay as they are.
        if (value && IsOnField && group != null)
            group.NotifyToggleOn(this);
        PlayEffect();
        if (sendCallback)
            OnValueChanged?.Invoke(IsOnField);
    }

    public void SetToggleGroup(JOVToggleGroup? newGroup, bool isSetMemberValue)
    {
        var old = GroupField;
        if (isSetMemberValue)
            GroupField = newGroup;
        GroupField?.RegisterToggle(this);
        if (newGroup != null && newGroup != old && IsOnField && IsActive)
            GroupField!.NotifyToggleOn(this);
    }

    public void PlayEffect()
    {
        // An unbound toggle is drawn as enabled. One of the three states is shown at a time, and
        // disabled replaces both on and off.
        var enabled = ProxyField?.Enabled.Value ?? true;
        Show(CheckImage, IsOnField && enabled);
        Show(UncheckImage, !IsOnField && enabled);
        Show(DisabledImage, !enabled);
        IsChosen = IsOnField;
    }

    public void ExecuteToggle() => InternalToggle();

    /// <summary>
    /// Doesn't ask the group, write the field or raise OnValueChanged, because the change comes
    /// from the field itself.
    /// </summary>
    public void ForceRefreshValue(bool value)
    {
        IsOnField = value;
        PlayEffect();
    }

    public void OnChangedEnabled(bool enabled)
    {
        Interactable = enabled;
        PlayEffect();
        if (!enabled)
            UnregisterControl();
    }

    public override void OnPointerClick(PointerEvent pointer)
    {
        if (!CanClick)
            return;
        // Sounds for any button and even if Set then refuses the change, but only the left button
        // switches.
        UiSound.Play(UiSound.Positive);
        if (pointer.Button == PointerButton.Left)
            InternalToggle();
    }

    public override void OnSubmit() => InternalToggle();

    /// <summary>
    /// Assigns the handlers instead of adding them, so following the same field again doesn't stack
    /// them up.
    /// </summary>
    internal void Follow(ProxyData.ToggleField field)
    {
        ProxyField = field;
        field.OnChangedEvent = ForceRefreshValue;
        field.Enabled.OnChangedEvent = OnChangedEnabled;
        field.ExecuteToggle = ExecuteToggle;
        field.LeadOn = () => EventSystem.Current?.LeadOn(Object);
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        // The field's value replaces the local state each time the control is enabled.
        if (ProxyField != null)
            IsOnField = ProxyField.Value;
        PlayEffect();
    }

    protected override void OnDestroy()
    {
        // Removes only this toggle's own handler. If another toggle follows the field by now, its
        // command stays.
        if (ProxyField != null)
            ProxyField.ExecuteToggle -= ExecuteToggle;
        GroupField?.UnregisterToggle(this);
    }

    private void InternalToggle()
    {
        // Only player input and ExecuteToggle are checked here. Code that sets IsOn goes directly
        // to Set, so it can also switch an inactive toggle.
        if (IsActive && Interactable)
            Set(!IsOnField);
    }

    private static void Show(Graphic? image, bool isShown)
    {
        if (image.IsAlive())
            image.Object.ActiveSelf = isShown;
    }
}
