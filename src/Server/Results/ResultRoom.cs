/*
 * Stores one transient entry per person when a match ends, and uses these entries to decide who
 * hears whom. CompanyOf is the core: it starts from a player's own entry and keeps the listed
 * people whose entries name the same match, and on request the same team. Chat and the notice of
 * leaving both go to that group. Leave ends a player's membership by removing the entry, so the
 * lists of the others need no update.
 */
namespace Kiv.Server;

/// <summary>
/// The room of a searched match closes when the match starts. This keeps its players together on the result
/// screen, so that they can chat until they leave.
/// </summary>
[Stored("afterglow", IsTransient = true)]
internal sealed class ResultRoom
{
    public string MatchId { get; set; } = "";
    public int Slot { get; set; }
    public int Team { get; set; }
    public List<string> People { get; set; } = [];

    [Listener]
    private static void OnEnded(Call call, MatchEnded end)
    {
        // Those who are in a room by now are left out, both as holders of an entry and in the
        // list.
        var people = end.PeopleWhoStayed(call).Where(person => Room.Of(person.Account) == null).Select(person => person.Seat).ToList();
        foreach (var seat in people)
        {
            // Each entry has its holder's own team, which lets CompanyOf filter by looking only at
            // entries.
            call.Data.Put(seat.OpenId, new ResultRoom
            {
                MatchId = end.Order.Room.match_id, Slot = seat.Slot, Team = seat.Player.Team, People = people.ConvertAll(one => one.OpenId),
            });
        }
    }

    [Listener]
    private static void PassChat(Call call, ChatSaid said)
    {
        // Team chat narrows the group to the sender's team. The sender is part of the group in
        // both cases.
        if (said.Request.chat_type is ChatType.CT_GAMEROOM or ChatType.CT_MATCH_TEAM)
            said.PassTo(CompanyOf(said.Sender, said.Request.chat_type == ChatType.CT_MATCH_TEAM));
    }

    [Listener]
    private static void OnLeft(Call call, LeftRoom left) => Leave(left.Account);

    [Listener]
    private static void OnLogout(Call call, LoggedOut logout) => Leave(logout.Account);

    [Listener]
    private static void OnLogin(Call call, LoggedIn login) => Leave(login.Account);

    private static void Leave(Account account)
    {
        if (account.Call.Data.Find<ResultRoom>(account.OpenId) is not { } own)
            return;
        foreach (var other in account.Call.FindAll(CompanyOf(account)).Where(other => other != account))
            other.Push(new SCMatchRoomSlotLeft { slot_index = (uint)own.Slot, slot = new() { available = true } });
        // Comes last, since CompanyOf returns an empty list once the entry is gone and nobody
        // would learn of the free slot.
        account.Call.Data.Remove<ResultRoom>(account.OpenId);
    }

    /// <summary>The players who are still at the same result, including this one.</summary>
    private static List<string> CompanyOf(Account account, bool onlyTeam = false) => account.Call.Data.Find<ResultRoom>(account.OpenId) is { } own
        ? own.People.FindAll(id => account.Call.Data.Find<ResultRoom>(id) is { } other && other.MatchId == own.MatchId && (!onlyTeam || other.Team == own.Team))
        : [];
}
