/*
 * Derives a ChatActing, with pose, sound and emoji, from chat text. An emotion travels as the line
 * that TextOf builds, and Parse finds its row again for ActingOf; ordinary text goes through
 * DetectAnimStateFromChatText instead.
 */
using Kiv.Client.Figures;
using Kiv.Client.Rooms;
using Kiv.Client.Widgets;
using Kiv.Tables.Chat;
using static Kiv.Client.Net.KivGameServerManager;
using EmojiRow = Kiv.Tables.Chat.ChatBubbleEmojisTable.ChatBubbleEmojisData;

namespace Kiv.Client.Chat;

/// <summary>
/// Finds what animates a speaker's character: an emotion, which is sent as a specially marked line, or a keyword in the text.
/// </summary>
internal static class Emotions
{
    /// <summary>
    /// Looks only at the part before the first separator, so a marked line counts as an emotion
    /// even if Parse finds no row for it.
    /// </summary>
    public static bool IsEmotion(string text) => text.Split(MESSAGE_PREFIX_SEPARATOR)[0] == MESSAGE_PREFIX_EMOJI_CHAT;

    public static string TextOf(EmojiRow emotion) => $"{MESSAGE_PREFIX_EMOJI_CHAT}{MESSAGE_PREFIX_SEPARATOR}{emotion.CharacterID}:{emotion.EmojiID}";

    /// <summary>
    /// Compares with the text built for each row, so the format is defined in TextOf alone.
    /// </summary>
    public static EmojiRow? Parse(string text) => EmojiBalloonController.EmojiList.FirstOrDefault(row => TextOf(row) == text);

    public static ChatActing ActingOf(EmojiRow emotion) => new(PoseOf(emotion.AnimationState), emotion.SoundClip, emotion.EmojiID, WithBubble: true);

    public static ChatActing? DetectAnimStateFromChatText(string text) => ChatSettingsCommandTable.Get()?.FindIn(text) is { } command
        ? new ChatActing(PoseOf(command.AnimationState), command.SoundClip, command.EmojiID, WithBubble: false)
        : null;

    /// <summary>
    /// An unknown name gives the enum's zero value instead of an exception.
    /// </summary>
    private static JOVMeshCharacter.EState PoseOf(string name) => Enum.TryParse<JOVMeshCharacter.EState>(name, ignoreCase: true, out var pose) ? pose : default;
}
