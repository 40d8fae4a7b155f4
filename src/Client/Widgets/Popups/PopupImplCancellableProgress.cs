namespace Kiv.Client.Widgets;

/// <summary>A progress display that the player can cancel with the button or the back key.</summary>
public sealed class PopupImplCancellableProgress() : PopupImpl<AllowBackBtn>(UISlotType.kCancellableProgressUI)
{
    private Action? _onClosed;

    private ProxyData_CancellableProgressUI? View => ProxyRef as ProxyData_CancellableProgressUI;

    public override void Load()
    {
        base.Load();
        View!.CancelButton.Value = () => ClosePopup();
    }

    /// <param name="onClosed">Runs if the player cancels, but not if the owner unloads the popup.</param>
    public void Setup(string label, Action? onClosed) => (View!.MessageLabel.Value, _onClosed) = (label, onClosed);

    public override bool ClosePopup()
    {
        if (View == null)
            return false;
        _onClosed.SafeInvoke();
        return base.ClosePopup();
    }
}

public sealed class ProxyData_CancellableProgressUI : ProxyData
{
    public readonly ButtonField CancelButton = new();
    public readonly StringField MessageLabel = new();
}
