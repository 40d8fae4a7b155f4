using Kiv.Client.Widgets;
using static Kiv.Client.Net.KivGameServerManager;

namespace Kiv.Client.Chat;

internal static class ChatMessages
{
    /// <summary>
    /// The login id of the line's author. In the player's own lines, which the server sends back, sender and receiver are swapped.
    /// </summary>
    public static string AuthorId(this ChatMessage message) =>
        message.Type == KivGameServerManager.ChatType.kLocal ? message.LoginIdReceiver : message.LoginIdSender;

    public static bool IsMine(this ChatMessage message) => DataManager.User.IsMe(message.AuthorId());

    public static bool IsForMyLanguage(this ChatMessage message) => message.Locale == I18N.Locale || message.Locale == I18N.Localization.kMaxLocal;

    public static PlayerPicture AuthorPicture(this ChatMessage message) =>
        new(message.ProfileImageIdx, message.ProfileBorderIdx, message.ProfileImageUrl, message.UploadedImageUrl);

    /// <summary>Formats the line as "Name: text", for a label that can show emoji.</summary>
    public static string WithName(this ChatMessage message) => $"{TypedText.Plain(message.Nickname)}: {TypedText.WithEmoji(message.ChatText)}";
}
