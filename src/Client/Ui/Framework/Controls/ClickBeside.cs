using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>The space around a window that can close without losing anything. A click there presses the window's cross.</summary>
[TemplateKind("clickbeside")]
public sealed class ClickBeside : Component, IPointerDown, IPointerClick
{
    /// <summary>In seconds. The second half of a double click must not press anything below the window.</summary>
    private const double DoubleClick = 0.3;

    /// <summary>In seconds. When a window opens by itself, the player may just be pressing something behind it.</summary>
    private const double TimeToNotice = 0.7;

    private double _openedAt;
    private bool _isForWindow;

    protected override void OnEnable() => _openedAt = Host.Clock.UnscaledTime;

    /// <summary>If an explanation is open on the window, the press closes only that.</summary>
    public void OnPointerDown(PointerEvent pointer) =>
        _isForWindow = FocusScope.Current == null && Host.Clock.UnscaledTime > _openedAt + TimeToNotice;

    public void OnPointerClick(PointerEvent pointer)
    {
        if (!_isForWindow || EventSystem.FindCancelButton() is not Button cross || cross.Object.FindAbove<UISlot>() != Object.FindAbove<UISlot>())
            return;
        cross.OnSubmit();
        EventSystem.Current?.HoldBack(DoubleClick);
    }
}
