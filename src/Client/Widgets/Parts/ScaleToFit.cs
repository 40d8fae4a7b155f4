using System.Numerics;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Widgets;

/// <summary>Makes an element that is drawn for one size as large as its parent allows, letters and all.</summary>
[TemplateKind("scaletofit")]
public sealed class ScaleToFit : Component
{
    private UiRect? _parent;

    protected override void OnEnable()
    {
        _parent = Object.Get<UiRect>()!.Parent;
        // The root of a template with a size has that size too: the room is its holder's.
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
