using Kiv.Tables.Chat;

namespace Kiv.Server;

/// <summary>In a match, players can talk only through the emoticons that they own for their characters.</summary>
internal static class Emoticons
{
    private const string Prefix = "»emoji«";

    /// <summary>
    /// The shortest time between two emoticons. Clients wait longer, but the emoticons of the list and the call for help have separate
    /// pauses there.
    /// </summary>
    private const long RestInMs = 500;

    [Listener]
    private static void Pass(Call call, ChatSaid said)
    {
        if (said.Request is not { chat_type: ChatType.CT_INGAME, chat_msg: var line }
            || Matches.Find(call.Server, said.Sender.OpenId) is not { Seat: { } seat } sender)
            return;
        var emoji = ChatBubbleEmojisTable.Get()!.Rows.FirstOrDefault(row => row.CharacterID == seat.Player.CharacterType && line.msg == Prefix + row.EmojiID);
        Refusal.Unless(emoji != null && (emoji.IsBuiltIn || Owns(said.Sender, emoji)), EC_CHAT_INVALID_MESSAGE);
        if (call.Server.WallclockInMs < sender.SilentUntil)
            return;
        call.AfterCommit(() => sender.SilentUntil = call.Server.WallclockInMs + RestInMs);
        // This is a new line, because nobody has checked the other fields of the request.
        var passed = new TinyChatMessage
        {
            msg_type = ChatMessageType.CMT_CHAR_EMOTICON, msg = line.msg, from_open_id = said.Sender.OpenId, from_name = said.Sender.Profile.Nickname,
        };
        foreach (var viewer in sender.Match.Viewers.Where(viewer => viewer != sender && viewer.Client != null))
            new Account(call, viewer.OpenId).Push(new SCChatMessage { chat_type = ChatType.CT_INGAME, chat_msg = passed });
    }

    public static bool Owns(Account account, ChatBubbleEmojisTable.ChatBubbleEmojisData emoji) => account.Inventory.OfType(EItemType1.kEmoticon)
        .Any(item => ChatBubbleEmojisTable.Get()!.FindOfItem(item.Row.Type1, item.Row.Type2, item.Row.Type3) == emoji);
}
