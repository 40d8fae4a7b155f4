namespace Kiv.Client.Net;

/// <summary>Shows the player messages about replies. The texts are already translated.</summary>
public interface IUserNotifier
{
    /// <summary>Shows one line of text, which disappears by itself.</summary>
    void ShowLine(string text, float seconds = 1, bool isModal = false);

    /// <summary>Shows a box with an OK button.</summary>
    void ShowBox(string text, Action? onClosed = null);
}
