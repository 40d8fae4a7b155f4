using Kiv.Engine.Templates;

namespace Kiv.Client.Ui;

/// <summary>Hides the previous element while its own object is active.</summary>
[TemplateKind("instead")]
public sealed class Instead : Component
{
    protected override void OnEnable() => Replaced.ActiveSelf = false;

    protected override void OnDisable() => Replaced.ActiveSelf = true;

    private SceneObject Replaced => Object.Parent!.Children[Object.SiblingIndex - 1];
}
