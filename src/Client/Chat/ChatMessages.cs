using Kiv.Client.Net;
using Kiv.Client.Widgets.Parts;
using Kiv.Tables.Texts;
using static Kiv.Client.Net.KivGameServerManager;

namespace Kiv.Client.Chat;

internal static class ChatMessages
{
    /// <summary>Sender and receiver of an own line were swapped when it came back.</summary>
    public static string AuthorId(this ChatMessage message) =>
        message.Type == KivGameServerManager.ChatType.kLocal ? message.LoginIdReceiver : message.LoginIdSender;

    public static bool IsForMyLanguage(this ChatMessage message) => message.Locale == I18N.Locale || message.Locale == I18N.Localization.kMaxLocal;

    public static PlayerPicture AuthorPicture(this ChatMessage message) =>
        new(message.ProfileImageIdx, message.ProfileBorderIdx, message.ProfileImageUrl, message.UploadedImageUrl);

    /// <summary>"Name: text", for an emoji text.</summary>
    public static string WithName(this ChatMessage message) => $"{TypedText.Plain(message.Nickname)}: {TypedText.WithEmoji(message.ChatText)}";
}
