using System.Numerics;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Widgets;

/// <summary>Scales an element of fixed size, including its letters, to fill its parent.</summary>
[TemplateKind("scaletofit")]
public sealed class ScaleToFit : Component
{
    private UiRect? _parent;

    protected override void OnEnable()
    {
        _parent = Object.Get<UiRect>()!.Parent;
        // If the parent is the root of a template, it has the template's fixed size. The available space is then that of its own parent.
        if (_parent?.Object.Get<JOVProxyRoot>() != null)
            _parent = _parent.Parent;
        _parent?.SizeChanged += Fit;
        Fit();
    }

    protected override void OnDisable() => _parent?.SizeChanged -= Fit;

    private void Fit()
    {
        if (_parent is not { Width: > 0, Height: > 0 })
            return;
        var ratio = _parent.Size / Object.Get<UiRect>()!.Size;
        Transform.Scale = new Vector3(Math.Min(ratio.X, ratio.Y));
    }
}
