using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>
/// Binds the outline colour of a text to a field. A text that is bound to a string field doesn't need this, because that field also
/// contains the outline colour.
/// </summary>
[TemplateKind("outline")]
public sealed class JOVOutline : Component, IJOVControl
{
    [FieldPath(typeof(ProxyData.OutlineField)), Authored("field")]
    public string ProxyFieldName = "";

    public ProxyData.OutlineField? ProxyField;

    public void Init() => UpdateBindingProxy();

    public bool UpdateBindingProxy()
    {
        if (JOVDefaultControls.GetProxyDataInParent(this) is not { } model)
            return false;
        if (string.IsNullOrEmpty(ProxyFieldName))
            return true;
        ProxyField = model.Resolve<ProxyData.OutlineField>(ProxyFieldName, this);
        ProxyField?.OnSetColor = SetColor;
        return true;
    }

    public void SetColor(Color color) => Object.Get<Label>()?.OutlineColor = color;
}
