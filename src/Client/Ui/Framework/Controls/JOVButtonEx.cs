using System.Collections;
using System.Numerics;
using Kiv.Engine.Input;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>
/// A button that also reports presses, releases and holds. A drag or hold doesn't count as a click. Drags go to the control behind, so that
/// a list also scrolls when the player drags one of its buttons.
/// </summary>
[TemplateKind("hold")]
public sealed class JOVButtonEx : JOVButton, IBeginDrag, IDrag
{
    public const float HOLD_TIME = 0.2f;

    private const float PeekTime = 0.35f;

    /// <summary>
    /// The focus often rests on a button that the player isn't interested in any more, so its tooltip closes after this many seconds.
    /// </summary>
    private const float FocusPeekSeconds = 6;

    private readonly List<Graphic> _raycastResults = [];
    private Routine? _holding;
    private Routine? _peeking;
    private bool _isPeeking;
    private bool _isDown;
    private bool _isUnderMouse;

    /// <summary>A press that moves at least this many canvas units counts as a drag.</summary>
    public int DragThreshold { get; } = 6;

    /// <summary>Whether the current press has lasted long enough to count as a hold.</summary>
    public bool IsHolding { get; private set; }

    /// <summary>Whether the button is held now, by a finger or a key, or because the mouse or the focus rests on it.</summary>
    public bool IsHeld => _isPeeking || _isDown && IsHolding;

    /// <summary>The movement since the last press.</summary>
    public Vector2 Delta { get; private set; }

    [Authored("forward")]
    public bool ForwardDragEvents { get; set; } = true;

    /// <summary>
    /// Whether the button counts as held when the mouse or the focus rests on it. Set it to false if a hold does more than show something.
    /// </summary>
    [Authored("peeks")]
    public bool Peeks { get; set; } = true;

    public Action? OnPointerDownHandler { get; set; }
    public Action? OnPointerUpHandler { get; set; }
    public Action? OnPointerEnterHandler { get; set; }
    public Action? OnPointerExitHandler { get; set; }
    public Action? OnPointerHoldHandler { get; set; }
    public Action? OnPointerReleaseHandler { get; set; }

    public bool IsDragging => Delta.LengthSquared() >= DragThreshold * DragThreshold;
    public bool IsHoldable => OnPointerHoldHandler != null || ProxyField?.OnPointerHold != null;

    private bool IsFieldDisabled => ProxyField is { Enable: false };

    public override bool UpdateBindingProxy()
    {
        if (!base.UpdateBindingProxy())
            return false;
        if (ProxyField != null)
            ProxyField.ForwardDragEvents.OnChangedEvent = forwards => ForwardDragEvents = forwards;
        return true;
    }

    public override void OnPointerDown(PointerEvent pointer)
    {
        EndPeek();
        Delta = Vector2.Zero;
        if (IsFieldDisabled)
            return;
        base.OnPointerDown(pointer);
        BeginPress();
    }

    /// <summary>Also ends a press during which the button was disabled, because the press was already reported.</summary>
    public override void OnPointerUp(PointerEvent pointer)
    {
        if (IsFieldDisabled && !_isDown)
            return;
        base.OnPointerUp(pointer);
        EndPress();
        // The mouse still rests on the button, so its tooltip opens again after the click.
        if (_isUnderMouse && !IsDragging)
            BeginPeek(byFocus: false);
    }

    public override void OnPointerEnter(PointerEvent pointer)
    {
        base.OnPointerEnter(pointer);
        OnPointerEnterHandler.SafeInvoke();
        ProxyField?.OnPointerEnter.SafeInvoke();
        _isUnderMouse = Host.Input.Touches.Count == 0;
        if (_isUnderMouse)
            BeginPeek(byFocus: false);
    }

    public override void OnPointerExit(PointerEvent pointer)
    {
        base.OnPointerExit(pointer);
        OnPointerExitHandler.SafeInvoke();
        ProxyField?.OnPointerExit.SafeInvoke();
        _isUnderMouse = false;
        EndPeek();
    }

    public override void OnSelect() => BeginPeek(byFocus: true);

    public override void OnDeselect() => EndPeek();

    /// <summary>A pressed key counts like a finger on the button until the player releases the key.</summary>
    public override void OnSubmit()
    {
        EndPeek();
        if (IsFieldDisabled)
            return;
        BeginPress();
        // Clicks at once, and stops waiting for a hold. Otherwise a tooltip could open over the screen that the click has opened.
        if (Peeks && ProxyField is not { Value: null })
            _holding?.Stop();
        base.OnSubmit();
        if (IsActive)
            StartRoutine(AwaitKeyRelease());
        BeginPeek(byFocus: true);
    }

    public override void OnPointerClick(PointerEvent pointer)
    {
        if (!IsDragging && !IsHolding)
            base.OnPointerClick(pointer);
    }

    public void OnPointerHold()
    {
        OnPointerHoldHandler.SafeInvoke();
        ProxyField?.OnPointerHold.SafeInvoke();
    }

    /// <summary>Calls the handler after every press, and the view model only after a hold.</summary>
    public void OnPointerRelease()
    {
        _isDown = false;
        _holding?.Stop();
        OnPointerReleaseHandler.SafeInvoke();
        if (IsHolding)
            ProxyField?.OnPointerRelease.SafeInvoke();
    }

    /// <summary>Passes the drag on to the first control behind the button that accepts drags.</summary>
    public void OnBeginDrag(PointerEvent pointer)
    {
        if (!ForwardDragEvents)
            return;
        _raycastResults.Clear();
        EventSystem.Current?.RaycastAll(pointer.Position, _raycastResults);
        foreach (var hit in _raycastResults)
        {
            if (EventSystem.FindHandler<IBeginDrag>(hit.Object) is not { } target || target.Get<JOVButtonEx>() != null)
                continue;
            // The hold ends here, so that no tooltip opens while the list moves.
            _holding?.Stop();
            pointer.HandOver(target);
            return;
        }
    }

    public void OnDrag(PointerEvent pointer) => Delta += pointer.Delta;

    protected override void OnDisable()
    {
        base.OnDisable();
        _isUnderMouse = false;
        EndPeek();
        // A hidden button receives no release. Without this call, a tooltip that the hold has opened would stay.
        if (_isDown && IsHolding)
            OnPointerRelease();
    }

    private void BeginPress()
    {
        (_isDown, IsHolding) = (true, false);
        OnPointerDownHandler.SafeInvoke();
        ProxyField?.OnPointerDown.SafeInvoke();
        if (IsActive && Interactable)
            ShowState(ControlState.Pressed, instant: true);
        if (IsActive && IsHoldable)
            _holding = StartRoutine(CheckAndInvokeHolding());
    }

    private void EndPress()
    {
        OnPointerUpHandler.SafeInvoke();
        ProxyField?.OnPointerUp.SafeInvoke();
        if (IsActive)
            RefreshState(instant: true);
        OnPointerRelease();
    }

    private IEnumerator AwaitKeyRelease()
    {
        while (EventSystem.Current is { IsSubmitHeld: true })
            yield return null;
        EndPress();
        // Opens the tooltip again if the button still has the focus. The click may have moved the focus to another screen.
        EndPeek();
        if (EventSystem.Current?.Selected == Object)
            BeginPeek(byFocus: true);
    }

    private void BeginPeek(bool byFocus)
    {
        if (Peeks && IsActive && IsHoldable && !IsFieldDisabled && !_isPeeking && _peeking is not { IsDone: false })
            _peeking = StartRoutine(Peek(byFocus));
    }

    private IEnumerator Peek(bool byFocus)
    {
        yield return Wait.RealSeconds(PeekTime);
        // The focus opens no tooltip in four cases: a click has selected the button, the focus has come there by itself, the player uses the
        // mouse again, or another screen covers the button.
        if (byFocus && (EventSystem.Current is not { ShowsFocus: true, IsSelectedByItself: false } || Host.Input.Device == Device.Mouse
            || FocusStop.Of(Object) == null))
            yield break;
        _isPeeking = true;
        OnPointerHold();
        if (!byFocus)
            yield break;
        yield return Wait.RealSeconds(FocusPeekSeconds);
        EndPeek();
    }

    private void EndPeek()
    {
        _peeking?.Stop();
        _peeking = null;
        if (!_isPeeking)
            return;
        _isPeeking = false;
        OnPointerReleaseHandler.SafeInvoke();
        ProxyField?.OnPointerRelease.SafeInvoke();
    }

    private IEnumerator CheckAndInvokeHolding()
    {
        if (ProxyField is not { Value: null })
            yield return Wait.RealSeconds(HOLD_TIME);
        if (IsHolding)
            yield break;
        IsHolding = true;
        OnPointerHold();
    }
}
