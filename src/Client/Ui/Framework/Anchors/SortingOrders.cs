using Kiv.Engine.Drawing;
using Kiv.Engine.Scene;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui.Framework.Anchors;

/// <summary>A control whose content takes sorting orders of its own, counted from the one it is given.</summary>
internal interface IOrderSpan
{
    int SortingOrder { get; set; }
    int SortingOrderSize { get; }
}

/// <summary>Numbers what a template draws, so that templates stack without knowing of each other.</summary>
internal static class SortingOrders
{
    /// <summary>An anchor keeps room for this many different orders.</summary>
    public const int AnchorSpan = 30;

    /// <summary>
    /// Gives everything below an object consecutive orders in place of its authored ones. What shared an order goes on
    /// sharing one; after an anchor or a holder as many orders are left free as its content takes.
    /// </summary>
    /// <param name="except">A component on the object itself that is not counted.</param>
    public static void Number(SceneObject top, int start, Component? except)
    {
        var items = new List<(int Key, int Span, Component Component)>();
        foreach (var canvas in top.FindAll<Canvas>(includeInactive: true))
            if (canvas != except)
                items.Add((canvas.SortingOrder, 1, canvas));
        foreach (var renderer in top.FindAll<Renderer>(includeInactive: true))
            items.Add((renderer.SortOrder, 1, renderer));
        foreach (var anchor in top.FindAll<JOVObjectAnchor>(includeInactive: true))
            items.Add((anchor.SortingOrder, AnchorSpan, anchor));
        foreach (var holder in top.FindAll<JOVGameControlHolder>(includeInactive: true))
            if (holder.Object != top)
                items.Add((holder.SortingOrder, holder.SortingOrderSize, holder));

        var (order, previous, span) = (start, -1, 1);
        foreach (var item in items.OrderBy(static item => item.Key))
        {
            if (item.Key == previous)
            {
                span = Math.Max(span, item.Span);
            }
            else
            {
                order += span;
                (previous, span) = (item.Key, item.Span);
            }
            Set(item.Component, order);
        }
    }

    private static void Set(Component component, int order)
    {
        switch (component)
        {
            case Canvas canvas:
                canvas.SortingOrder = order;
                break;
            case Renderer renderer:
                (renderer.SortOrder, renderer.SortingLayer) = (order, Layers.Ui);
                break;
            case IOrderSpan content:
                content.SortingOrder = order;
                break;
        }
    }
}
