using Kiv.Engine.Drawing;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>
/// A control with content that needs several drawing orders, beginning with this one. Templates leave the following orders free for it.
/// </summary>
internal interface IOrderSpan
{
    int SortingOrder { get; set; }
}

internal static class SortingOrders
{
    /// <summary>The number of drawing orders that an anchor needs.</summary>
    public const int AnchorSpan = 30;

    /// <summary>Draws an element in front of everything else in its slot, such as the characters beside a speaker.</summary>
    public static void BringToFront(SceneObject element)
    {
        var order = element.Parent?.FindAbove<Canvas>()?.SortingOrder ?? 0;
        element.GetOrAdd<Canvas>().SortingOrder = order - order % SlotTable.BandSize + SlotTable.BandSize - 1;
    }

    /// <summary>
    /// Moves the drawing orders of everything below an object, so that they begin at <paramref name="start"/>. Needed for objects that were
    /// created elsewhere.
    /// </summary>
    public static void Shift(SceneObject top, int start)
    {
        var canvases = top.FindAll<Canvas>(includeInactive: true);
        var renderers = top.FindAll<Renderer>(includeInactive: true);
        var spans = top.FindAll<IOrderSpan>(includeInactive: true);
        var lowest = canvases.Select(static canvas => canvas.SortingOrder)
            .Concat(renderers.Select(static renderer => renderer.SortOrder)).DefaultIfEmpty(start).Min();
        foreach (var canvas in canvases)
            canvas.SortingOrder += start - lowest;
        foreach (var renderer in renderers)
        {
            renderer.SortOrder += start - lowest;
            renderer.SortingLayer = Layers.Ui;
        }
        foreach (var span in spans)
            span.SortingOrder += start - lowest;
    }
}
