using System.Numerics;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>
/// Gives an element a name, so that code can find it without knowing its template. The spotlight of a tutorial uses this.
/// </summary>
[TemplateKind("tag")]
public sealed class UITag : Component
{
    [Authored("name")]
    public string Tag = "";

    /// <summary>The fields hold the width and the height twice.</summary>
    public readonly record struct StRectSize(float MinX, float MinY, float MaxX, float MaxY);

    public string GetTag() => Tag;

    public UiRect? GetRectTransform() => Object.Get<UiRect>();

    public StRectSize GetRect() => GetRectTransform() is { Size: var size } ? new(size.X, size.Y, size.X, size.Y) : default;

    /// <summary>Returns the centre of the element in the world.</summary>
    public Vector3 GetPosition() =>
        GetRectTransform() is { } rect ? Vector3.Transform(new Vector3(rect.Rect.Center, 0), Transform.World) : Vector3.Zero;
}
