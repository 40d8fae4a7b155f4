using Kiv.Engine.Scene;
using Kiv.Engine.Templates;

namespace Kiv.Engine.Ui;

/// <summary>Keeps the focus inside while it is visible, for example in a menu. The mouse can still reach the controls outside.</summary>
[TemplateKind("focusscope")]
public class FocusScope : Component
{
    private static readonly List<FocusScope> Open = [];

    /// <summary>The last opened scope that isn't covered by another window, or null.</summary>
    public static FocusScope? Current => Open.FindLast(static scope => !scope.IsCovered);

    internal Rect Area => Object.GetOrAdd<UiRect>().GetWorldArea();

    // What covers the screen only for a moment doesn't count, so that Escape still closes the menu that the player sees.
    private bool IsCovered => EventSystem.Current is not { IsBrieflyCovered: true }
        && FocusStop.GetHit(Area.Center) is { } hit && FocusStop.GetScreen(hit)?.SortingOrder > FocusStop.GetScreen(Object)?.SortingOrder;

    /// <summary>
    /// Closes the scope after Escape, or when the player uses a control outside it. Returns false if it can't be closed in this way.
    /// </summary>
    public virtual bool TryClose() => false;

    protected override void OnEnable() => Open.Add(this);

    protected override void OnDisable() => Open.Remove(this);
}

/// <summary>
/// Marks controls that get the focus only if the player moves it there. They aren't the main part of a screen, for example the chat.
/// </summary>
[TemplateKind("aside")]
public sealed class FocusAside : Component
{
    /// <summary>
    /// Whether this is the bar that all screens share. Arrow keys move the focus there only if there is hardly anything else in that
    /// direction.
    /// </summary>
    [Authored("isbar")]
    public bool IsBar { get; set; }
}
