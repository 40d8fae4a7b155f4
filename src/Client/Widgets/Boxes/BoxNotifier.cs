namespace Kiv.Client.Widgets;

/// <summary>Shows messages about the server's replies in the shared message boxes.</summary>
public sealed class BoxNotifier : IUserNotifier
{
    public void ShowLine(string text, float seconds = 1, bool isModal = false) => Shared1LineMessagePopup.Instance.AddTask(text, seconds, isModal);

    public void ShowBox(string text, Action? onClosed = null) => SharedOkMessageBox.Instance.Add(text, onClosed);
}
