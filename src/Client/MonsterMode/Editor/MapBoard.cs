using System.Numerics;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.MonsterMode;

/// <summary>
/// The area of the map in the editor. Direction keys move the cursor from cell to cell; at the edge they move the focus to the next
/// control.
/// </summary>
[TemplateKind("mapboard")]
public sealed class MapBoard : Selectable, IMove, ISubmit, IPointerClick, IDrag
{
    public Func<Vector2, bool> CanMove { get; set; } = static _ => false;
    public Action<Vector2>? Moved { get; set; }
    public Action? Submitted { get; set; }

    /// <summary>Called with the place of a click, in units of the canvas.</summary>
    public Action<Vector2>? Clicked { get; set; }

    /// <summary>Called with the distance since the last call, in units of the canvas.</summary>
    public Action<Vector2>? Dragged { get; set; }

    public bool HasFocus => EventSystem.Current is { ShowsFocus: true } events && events.Selected == Object;

    public override UiRect FocusRect => field ??= UiRect.Create("Cursor", Object);

    public bool Keeps(Vector2 direction) => false;

    public bool Takes(Vector2 direction) => CanMove(direction);

    public void OnMove(Vector2 direction) => Moved?.Invoke(direction);

    public void OnSubmit() => Submitted?.Invoke();

    public void OnPointerClick(PointerEvent pointer)
    {
        if (!pointer.IsDragging)
            Clicked?.Invoke(pointer.Position);
    }

    public void OnDrag(PointerEvent pointer) => Dragged?.Invoke(pointer.Delta);
}
