using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>
/// Gives its element its preferred size, but makes it at least as wide as another one prefers to be. A panel can follow the width of its title
/// in this way.
/// </summary>
[TemplateKind("fit")]
public sealed class LayoutElementSizeFitter : Component, IUpdate
{
    public UiRect? TargetRectTransform;

    public void Update()
    {
        if (TargetRectTransform == null || Object.Get<UiRect>() is not { } rect)
            return;
        var element = Object.GetOrAdd<LayoutElement>();
        var wanted = UiLayout.Measure(TargetRectTransform, 0).Preferred * TargetRectTransform.Transform.Scale.X;
        var width = Math.Max(element.PreferredWidth, wanted);
        var height = element.PreferredHeight > 0 ? element.PreferredHeight : rect.Size.Y;
        if (element.MinWidth == width && rect.Size.Y == height)
            return;
        element.MinWidth = width;
        rect.SetSize(new(width, height));
    }
}
