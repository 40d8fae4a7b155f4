using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>The space around a window that can close without losing anything. A click there presses the window's cross.</summary>
[TemplateKind("clickbeside")]
public sealed class ClickBeside : Component, IPointerDown, IPointerClick
{
    private bool _isForWindow;

    /// <summary>If an explanation is open on the window, the press closes only that.</summary>
    public void OnPointerDown(PointerEvent pointer) => _isForWindow = FocusScope.Current == null;

    public void OnPointerClick(PointerEvent pointer)
    {
        if (_isForWindow && EventSystem.FindCancelButton() is Button cross && cross.Object.FindAbove<UISlot>() == Object.FindAbove<UISlot>())
            cross.OnSubmit();
    }
}
