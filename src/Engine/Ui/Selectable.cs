using Kiv.Engine.Scene;
using Kiv.Engine.Templates;

namespace Kiv.Engine.Ui;

public enum ControlState { Normal, Hovered, Pressed, Disabled, Selected }

/// <summary>Shows the state of a control. This is the control on the same object or the nearest one above.</summary>
public interface IControlLook
{
    void ShowState(ControlState state, bool instant);
}

/// <summary>The base of all controls that the player can select.</summary>
public abstract class Selectable : Component, IPointerEnter, IPointerExit, IPointerDown, IPointerUp, ISelect, IDeselect
{
    private static readonly List<Selectable> Live = [];
    private bool _interactable = true;
    private bool _isOver;
    private bool _isDown;
    private bool _isChosen;
    private ControlState? _shown;
    private List<IControlLook>? _looks;

    internal static IReadOnlyList<Selectable> All => Live;

    public UiRect Rect => field ??= Object.GetOrAdd<UiRect>();

    /// <summary>The rectangle around which the focus ring is drawn.</summary>
    public virtual UiRect FocusRect => Rect;

    [Authored("enabled")]
    public bool Interactable
    {
        get => _interactable;
        set
        {
            if (_interactable == value)
                return;
            _interactable = value;
            // If the control is disabled during a press, it may never receive the release.
            _isDown &= value;
            RefreshState();
        }
    }

    /// <summary>Whether the control reacts to a press. Some disabled controls explain why they are disabled.</summary>
    public virtual bool Answers => Interactable;

    /// <summary>Whether the focus can be moved here by keyboard and gamepad.</summary>
    [Authored("focus")]
    public bool TakesFocus { get; set; } = true;

    /// <summary>Whether Enter presses this control while nothing is selected. It is the control for the next step.</summary>
    [Authored]
    public bool IsDefault { get; set; }

    /// <summary>Whether Escape presses this control. It is the control for the way back.</summary>
    [Authored]
    public bool IsCancel { get; set; }

    /// <summary>Whether the control looks selected, as the tab that is open or a card that the player has chosen.</summary>
    public bool IsChosen
    {
        get => _isChosen;
        set
        {
            _isChosen = value;
            RefreshState();
        }
    }

    /// <summary>The group of tabs or choices to which the control belongs. The player chooses one of the group.</summary>
    public virtual Component? ChoiceGroup => null;

    public virtual ControlState State =>
        !_interactable ? ControlState.Disabled
        : _isDown ? ControlState.Pressed
        : _isChosen ? ControlState.Selected
        : _isOver ? ControlState.Hovered
        : ControlState.Normal;

    /// <summary>Returns whether another object's control overlaps this rectangle.</summary>
    public static bool IsAnyIn(UiRect place)
    {
        var area = place.GetWorldArea();
        foreach (var control in Live)
            if (control.Rect.GetSeenArea().Overlaps(area) && !control.Object.IsBelow(place.Object))
                return true;
        return false;
    }

    public virtual void OnPointerEnter(PointerEvent pointer)
    {
        _isOver = true;
        RefreshState();
    }

    public virtual void OnPointerExit(PointerEvent pointer)
    {
        _isOver = false;
        RefreshState();
    }

    public virtual void OnPointerDown(PointerEvent pointer) => SetPressed(true);

    public virtual void OnPointerUp(PointerEvent pointer) => SetPressed(false);

    public virtual void OnSelect() { }

    public virtual void OnDeselect() { }

    protected void SetPressed(bool isDown)
    {
        _isDown = isDown;
        RefreshState();
    }

    /// <summary>Shows a different state from the control's own until the next change.</summary>
    public void ShowState(ControlState state, bool instant)
    {
        _shown = state;
        if (_looks == null)
            CollectLooks(Object, _looks = []);
        foreach (var look in _looks)
            look.ShowState(state, instant);
    }

    protected void RefreshState(bool instant = false)
    {
        if (IsActive && (_shown != State || instant))
            ShowState(State, instant);
    }

    private static void CollectLooks(SceneObject at, List<IControlLook> looks)
    {
        foreach (var component in at.Components)
            if (component is IControlLook look)
                looks.Add(look);
        foreach (var child in at.Children)
            if (child.Get<Selectable>() == null)
                CollectLooks(child, looks);
    }

    protected override void OnEnable()
    {
        Live.Add(this);
        RefreshState(instant: true);
    }

    protected override void OnDisable()
    {
        Live.Remove(this);
        _isOver = _isDown = false;
        _shown = null;
    }
}

/// <summary>Raises <see cref="Clicked"/> when the player clicks the button or presses Enter.</summary>
public class Button : Selectable, IPointerClick, ISubmit
{
    public event Action? Clicked;

    public virtual void OnPointerClick(PointerEvent pointer) => Click();

    public virtual void OnSubmit() => Click();

    protected virtual void Click()
    {
        if (IsActive && Interactable)
            RaiseClicked();
    }

    protected void RaiseClicked()
    {
        foreach (var handler in Delegate.EnumerateInvocationList(Clicked))
        {
            try { handler(); }
            catch (Exception error) { Host.Report(error); }
        }
    }
}
