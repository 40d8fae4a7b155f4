/*
 * Binds a slider and a scroll bar to their fields in the view model. In both, UpdateBindingProxy
 * resolves the field, takes over its value and subscribes in both directions. Changes of the field
 * are written to Value, and changes of the control go back through OnChangedValueNotify or Report.
 * A new binding first unsubscribes from the old field.
 */
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>A slider or gauge. It hides its fill at the lowest value.</summary>
[TemplateKind("slider")]
public sealed class JOVSlider : Slider, IJOVControl
{
    public ProxyData? ProxyData;

    [FieldPath(typeof(ProxyData.SliderField)), Authored]
    public string SliderFieldName = "";

    public ProxyData.SliderField? ProxyField;

    public override float Value
    {
        get => base.Value;
        set
        {
            // Set before the comparison below, so the fill is also right when the value equals the
            // stored one. With a MinValue of 0, the value 0 hides the fill and 0.1 shows it.
            if (FillRect.IsAlive())
                FillRect.Object.ActiveSelf = MinValue < value;
            if (StoredValue != value)
                base.Value = value;
        }
    }

    public bool UpdateBindingProxy()
    {
        ProxyData = JOVDefaultControls.GetProxyDataInParent(this);
        if (ProxyData == null)
            return false;
        // Detached until the end of the binding, so that taking over the field's value isn't
        // reported as a change by the player.
        ValueChanged -= OnChangedValueNotify;
        // A slider without a name is valid and works unbound. The scroll bar returns false in this
        // case.
        if (string.IsNullOrEmpty(SliderFieldName))
            return true;
        if (ProxyField != null)
            ProxyField.OnChangedEvent -= OnChangedValue;
        ProxyField = ProxyData.Resolve<ProxyData.SliderField>(SliderFieldName, this);
        if (ProxyField == null)
            return false;
        (ProxyField.MinValue, ProxyField.MaxValue) = (MinValue, MaxValue);
        Value = ProxyField.Value;
        ProxyField.OnChangedEvent += OnChangedValue;
        ValueChanged += OnChangedValueNotify;
        return true;
    }

    public void OnChangedValueNotify(float value)
    {
        // Without a listener in OnChangeNotify, the new value isn't passed to the field.
        if (ProxyField?.OnChangeNotify != null)
            ProxyField.SetUIValueChanged(value);
    }

    protected override void OnDestroy()
    {
        if (ProxyField != null)
            ProxyField.OnChangedEvent -= OnChangedValue;
        ValueChanged -= OnChangedValueNotify;
    }

    private void OnChangedValue(float value) => Value = value;
}

/// <summary>
/// Passes its position to the field's OnChangedScrollValue and follows the value of the field.
/// </summary>
[TemplateKind("scrollbar")]
public sealed class JOVScrollBar : ScrollBar, IJOVControl
{
    public ProxyData? ProxyData;

    [FieldPath(typeof(ProxyData.ScrollBarField)), Authored]
    public string BindingFieldName = "";

    public ProxyData.ScrollBarField? ProxyField;

    public bool UpdateBindingProxy()
    {
        ProxyData = JOVDefaultControls.GetProxyDataInParent(this);
        if (ProxyData == null || string.IsNullOrEmpty(BindingFieldName))
            return false;
        // Has to happen while ProxyField still refers to the old field. Otherwise that field would
        // go on moving this bar.
        if (ProxyField != null)
            ProxyField.OnChangedEvent -= OnChanged;
        ProxyField = ProxyData.Resolve<ProxyData.ScrollBarField>(BindingFieldName, this);
        if (ProxyField == null)
            return false;
        Value = ProxyField.Value;
        ProxyField.OnChangedEvent += OnChanged;
        // Removing first keeps a single subscription, however often the bar is bound.
        ValueChanged -= Report;
        ValueChanged += Report;
        return true;
    }

    protected override void OnDestroy()
    {
        if (ProxyField != null)
            ProxyField.OnChangedEvent -= OnChanged;
    }

    private void OnChanged(float value) => Value = value;

    private void Report(float value) => ProxyField?.OnChangedScrollValue?.Invoke(value);
}
