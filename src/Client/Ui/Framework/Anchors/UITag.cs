using System.Numerics;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>Names an element for code that doesn't know its template, such as the spotlight of a tutorial.</summary>
[TemplateKind("tag")]
public sealed class UITag : Component
{
    [Authored("name")]
    public string Tag = "";

    /// <summary>Width and height, twice.</summary>
    public readonly record struct StRectSize(float MinX, float MinY, float MaxX, float MaxY);

    public string GetTag() => Tag;

    public UiRect? GetRectTransform() => Object.Get<UiRect>();

    public StRectSize GetRect() => GetRectTransform() is { Size: var size } ? new(size.X, size.Y, size.X, size.Y) : default;

    /// <summary>The middle of the element in the world.</summary>
    public Vector3 GetPosition() =>
        GetRectTransform() is { } rect ? Vector3.Transform(new Vector3(rect.Rect.Center, 0), Transform.World) : Vector3.Zero;
}
