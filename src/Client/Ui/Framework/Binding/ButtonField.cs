namespace Kiv.Client.Ui;

public partial class ProxyData
{
    /// <summary>A button. The value is the click handler, which is read at the moment of the click.</summary>
    public class ButtonField : ProxyField<Action?>
    {
        public readonly EnabledField Enabled = new();

        /// <summary>Whether a drag that starts on the button also moves the controls behind it.</summary>
        public readonly BoolField ForwardDragEvents = new(true);

        /// <summary>Whether the keyboard focus starts on this button. If that never changes, the template sets it instead.</summary>
        public readonly BoolField IsDefault = new();

        /// <summary>True while the button's request waits for its reply.</summary>
        public readonly BoolField Busy = new();

        /// <summary>Runs when the player clicks the disabled button. It explains why the button is disabled.</summary>
        public Action? Refused;

        /// <summary>
        /// Moves the focus to this control after the player has chosen something by keyboard. The control sets this action.
        /// </summary>
        public Action? LeadOn;

        // Only buttons that report holds call the following actions.
        public Action? OnPointerDown;
        public Action? OnPointerUp;
        public Action? OnPointerEnter;
        public Action? OnPointerExit;
        public Action? OnPointerHold;
        public Action? OnPointerRelease;

        public bool Enable
        {
            get => Enabled.Value;
            set => Enabled.Value = value;
        }

        public void SetEnable(bool value) => Enabled.Value = value;
    }

    /// <summary>An on-off switch. If the screen refuses a change, the control shows the old state again.</summary>
    public class ToggleField : ProxyField<bool>
    {
        public readonly EnabledField Enabled = new(true);

        /// <summary>Called with the new value before it is set. Returns false to refuse the change.</summary>
        public Func<bool, bool>? WillAcceptChange;

        /// <summary>Switches the control as if the player had clicked it.</summary>
        public Action? ExecuteToggle = Nothing;

        /// <inheritdoc cref="ButtonField.LeadOn"/>
        public Action? LeadOn;

        private static readonly Action Nothing = static () => { };

        public override bool Value
        {
            get => ValueField;
            set
            {
                if (value != ValueField)
                    SetValue(WillAcceptChange?.Invoke(value) == false ? ValueField : value, true);
            }
        }
    }

    /// <summary>Tabs or radio buttons. When the group is bound, it fills the list with the toggles below it.</summary>
    public class ToggleGroupField() : ProxyField<List<ToggleField>>([])
    {
        public Action? OnChangedToggleEvent = static () => { };

        public override List<ToggleField> Value
        {
            get => ValueField;
            set => SetValue(value, true);
        }

        /// <summary>Returns -1 if no toggle is on.</summary>
        public int GetSelectedIndex() => Value.FindIndex(static toggle => toggle.Value);
    }
}
