using Kiv.Tables.Chat;

namespace Kiv.Server;

/// <summary>In a match people talk only through the emoticons that they have for their characters.</summary>
internal static class Emoticons
{
    private const string Prefix = "»emoji«";

    /// <summary>A client waits longer between two, but has one pause for its list and another for the call for help.</summary>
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
        foreach (var client in sender.Match.Viewers.Where(viewer => viewer != sender).Select(viewer => viewer.Client).OfType<Client>())
            call.Push(client, new SCChatMessage { chat_type = ChatType.CT_INGAME, chat_msg = line });
    }

    public static bool Owns(Account account, ChatBubbleEmojisTable.ChatBubbleEmojisData emoji) => account.Inventory.OfType(EItemType1.kEmoticon)
        .Any(item => ChatBubbleEmojisTable.Get()!.FindOfItem(item.Row.Type1, item.Row.Type2, item.Row.Type3) == emoji);
}
