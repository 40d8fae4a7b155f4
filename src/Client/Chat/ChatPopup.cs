namespace Kiv.Client.Chat;

/// <summary>A popup inside the chat window. The back key closes the popup before the window.</summary>
public sealed class ChatPopup : IClosePopup
{
    public readonly ProxyData.BoolField IsOpen = new();
    public readonly ProxyData.ButtonField Close = new();

    public ChatPopup() => Close.Value = () => ClosePopup();

    public void Show()
    {
        IsOpen.Value = true;
        UISceneManager.OnPopupOpened(this);
    }

    public bool CanClosePopup() => true;

    public bool ClosePopup()
    {
        IsOpen.Value = false;
        UISceneManager.OnPopupClosed(this);
        return true;
    }
}
