/*
 * Links an object's active state to a boolean field: binding writes the state to the field once,
 * then the field's change event drives the object. A true result from binding means only that a
 * view model was found, even if no field was.
 */
namespace Kiv.Client.Ui;

/// <summary>Shows or hides its object. When it is bound, it copies the template's state into the field.</summary>
public sealed class JOVActive : Component, IJOVControl
{
    public ProxyData? ProxyData;
    public string TextFieldName = "";
    public ProxyData.BoolField? ProxyField;

    public bool UpdateBindingProxy()
    {
        ProxyData = JOVDefaultControls.GetProxyDataInParent(this);
        if (ProxyData == null)
            return false;
        if (string.IsNullOrEmpty(TextFieldName))
            return true;
        // Binding can run repeatedly, so the old subscription goes first; otherwise handlers would
        // pile up.
        if (ProxyField != null)
            ProxyField.OnChangedEvent -= OnChanged;
        ProxyField = ProxyData.Resolve<ProxyData.BoolField>(TextFieldName, this);
        if (ProxyField == null)
            return true;
        ProxyField.Value = Object.ActiveSelf;
        ProxyField.OnChangedEvent += OnChanged;
        return true;
    }

    public void OnChanged(bool value)
    {
        if (Object.IsAlive())
            Object.ActiveSelf = value;
    }

    protected override void OnDestroy()
    {
        if (ProxyField != null)
            ProxyField.OnChangedEvent -= OnChanged;
    }
}
