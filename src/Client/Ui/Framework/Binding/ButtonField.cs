namespace Kiv.Client.Ui;

public partial class ProxyData
{
    /// <summary>A button: the value is its click handler, read at the moment of the click.</summary>
    public class ButtonField : ProxyField<Action?>
    {
        public readonly EnabledField Enabled = new();

        /// <summary>Whether a drag that starts on the button reaches what lies behind it.</summary>
        public readonly BoolField ForwardDragEvents = new(true);

        /// <summary>The focus begins there. A template whose default never changes says so by itself.</summary>
        public readonly BoolField IsDefault = new();

        /// <summary>While its request waits for the reply.</summary>
        public readonly BoolField Busy = new();

        /// <summary>A click while the button is disabled: says why it is.</summary>
        public Action? Refused;

        /// <summary>Set by the control: the focus goes there after a choice that was made by keys.</summary>
        public Action? LeadOn;

        // Heard only by buttons that report holds.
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

    /// <summary>A switch. Screens may veto a change; the control then shows the old state again.</summary>
    public class ToggleField : ProxyField<bool>
    {
        public readonly EnabledField Enabled = new(true);

        /// <summary>Asked with the new value before it counts.</summary>
        public Func<bool, bool>? WillAcceptChange;

        /// <summary>Switches as a tap would.</summary>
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

    /// <summary>Tabs or radio buttons. The group fills the list from the toggles below it when it binds.</summary>
    public class ToggleGroupField() : ProxyField<List<ToggleField>>([])
    {
        public Action? OnChangedToggleEvent = static () => { };

        public override List<ToggleField> Value
        {
            get => ValueField;
            set => SetValue(value, true);
        }

        /// <summary>-1 when none is on.</summary>
        public int GetSelectedIndex() => Value.FindIndex(static toggle => toggle.Value);
    }
}
