namespace Kiv.Client.Net;

/// <summary>Shows the player what a reply says. Texts come translated.</summary>
public interface IUserNotifier
{
    /// <summary>One line that goes away by itself.</summary>
    void ShowLine(string text, float seconds = 1, bool isModal = false);

    /// <summary>A box with an OK button.</summary>
    void ShowBox(string text, Action? onClosed = null);
}
