/*
 * Binds a label to a string field of the proxy data that its parents provide. UpdateBindingProxy
 * resolves the field by name, subscribes to its events and then hands the label's own colours to
 * it; later events write text and colours into the label. Init does nothing here, so the binding
 * starts only with a call of UpdateBindingProxy.
 */
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>
/// A text that is bound to a field. It shows only later changes of the field, not the value at the time of binding. So screens bind it
/// first and set the value afterwards.
/// </summary>
[TemplateKind("text")]
public class JOVText : Label, IJOVControl
{
    /// <summary>Screens set this text to show nothing.</summary>
    public const string ERASE_STRING = " ";

    public ProxyData? ProxyData;

    [FieldPath(typeof(ProxyData.StringField)), Authored]
    public string TextFieldName = "";

    /// <summary>
    /// JOVLocalize leaves the label alone while this field's value isn't empty, and the single
    /// space of ERASE_STRING counts as a value.
    /// </summary>
    public ProxyData.StringField? ProxyField;

    public virtual void Init() { }

    public virtual bool UpdateBindingProxy()
    {
        ProxyData = JOVDefaultControls.GetProxyDataInParent(this);
        if (ProxyData == null || string.IsNullOrEmpty(TextFieldName))
            return false;
        // Without this, binding again to the same field would run each handler twice per change.
        Leave();
        ProxyField = ProxyData.Resolve<ProxyData.StringField>(TextFieldName, this);
        if (ProxyField == null)
            return false;
        ProxyField.OnChangedEvent += OnChanged;
        ProxyField.OnChangedColorEvent += OnChangeColor;
        ProxyField.OnChangedOutlineColor += OnChangeOutlineColor;
        ProxyField.OnChangedShadowColor += OnChangeShadowColor;
        ProxyField.OnChangedGradientStartColor += OnChangeGradientStartColor;
        ProxyField.OnChangedGradientEndColor += OnChangeGradientEndColor;
        ProxyField.SetColorValue(Color, false);
        // With an Outline of 0, the field gets the text colour instead of OutlineColor. A shadow
        // with alpha 0 is treated alike.
        ProxyField.SetOutlineColorValue(Outline > 0 ? OutlineColor : Color, false);
        ProxyField.SetShadowColorValue(ShadowColor.A > 0 ? ShadowColor : Color, false);
        ProxyField.SetGradientStartColorValue(Color, false);
        ProxyField.SetGradientEndColorValue(LowerColor ?? Color, false);
        return true;
    }

    protected override void OnDestroy() => Leave();

    private void OnChanged(string? value) => Text = value ?? "";

    private void OnChangeColor(Color color) => Color = color;

    private void OnChangeOutlineColor(Color color) => OutlineColor = color;

    private void OnChangeShadowColor(Color color)
    {
        if (Shadow != default)
            ShadowColor = color;
    }

    private void OnChangeGradientStartColor(Color color)
    {
        // A null LowerColor means no gradient, so the change is ignored. Otherwise the start
        // colour shares Color with OnChangeColor, and the later event wins.
        if (LowerColor != null)
            Color = color;
    }

    private void OnChangeGradientEndColor(Color color)
    {
        if (LowerColor != null)
            LowerColor = color;
    }

    private void Leave()
    {
        if (ProxyField == null)
            return;
        ProxyField.OnChangedEvent -= OnChanged;
        ProxyField.OnChangedColorEvent -= OnChangeColor;
        ProxyField.OnChangedOutlineColor -= OnChangeOutlineColor;
        ProxyField.OnChangedShadowColor -= OnChangeShadowColor;
        ProxyField.OnChangedGradientStartColor -= OnChangeGradientStartColor;
        ProxyField.OnChangedGradientEndColor -= OnChangeGradientEndColor;
    }
}
