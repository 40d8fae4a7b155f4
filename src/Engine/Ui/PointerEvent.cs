using System.Numerics;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;

namespace Kiv.Engine.Ui;

/// <summary>The movement of a pointer from its press to its release. Positions are in canvas units from the middle of the screen.</summary>
public sealed class PointerEvent
{
    /// <summary>The number of the finger. 0 is the mouse.</summary>
    public int Id { get; init; }

    public PointerButton Button { get; internal set; }
    public Vector2 Position { get; internal set; }
    public Vector2 Delta { get; internal set; }
    public Vector2 PressPosition { get; internal set; }

    /// <summary>The steps of the mouse wheel, for scroll events.</summary>
    public Vector2 Scroll { get; internal set; }

    /// <summary>The object under the pointer.</summary>
    public SceneObject? Hit { get; internal set; }

    /// <summary>The object that received the press.</summary>
    public SceneObject? Pressed { get; internal set; }

    /// <summary>The object that the player is dragging, or will drag once the pointer has moved far enough.</summary>
    public SceneObject? Dragged { get; internal set; }

    public bool IsDragging { get; internal set; }

    /// <summary>False after the press has become a drag of another control. The release is then no click.</summary>
    public bool CanClick { get; set; }

    /// <summary>Passes a drag that has just begun on to another control. The release is then no click.</summary>
    public void HandOver(SceneObject target)
    {
        (Dragged, CanClick) = (target, false);
        EventSystem.Send<IBeginDrag>(target, this, static (handler, at) => handler.OnBeginDrag(at));
    }

    internal SceneObject? Clicked;
    internal readonly List<SceneObject> Hovered = [];
}

public interface IPointerEnter { void OnPointerEnter(PointerEvent pointer); }
public interface IPointerExit { void OnPointerExit(PointerEvent pointer); }
public interface IPointerDown { void OnPointerDown(PointerEvent pointer); }
public interface IPointerUp { void OnPointerUp(PointerEvent pointer); }

/// <summary>Called when the player releases the pointer over the control that received the press.</summary>
public interface IPointerClick { void OnPointerClick(PointerEvent pointer); }

public interface IBeginDrag { void OnBeginDrag(PointerEvent pointer); }
public interface IDrag { void OnDrag(PointerEvent pointer); }
public interface IEndDrag { void OnEndDrag(PointerEvent pointer); }
public interface IScroll { void OnScroll(PointerEvent pointer); }

/// <summary>Called when the player presses Enter or the lower button of a gamepad while the control is selected.</summary>
public interface ISubmit { void OnSubmit(); }

/// <summary>Called when the player presses Escape or the right button of a gamepad. Returns whether the control has used it.</summary>
public interface ICancel { bool OnCancel(); }

public interface ISelect { void OnSelect(); }
public interface IDeselect { void OnDeselect(); }

/// <summary>
/// A control that arrow keys and the stick can change while it is selected. Directions that it doesn't use move the focus.
/// </summary>
public interface IMove
{
    bool Takes(Vector2 direction);
    void OnMove(Vector2 direction);

    /// <summary>
    /// Returns whether the control always uses this direction. Otherwise the focus moves on once the control has reached its end.
    /// </summary>
    bool Keeps(Vector2 direction) => Takes(direction);
}
