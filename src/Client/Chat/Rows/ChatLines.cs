/*
 * Turns a chat message into list rows, for the chat window and for the mini log. Both paths
 * convert emoji codes to picture tags, add a sign to megaphone messages and let Wrap break the
 * text to the available width. The window adds rows for spacing, the author and a voice memo,
 * while the mini log puts the sender's name into the text. The names of the tabs are also chosen
 * here.
 */
using System.Text.RegularExpressions;
using Kiv.Client.Widgets;
using Kiv.Engine.Text;
using static Kiv.Client.Chat.ChatLineScrollItemData.ESectionType;
using static Kiv.Client.Net.KivGameServerManager;
using ChatType = Kiv.Client.Net.KivGameServerManager.ChatType;

namespace Kiv.Client.Chat;

/// <summary>Cuts a message into rows of one line each, because all rows of a list have the same height.</summary>
internal static partial class ChatLines
{
    // The font sizes of the row templates, and the width of the text in the window.
    private const float WindowLetters = 17, WindowWidth = 372, LogLetters = 14;

    public static string RoomName(bool isPlaza) => I18N.Get(isPlaza ? "PLAZA:WORD_PLAZA" : "COMMON:WORD_WAITING_ROOM");

    /// <summary>
    /// Only the room's tab has two names, which is why callers must say whether it is the plaza.
    /// </summary>
    public static string TabName(ChatTarget_ChatWnd tab, bool isPlaza) => tab switch
    {
        ChatTarget_ChatWnd.kParty => I18N.Get("COMMON:WORD_TEAM"),
        ChatTarget_ChatWnd.kMatchroom => RoomName(isPlaza),
        ChatTarget_ChatWnd.kFriend => I18N.Get("COMMON:WORD_CHAT_DM"),
        _ => I18N.Get("COMMON:WORD_CHANNEL"),
    };

    /// <summary>
    /// The rows come in display order: blank, author, memo, text. A system message has no author
    /// row. As an iterator, the method does its work only when the result is enumerated.
    /// </summary>
    public static IEnumerable<JOVScrollItemData> CreateChatLineDataFrom(ChatMessage message, ChatVisit chat)
    {
        var isSystem = message.Type == ChatType.kSystem;
        var text = (message.Type == ChatType.kMegaphone ? MegaphoneSign : "") + TypedText.WithEmoji(message.ChatText);
        var (lines, width) = Wrap(text, WindowLetters, WindowWidth);
        var hasMemo = message.VoiceFileId != "";
        yield return new ChatLineScrollItemData(message, kBlank);
        if (!isSystem)
            yield return new ChatLineScrollItemData(message, kHeader) { OnClickProfileImage = () => chat.OpenProfile(message) };
        // The memo's row closes the bubble only if no text follows it.
        if (hasMemo)
            yield return new ChatLineScrollItemData(message, kVoiceControlBody) { Width = width, Voice = chat.Voice, IsLast = lines.Count == 0 };
        // Three lines without a memo become one kMessageHead and two kMessageBody rows. After a
        // memo the first line is a kMessageBody too, because it continues the memo's bubble.
        foreach (var (index, line) in lines.Index())
            yield return new ChatLineScrollItemData(message, index == 0 && !hasMemo ? kMessageHead : kMessageBody)
            {
                ChatText = line, Width = width, IsLast = index == lines.Count - 1,
            };
    }

    public static IEnumerable<JOVScrollItemData> CreateMiniChatLogDataFrom(ChatMessage message, float width)
    {
        var text = message.Type switch
        {
            ChatType.kSystem => TypedText.WithEmoji(message.ChatText),
            ChatType.kMegaphone => MegaphoneSign + message.WithName(),
            _ => message.WithName(),
        };
        // A megaphone line has no tag and gains the tag's 68 units for text, so a width of 200
        // becomes 268. Other messages show the tag on their first line only.
        var hasTag = message.Type != ChatType.kMegaphone;
        return Wrap(text, LogLetters, hasTag ? width : width + MiniChatLogScrollItem.TagWidth).Lines
            .Select((line, index) => new MiniChatLogScrollItemData(message, line, showHeadTag: hasTag && index == 0));
    }

    private static string MegaphoneSign => JOVEmojiText.FromCodes($"%{JOVEmojiSpriteProvider.Megaphone} ");

    /// <summary>Breaks the text between words where possible, and never inside a letter or a picture.</summary>
    private static (List<string> Lines, float Width) Wrap(string text, float size, float width)
    {
        var layout = new TextLayout { Markup = true, Width = width, Pictures = JOVEmojiSpriteProvider.Find, Text = text };
        layout.Style = layout.Style with { Size = size, Weight = FontWeight.SemiBold };
        // The layout counts a picture as one character, but its tag is many characters long, so
        // the line's range must index this array and not the string. For "a<quad name=5 />b" the
        // array has three elements, and the range 1..3 gives the tag and "b". Singleline lets the
        // dot match line breaks too; otherwise later positions would shift.
        var characters = Characters().Matches(text).Select(static character => character.Value).ToArray();
        return ([.. layout.Lines.Select(line => string.Concat(characters.Take(line.Start..line.End)).TrimEnd())], layout.Size.X);
    }

    /// <summary>Matches what the text layout counts as one character: a picture's tag or a letter.</summary>
    [GeneratedRegex(@"<quad name=\d+ />|.", RegexOptions.Singleline)]
    private static partial Regex Characters();
}
