using System.Collections;
using System.Numerics;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>
/// A button that also reports presses, releases and holds. After a drag or a hold no click follows; drags reach what
/// lies behind it, so that a list scrolls when the finger started on one of its buttons.
/// </summary>
[TemplateKind("hold")]
public sealed class JOVButtonEx : JOVButton, IBeginDrag, IDrag
{
    public const float HOLD_TIME = 0.2f;

    private const float PeekTime = 0.35f;

    private readonly List<Graphic> _raycastResults = [];
    private Routine? _holding;
    private Routine? _peeking;
    private bool _isPeeking;
    private bool _isDown;
    private bool _isUnderMouse;

    /// <summary>Canvas units of movement from which a press is a drag.</summary>
    public int DragThreshold { get; } = 6;

    /// <summary>Whether this press was reported as a hold.</summary>
    public bool IsHolding { get; private set; }

    /// <summary>Whether a finger, a key, the resting mouse or the focus holds it just now.</summary>
    public bool IsHeld => _isPeeking || _isDown && IsHolding;

    /// <summary>Movement since the last press.</summary>
    public Vector2 Delta { get; private set; }

    [Authored("forward")]
    public bool ForwardDragEvents { get; set; } = true;

    /// <summary>Whether resting the mouse or the focus on it counts as a hold. Turn it off where a hold does more than show something.</summary>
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

    /// <summary>Ends every press that it has reported, also one during which it was disabled.</summary>
    public override void OnPointerUp(PointerEvent pointer)
    {
        if (IsFieldDisabled && !_isDown)
            return;
        base.OnPointerUp(pointer);
        EndPress();
        // A player who clicks on a sign wants its meaning.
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

    /// <summary>The key is a finger on the button for as long as it is down.</summary>
    public override void OnSubmit()
    {
        EndPeek();
        if (IsFieldDisabled)
            return;
        BeginPress();
        // The click comes at once, and no tooltip may open over what it has opened.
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

    /// <summary>The handler gets every release, the view model only one that ends a hold.</summary>
    public void OnPointerRelease()
    {
        _isDown = false;
        _holding?.Stop();
        OnPointerReleaseHandler.SafeInvoke();
        if (IsHolding)
            ProxyField?.OnPointerRelease.SafeInvoke();
    }

    /// <summary>Hands a drag to the first control behind that takes it.</summary>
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
            // No tooltip opens over a list on the move.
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
        // No pointer-up reaches a hidden button, and what its hold has opened would stay.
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
        // Its focus still asks for the tooltip, unless the click has led elsewhere.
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
        // A click selects too, but shows no focus. What a key has opened may cover the button before the focus goes there.
        if (byFocus && (EventSystem.Current is not { ShowsFocus: true } || FocusStop.Of(Object) == null))
            yield break;
        _isPeeking = true;
        OnPointerHold();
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
