using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Widgets;

/// <summary>Makes a <c>scroll</c> element in a column as high as its content, up to a limit. Higher content gets a scroll bar.</summary>
[TemplateKind("scrolllimit")]
public sealed class ScrollLimit : Component, ILayoutSource, ILayoutGroup
{
    private float _arrangedHeight = -1;

    [Authored]
    public float Limit;

    private ScrollRect Scroll => field ??= Object.Get<ScrollRect>()!;
    private float ContentHeight => Scroll.Content is { } content ? UiLayout.Measure(content, 1).Preferred : 0;

    public LayoutSize Measure(int axis) => axis == 0 ? default : new(0, Math.Min(ContentHeight, Limit), 0);

    public void Arrange(int axis)
    {
        if (axis == 0 || ContentHeight == _arrangedHeight)
            return;
        _arrangedHeight = ContentHeight;
        Scroll.Enabled = _arrangedHeight > Limit;
        Scroll.VerticalBar?.Object.ActiveSelf = Scroll.Enabled;
        Scroll.Content?.AnchoredPosition = default;
    }
}
