using Kiv.Engine.Scene;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui.Framework.Motion;

/// <summary>While its object is active, everything in the element around it is drawn pale: a button for what isn't open yet.</summary>
[TemplateKind("pale")]
public sealed class Pale : Component
{
    private const float Alpha = 0.62f;

    protected override void OnEnable() => Show(Alpha);

    protected override void OnDisable() => Show(1);

    private void Show(float alpha) => Object.Parent!.GetOrAdd<Fade>().Alpha = alpha;
}
