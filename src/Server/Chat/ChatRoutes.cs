/*
 * Handles the chat lines that ChatSaid raises once ChatRules has admitted them, so the text is
 * already cleaned and signed here. Pass picks the recipients by chat type and leaves other types
 * alone. For friend and megaphone lines it also replaces the failure that the reply starts with.
 */
namespace Kiv.Server;

/// <summary>Finds the recipients of party, friend and megaphone chat.</summary>
internal static class ChatRoutes
{
    private const int Megaphone = 5000001;

    [Listener]
    private static void Pass(Call call, ChatSaid said)
    {
        switch (said.Request.chat_type)
        {
            case ChatType.CT_PARTY:
                // The list starts empty and is read after Raise returns, so listeners must fill it
                // during the call.
                var party = new PartyAsked(said.Sender, []);
                call.Raise(party);
                said.PassTo(party.Members);
                break;
            case ChatType.CT_FRIEND:
                said.Reply!.result = Whisper(call, said);
                break;
            case ChatType.CT_MEGAPHONE:
                said.Reply = Shout(call, said);
                break;
        }
    }

    private static ErrorCode Whisper(Call call, ChatSaid said)
    {
        // After a crash, the player may come back with a new login, which would never get the lines for the old one.
        if (call.Find(said.Request.to_open_id) is not { } friend || friend.Status() == PlayerStatus.PS_DISCONNECTED || friend.Client is { IsLost: true })
            return EC_FRIEND_CHAT_TARGET_NOT_CONNECTED;
        // The quota counts lines from the sender's share to this one friend, and only strangers
        // use it up.
        var (sender, quota, key) = (said.Sender, call.Server.Service<Quotas>().Whispers, (said.Sender.Share(), friend.OpenId));
        if (ChatRules.IsStranger(sender, friend))
        {
            // The sender doesn't learn of it, as with any blocked player.
            if (ChatRules.IsBlocked(sender, friend))
            {
                said.PassTo([sender.OpenId]);
                return EC_OK;
            }
            if (quota.IsUsedUp(key, call.Server.Uptime))
                return EC_NOT_PASSED_MSG_INTERVAL;
            quota.Use(key, call.Server.Uptime);
        }
        // Lets the friend answer freely: if A writes to B, B is in A's partners, so B's answer
        // skips the stranger checks. A blocked line returns earlier and isn't noted.
        sender.Get<ChatRules>().NotePartner(friend.OpenId);
        said.PassTo([sender.OpenId, friend.OpenId]);
        return EC_OK;
    }

    private static SCChatResult Shout(Call call, ChatSaid said)
    {
        // Refusals come before Take, so a refused line costs no item. Taking 0 only fills the
        // reply's megaphone field.
        var inventory = said.Sender.Inventory;
        if (said.Request.chat_msg.msg.StartsWith("»emoji«", StringComparison.Ordinal))
            return new() { result = EC_CHAT_INVALID_MESSAGE };
        if (inventory.Count(Megaphone) == 0)
            return new() { result = EC_INVEN_NOT_ENOUGH_ITEM, megaphone = inventory.Take(Megaphone, 0) };
        said.PassTo(call.Server.Online.Select(client => client.OpenId!));
        return new() { megaphone = inventory.Take(Megaphone, 1) };
    }
}
