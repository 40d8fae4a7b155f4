/*
 * Lets the people of an ended match go on chatting after their room is gone. The end of the match
 * stores one transient entry per person, keyed by open id, and game room chat is relayed to the
 * others through Tell. Leaving, logging out or logging in runs Leave, which announces the free
 * slot and drops the entry.
 */
using Kiv.Server.Rooms;

namespace Kiv.Server.Results;

/// <summary>A searched room closes with the start of its match. Its people stay together at the result, to chat, until each of them goes.</summary>
[Stored("afterglow", IsTransient = true)]
internal sealed class Afterglow
{
    public string MatchId { get; set; } = "";
    public int Slot { get; set; }
    public List<string> People { get; set; } = [];

    [Listener]
    private static void OnEnded(Call call, MatchEnded end)
    {
        // Anyone who is in a room at this point gets no entry and isn't listed in the others'
        // People.
        var people = end.PeopleWhoStayed(call).Where(person => Room.Of(person.Account) == null).Select(person => person.Seat).ToList();
        foreach (var seat in people)
            call.Data.Put(seat.OpenId, new Afterglow { MatchId = end.Order.Room.match_id, Slot = seat.Slot, People = people.ConvertAll(one => one.OpenId) });
    }

    [Listener]
    private static void PassChat(Call call, ChatSaid said)
    {
        if (said.Request.chat_type == ChatType.CT_GAMEROOM)
            Tell(said.Sender, new SCChatMessage { chat_type = said.Request.chat_type, chat_msg = said.Request.chat_msg });
    }

    [Listener]
    private static void OnLeft(Call call, LeftRoom left) => Leave(left.Account);

    [Listener]
    private static void OnLogout(Call call, LoggedOut logout) => Leave(logout.Account);

    [Listener]
    private static void OnLogin(Call call, LoggedIn login) => Leave(login.Account);

    private static void Leave(Account account)
    {
        if (account.Call.Data.Find<Afterglow>(account.OpenId) is not { } own)
            return;
        // Tell finds the listeners through the speaker's own entry, so this must come before the
        // removal.
        Tell(account, new SCMatchRoomSlotLeft { slot_index = (uint)own.Slot, slot = new() { available = true } });
        account.Call.Data.Remove<Afterglow>(account.OpenId);
    }

    private static void Tell(Account speaker, object message)
    {
        var (call, own) = (speaker.Call, speaker.Call.Data.Find<Afterglow>(speaker.OpenId));
        // People never shrinks after the match, so the MatchId check drops those who have left or
        // moved on to another result. A speaker without an entry reaches nobody.
        foreach (var other in own?.People.Where(id => id != speaker.OpenId && call.Data.Find<Afterglow>(id)?.MatchId == own.MatchId) ?? [])
            new Account(call, other).Push(message);
    }
}
