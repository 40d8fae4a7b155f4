using System.Numerics;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;

namespace Kiv.Engine.Ui;

/// <summary>A pointer's way from its press to its release. Places are in canvas units from the middle of the screen.</summary>
public sealed class PointerEvent
{
    /// <summary>The finger; 0 is the mouse.</summary>
    public int Id { get; init; }

    public PointerButton Button { get; internal set; }
    public Vector2 Position { get; internal set; }
    public Vector2 Delta { get; internal set; }
    public Vector2 PressPosition { get; internal set; }

    /// <summary>Wheel steps, for scroll events.</summary>
    public Vector2 Scroll { get; internal set; }

    /// <summary>What the pointer is over, hit first.</summary>
    public SceneObject? Hit { get; internal set; }

    /// <summary>The object that took the press.</summary>
    public SceneObject? Pressed { get; internal set; }

    /// <summary>The object being dragged, or that would be after the threshold.</summary>
    public SceneObject? Dragged { get; internal set; }

    public bool IsDragging { get; internal set; }

    /// <summary>False once the press became a drag of another control, so that no click follows.</summary>
    public bool CanClick { get; set; }

    /// <summary>Gives a drag that has just begun to another control for good, also when the first one goes. No click follows.</summary>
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

/// <summary>After a release over the control that took the press.</summary>
public interface IPointerClick { void OnPointerClick(PointerEvent pointer); }

public interface IBeginDrag { void OnBeginDrag(PointerEvent pointer); }
public interface IDrag { void OnDrag(PointerEvent pointer); }
public interface IEndDrag { void OnEndDrag(PointerEvent pointer); }
public interface IScroll { void OnScroll(PointerEvent pointer); }

/// <summary>Enter, or the lower button of a game pad, on the selected control.</summary>
public interface ISubmit { void OnSubmit(); }

/// <summary>Escape, or the right button of a game pad. Returns whether it was used.</summary>
public interface ICancel { bool OnCancel(); }

public interface ISelect { void OnSelect(); }
public interface IDeselect { void OnDeselect(); }

/// <summary>A control that direction keys and the stick work while it is selected. Other directions move the selection on.</summary>
public interface IMove
{
    bool Takes(Vector2 direction);
    void OnMove(Vector2 direction);

    /// <summary>Whether it takes the direction for good, and not only until it has come to an edge.</summary>
    bool Keeps(Vector2 direction) => Takes(direction);
}
