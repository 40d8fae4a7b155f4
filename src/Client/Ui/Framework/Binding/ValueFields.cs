namespace Kiv.Client.Ui;

public partial class ProxyData
{
    /// <summary>When the player moves the slider, <see cref="OnChangeNotify"/> runs after the value has changed.</summary>
    public class SliderField : ProxyField<float>
    {
        public Action<float>? OnChangeNotify;

        public float MinValue { get; set; }
        public float MaxValue { get; set; }

        public override float Value
        {
            get => ValueField;
            set
            {
                if (ValueField != value)
                    SetValue(value, true);
            }
        }

        public void SetUIValueChanged(float value)
        {
            SetValue(value, false);
            OnChangeNotify?.Invoke(value);
        }

        public override void ClearChangedEvent()
        {
            base.ClearChangedEvent();
            OnChangeNotify = null;
        }
    }

    public class ScrollBarField : ProxyField<float>
    {
        public Action<float>? OnChangedScrollValue;

        public override void ClearChangedEvent()
        {
            base.ClearChangedEvent();
            OnChangedScrollValue = null;
        }
    }

    /// <summary>A text field, with the commands that a screen can send to it.</summary>
    public class InputField() : ProxyField<string>("")
    {
        private static readonly Action Nothing = static () => { };

        public readonly EnabledField Enabled = new();

        /// <summary>Runs whenever the player edits the text. The flag is true when they have finished editing.</summary>
        public Action<string, bool>? OnChangeNotify = static (_, _) => { };

        /// <summary>Inserts a text at the cursor.</summary>
        public Action<string>? InsertText = static _ => { };
        public Action? SetFocus = Nothing;
        public Action? ForceCloseKeyboard = Nothing;

        /// <summary>The screen sets this to receive clicks.</summary>
        public Action? OnClick = Nothing;

        public EInputUpdateTime UpdateTime { get; set; }
        public string OldValue { get; private set; } = "";

        public override string Value
        {
            get => ValueField;
            set
            {
                if (ValueField == null || !string.Equals(ValueField, value, StringComparison.Ordinal))
                    SetValue(value, true);
            }
        }

        public bool Enable
        {
            get => Enabled.Value;
            set => Enabled.Value = value;
        }

        public void SetEnable(bool value) => Enabled.Value = value;

        public void SetUIValueChanged(string value, bool isEnd)
        {
            OldValue = ValueField;
            SetValue(value, false);
            OnChangeNotify?.Invoke(value, isEnd);
        }

        public override void ClearChangedEvent()
        {
            base.ClearChangedEvent();
            OnChangeNotify = null;
        }
    }

    /// <summary>Reports presses and releases on an element, even if another control covers it.</summary>
    public class DetectedPointerField : ProxyField<bool>
    {
        public Action? OnPointerDown = static () => { };
        public Action? OnPointerUp = static () => { };
    }

    public class ChatBubbleField : ProxyField<string?>
    {
        public Action<string?>? OnSetTextEvent;

        public void SetText(string? text) => OnSetTextEvent?.Invoke(text);
    }

    /// <summary>The value is an action that closes the popup. It runs when the player clicks elsewhere.</summary>
    public class MiniPopupField : ProxyField<Action?>
    {
        public readonly BoolField CheckOnMouseUp = new();
    }

    public class LayoutElementField : ProxyField<string?>
    {
        public Action<float>? OnSetMinWidth = static _ => { };
        public Action<float>? OnSetMinHeight = static _ => { };
        public Action<float>? OnSetPreferredWidth = static _ => { };
        public Action<float>? OnSetPreferredHeight = static _ => { };
        public Action<float>? OnSetFlexibleWidth = static _ => { };
        public Action<float>? OnSetFlexibleHeight = static _ => { };

        public void SetMinWidth(float value) => OnSetMinWidth?.Invoke(value);
        public void SetMinHeight(float value) => OnSetMinHeight?.Invoke(value);
        public void SetPreferredWidth(float value) => OnSetPreferredWidth?.Invoke(value);
        public void SetPreferredHeight(float value) => OnSetPreferredHeight?.Invoke(value);
        public void SetFlexibleWidth(float value) => OnSetFlexibleWidth?.Invoke(value);
        public void SetFlexibleHeight(float value) => OnSetFlexibleHeight?.Invoke(value);
    }
}

/// <summary>Defines when the player's edits are copied into the field.</summary>
public enum EInputUpdateTime
{
    kOnChanged,
    kOnEndEdit,
    kAll,
}
