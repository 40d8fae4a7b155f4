namespace Kiv.Client.Ui;

public partial class ProxyData
{
    /// <summary>The player's changes reach the screen through <see cref="OnChangeNotify"/> and only then the value.</summary>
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

    /// <summary>A text input, with the commands that a screen can give it.</summary>
    public class InputField() : ProxyField<string>("")
    {
        private static readonly Action Nothing = static () => { };

        public readonly EnabledField Enabled = new();

        /// <summary>Runs at the player's edits; the flag is set when editing has ended.</summary>
        public Action<string, bool>? OnChangeNotify = static (_, _) => { };

        /// <summary>Inserts at the caret.</summary>
        public Action<string>? InsertText = static _ => { };
        public Action? SetFocus = Nothing;
        public Action? ForceCloseKeyboard = Nothing;

        /// <summary>Heard by the screen.</summary>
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

    /// <summary>Presses and releases on an element, whatever lies over it.</summary>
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

    /// <summary>The value dismisses the popup; it is called when the player touches elsewhere.</summary>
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

/// <summary>When the player's edits are written into the field.</summary>
public enum EInputUpdateTime
{
    kOnChanged,
    kOnEndEdit,
    kAll,
}
