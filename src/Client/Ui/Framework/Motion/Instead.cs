using Kiv.Engine.Templates;

namespace Kiv.Client.Ui;

/// <summary>While its object is active, the element before it is not.</summary>
[TemplateKind("instead")]
public sealed class Instead : Component
{
    protected override void OnEnable() => Replaced.ActiveSelf = false;

    protected override void OnDisable() => Replaced.ActiveSelf = true;

    private SceneObject Replaced => Object.Parent!.Children[Object.SiblingIndex - 1];
}
