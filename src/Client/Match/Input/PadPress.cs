using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Match;

/// <summary>
/// A button of the pad. It reacts when it is pressed, not when it is released, and never takes the keyboard's focus. It moves down while it
/// is held.
/// </summary>
[TemplateKind("press")]
public sealed class PadPress : Component, IJOVControl, IPointerDown, IPointerUp, IPointerEnter, IPointerExit
{
    private const float Depth = 4;

    private ProxyData.ButtonField? _field;
    private bool _isDown;

    [FieldPath(typeof(ProxyData.ButtonField)), Authored("field")]
    public string FieldName = "";

    /// <summary>The element that moves down while the button is held.</summary>
    [Authored("face")]
    public UiRect? Face;

    public bool UpdateBindingProxy()
    {
        _field = JOVDefaultControls.GetProxyDataInParent(this)?.Resolve<ProxyData.ButtonField>(FieldName, this);
        return _field != null;
    }

    public void OnPointerDown(PointerEvent pointer)
    {
        Sink(true);
        _field?.OnPointerDown?.Invoke();
    }

    public void OnPointerUp(PointerEvent pointer)
    {
        Sink(false);
        _field?.OnPointerUp?.Invoke();
    }

    public void OnPointerEnter(PointerEvent pointer) => _field?.OnPointerEnter?.Invoke();

    public void OnPointerExit(PointerEvent pointer) => _field?.OnPointerExit?.Invoke();

    protected override void OnDisable()
    {
        _field?.OnPointerExit?.Invoke();
        if (_isDown)
            OnPointerUp(new PointerEvent());
    }

    private void Sink(bool isDown)
    {
        if (_isDown == isDown)
            return;
        _isDown = isDown;
        if (Face.IsAlive())
            Face.AnchoredPosition += new System.Numerics.Vector2(0, isDown ? -Depth : Depth);
    }
}
