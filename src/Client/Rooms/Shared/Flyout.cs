using Kiv.Client.Widgets;

namespace Kiv.Client.Rooms;

/// <summary>A list that opens from a button. The back key closes it before anything else.</summary>
internal sealed class Flyout(ProxyData.BoolField isShown, Action? onClosed = null) : PopupImpl<AllowBackBtn>
{
    public bool IsOpen => isShown;

    public override void Show()
    {
        if (IsOpen)
            return;
        base.Show();
        isShown.Value = true;
    }

    public override void Hide()
    {
        if (!IsOpen)
            return;
        base.Hide();
        isShown.Value = false;
        SharedTooltip.CloseTooltip();
        onClosed?.Invoke();
    }

    public override bool ClosePopup()
    {
        Hide();
        return true;
    }
}
