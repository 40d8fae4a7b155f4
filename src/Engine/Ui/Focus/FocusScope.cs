using Kiv.Engine.Scene;
using Kiv.Engine.Templates;

namespace Kiv.Engine.Ui;

/// <summary>Keeps the focus inside while it is shown, although a pointer still reaches what lies around it: a drop-down, a menu.</summary>
[TemplateKind("focusscope")]
public class FocusScope : Component
{
    private static readonly List<FocusScope> Open = [];

    /// <summary>The one that opened last, unless a window has opened over it since.</summary>
    public static FocusScope? Current => Open.FindLast(static scope => !scope.IsCovered);

    internal Rect Area => Object.GetOrAdd<UiRect>().GetWorldArea();

    private bool IsCovered =>
        FocusStop.GetHit(Area.Center) is { } hit && FocusStop.GetScreen(hit)?.SortingOrder > FocusStop.GetScreen(Object)?.SortingOrder;

    /// <summary>For Escape, and for a control beside it that is used. False when it doesn't close that way.</summary>
    public virtual bool TryClose() => false;

    protected override void OnEnable() => Open.Add(this);

    protected override void OnDisable() => Open.Remove(this);
}

/// <summary>The focus comes to the controls below only by the player's wish: they stand beside what a screen is about, as the chat does.</summary>
[TemplateKind("aside")]
public sealed class FocusAside : Component
{
    /// <summary>It is the same over all screens, so arrows lead there only where little else lies in their way.</summary>
    [Authored("isbar")]
    public bool IsBar { get; set; }
}
