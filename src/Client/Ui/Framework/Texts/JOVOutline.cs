using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>Lets a field colour the outline of the text it stands on. Texts bound to a string need none, their field has it.</summary>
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
