using System.Numerics;
using Kiv.Engine.Input;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>Reports when a finger touches an element and when it leaves, even if another control receives the touch.</summary>
[TemplateKind("pointer")]
public sealed class JOVDetectedPointer : Component, IJOVControl, IUpdate
{
    public const int CONST_DEFAULT_TOUCHID = -1;

    private int _currentTouchId = CONST_DEFAULT_TOUCHID;
    private bool _wasPressed;

    public ProxyData? ProxyData;

    [FieldPath(typeof(ProxyData.DetectedPointerField)), Authored]
    public string ProxyFieldName = "";

    public ProxyData.DetectedPointerField? ProxyField;

    public bool UpdateBindingProxy()
    {
        ProxyData = JOVDefaultControls.GetProxyDataInParent(this);
        if (ProxyData == null)
            return false;
        if (string.IsNullOrEmpty(ProxyFieldName))
            return true;
        ProxyField = ProxyData.Resolve<ProxyData.DetectedPointerField>(ProxyFieldName, this);
        ProxyField?.OnChangedEvent = null;
        return true;
    }

    public void OnPointerDown() => ProxyField?.OnPointerDown.SafeInvoke();

    public void OnPointerUp() => ProxyField?.OnPointerUp.SafeInvoke();

    public UiRect? GetRectTransform() => Object.Get<UiRect>();

    public void Update()
    {
        if (ProxyData == null || FindTouch() is not { } touch)
        {
            _wasPressed = false;
            return;
        }
        var screen = Host.Screen;
        var isInside = GetRectTransform()?.ContainsWorld(screen.ToCanvas(touch.Position) - screen.CanvasSize / 2) == true;
        var isReleased = touch.Phase is TouchPhase.Ended or TouchPhase.Canceled;
        if (isInside && !_wasPressed && touch.IsDown)
            OnPointerDown();
        if (isReleased)
        {
            if (isInside || _wasPressed)
                OnPointerUp();
            _currentTouchId = CONST_DEFAULT_TOUCHID;
        }
        _wasPressed = !isReleased;
    }

    protected override void OnEnable() => (_currentTouchId, _wasPressed) = (CONST_DEFAULT_TOUCHID, false);

    protected override void OnDisable()
    {
        // Every reported press is followed by a release.
        if (_wasPressed)
            OnPointerUp();
        (_currentTouchId, _wasPressed) = (CONST_DEFAULT_TOUCHID, false);
    }

    private Touch? FindTouch()
    {
        foreach (var touch in Host.Input.Touches)
        {
            if (_currentTouchId == CONST_DEFAULT_TOUCHID && touch.IsNew)
                _currentTouchId = touch.Finger;
            if (touch.Finger == _currentTouchId)
                return touch;
        }
        return null;
    }
}

/// <summary>A small popup that closes when the player presses Escape or touches the screen outside it.</summary>
[TemplateKind("mini")]
public sealed class JOVMiniPopup : FocusScope, IJOVControl, IUpdate
{
    private int _previousTouchCount;
    private long _openedIn;
    private SceneObject? _opener;

    public ProxyData? ProxyData;

    [FieldPath(typeof(ProxyData.MiniPopupField)), Authored]
    public string ProxyFieldName = "";

    public ProxyData.MiniPopupField? ProxyField;

    /// <summary>Whether the popup stays open when the player touches the screen outside it.</summary>
    [Authored("pinned")]
    public bool IsPinned;

    public override bool TryClose()
    {
        ProxyField?.Value.SafeInvoke();
        return ProxyField?.Value != null;
    }

    public bool UpdateBindingProxy()
    {
        ProxyData = JOVDefaultControls.GetProxyDataInParent(this);
        if (ProxyData == null)
            return false;
        if (!string.IsNullOrEmpty(ProxyFieldName))
            ProxyField = ProxyData.Resolve<ProxyData.MiniPopupField>(ProxyFieldName, this);
        return true;
    }

    public UiRect? GetRectTransform() => Object.Get<UiRect>();

    public bool IsTargetTouched(Vector2 pixel)
    {
        var screen = Host.Screen;
        return GetRectTransform()?.ContainsWorld(screen.ToCanvas(pixel) - screen.CanvasSize / 2) == true;
    }

    public void Update()
    {
        var touches = Host.Input.Touches;
        // The click that opened the popup must not close it at once. A guide may be waiting for a click in the popup.
        if (!IsPinned && !UISceneManager.IsTutorialRunning() && Host.Clock.Frame != _openedIn && touches.Count == 1
            && Concerns(touches[0]) && !IsTargetTouched(touches[0].Position))
        {
            TryClose();
            // The player may have clicked on the button that opened the popup. That click must not open it again.
            if (!IsActive && _opener.IsAlive())
                EventSystem.Current?.DropClickOn(_opener);
        }
        _previousTouchCount = touches.Count;
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        (_openedIn, _opener) = (Host.Clock.Frame, EventSystem.Current?.Used);
    }

    private bool Concerns(Touch touch) => ProxyField is { CheckOnMouseUp.Value: true } && _previousTouchCount == 1
        ? touch.Phase is TouchPhase.Ended or TouchPhase.Canceled
        : _previousTouchCount == 0 && touch.IsNew;
}

/// <summary>Only marks an element of a template, so that screens can find it.</summary>
public sealed class JOVIgnoreMiniPopup : Component;
