using Kiv.Client.Stages;
using Kiv.Client.Ui.Framework.Binding;
using Kiv.Client.Ui.Framework.Controls;
using Kiv.Client.Widgets.Tooltips;
using Kiv.Engine.Scene;
using Kiv.Engine.Ui;
using R3;

namespace Kiv.Client.Rooms;

/// <summary>A list that opens out of a button. The back key closes it before anything else, and keys and pads find the focus inside.</summary>
internal sealed class Flyout(ProxyData.BoolField isShown, SceneObject window, Action? onClosed = null) : PopupImpl<AllowBackBtn>
{
    private SceneObject? _opener;

    public bool IsOpen => isShown;

    public override void Show()
    {
        if (IsOpen)
            return;
        base.Show();
        isShown.Value = true;
        if (EventSystem.Current is not { ShowsFocus: true } events)
            return;
        _opener = events.Selected;
        // Its rows are made by the next layout.
        Observable.TimerFrame(2).Subscribe(_ =>
        {
            if (window.IsAlive() && window.FindAll<Selectable>().FirstOrDefault(control => control is JOVButton { Interactable: true }) is { } first)
                events.Select(first.Object);
        });
    }

    public override void Hide()
    {
        if (!IsOpen)
            return;
        base.Hide();
        isShown.Value = false;
        SharedTooltip.CloseTooltip();
        if (_opener.IsAlive())
            EventSystem.Current?.Select(_opener);
        _opener = null;
        onClosed?.Invoke();
    }

    public override bool ClosePopup()
    {
        Hide();
        return true;
    }
}
