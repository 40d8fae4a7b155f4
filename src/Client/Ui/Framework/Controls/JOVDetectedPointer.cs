using System.Numerics;
using Kiv.Engine.Input;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>Tells when a finger comes down on an element and when it leaves, whatever control takes the touch.</summary>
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
        // A listener that got the press always gets the release.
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

/// <summary>A small popup that asks to be closed by Escape, and when the player touches anywhere outside it.</summary>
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

    /// <summary>Touches outside leave it open.</summary>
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
        // The click that has opened it doesn't close it too.
        if (!IsPinned && Host.Clock.Frame != _openedIn && touches.Count == 1 && Concerns(touches[0]) && !IsTargetTouched(touches[0].Position))
        {
            TryClose();
            // A second click on the button that has opened it must not open it again.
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

/// <summary>Marks an element of a template; screens look for it.</summary>
public sealed class JOVIgnoreMiniPopup : Component;
