using Kiv.Tables.Economy;
using Kiv.Tables.Match;
using static Kiv.Protocol.GameMode;

namespace Kiv.Server;

/// <summary>
/// Puts players who search at the same time into one match. Nobody waits long, since computer players take the other places.
/// </summary>
public static class Matchmaker
{
    public static bool IsSearching(Account account) => account.Call.Data.Get<Searches>().TicketOf(account.OpenId) != null;

    /// <summary>
    /// Ends the search of the player and their party, even if a match was found and waits for
    /// confirmation. Returns false if there is no search.
    /// </summary>
    public static bool Withdraw(Account account)
    {
        var (call, searches) = (account.Call, account.Call.Data.Get<Searches>());
        if (searches.TicketOf(account.OpenId) is not { } ticket)
            return false;
        searches.Waiting.Remove(ticket);
        if (ticket.IsParty)
            call.PushTo(ticket, new SCPairingCancelMatch { result = EC_OK });
        if (searches.OfferOf(account.OpenId) is { } offer)
            Confirmation.GoOnWithout(call, offer, ticket);
        return true;
    }

    internal static void PushTo(this Call call, Ticket ticket, object message) => ticket.Members.ForEach(member => call.Find(member)?.Push(message));

    /// <summary>The reply has no field for an error, so a refusal is sent in a message after the reply.</summary>
    [Handler]
    private static SCJoinMatch Join(Call call, CSJoinMatch request)
    {
        Ticket ticket;
        try
        {
            ticket = Admit(call, [call.Me.OpenId], request.game_mode);
        }
        catch (Refusal refusal)
        {
            call.Push(new SCMatchJoinFailure { error_code = refusal.Code });
            return new() { game_mode = request.game_mode };
        }

        Begin(call, ticket);
        return new() { game_mode = ticket.Mode, estimated = PatienceFor(call, ticket), is_random_match = ticket.IsRandom };
    }

    [Handler]
    private static SCPairingJoinMatch JoinAsParty(Call call, CSPairingJoinMatch request)
    {
        var party = new PartyAsked(call.Me, []);
        call.Raise(party);
        Refusal.Unless(party.Members is [var leader, _, ..] && leader == call.Me.OpenId, EC_GAME_MATCH_FAIL_MATCHING);
        var ticket = Admit(call, party.Members, request.game_mode);
        var reply = new SCPairingJoinMatch { game_mode = ticket.Mode, estimated = PatienceFor(call, ticket), is_random_match = ticket.IsRandom };
        foreach (var partner in ticket.Members.Skip(1))
            call.Find(partner)?.Push(reply);
        Begin(call, ticket);
        return reply;
    }

    [Handler]
    private static SCMatchJoinFailure Cancel(Call call, CSCancelJoinMatch request) =>
        new() { error_code = Withdraw(call.Me) ? EC_GAME_MATCH_CANCELLED : EC_GAME_MATCH_NOT_REQUESTED };

    [Handler]
    private static void CancelAsParty(Call call, CSPairingCancelMatch request)
    {
        if (call.Data.Get<Searches>().TicketOf(call.Me.OpenId) is { IsParty: true })
            Withdraw(call.Me);
        else
            call.Push(new SCPairingCancelMatch { result = EC_GAME_MATCH_NOT_REQUESTED });
    }

    [Listener]
    private static void OnLoggedOut(Call call, LoggedOut gone) => Withdraw(gone.Account);

    [Listener]
    private static void OnInvited(Call call, InvitedIntoRoom invited) => Withdraw(invited.Account);

    private static Ticket Admit(Call call, List<string> members, GameMode asked)
    {
        var mode = Schedule.Groups.Contains(asked) ? Schedule.ModeOf(asked, call.Now) ?? GM_INVALID : asked;
        var isScheduled = mode != GM_STANDARD_CUSTOM && !mode.IsAgainstComputer();
        Refusal.If(isScheduled && mode != GM_21_RANDOM_MODE && !Schedule.IsOpen(call, mode), EC_GAME_GAME_MODE_NOT_OPEN);
        Refusal.If(members.Count > 1 && mode.RefusesParty(), EC_GAME_GAME_MODE_NOT_ACTIVE);
        foreach (var member in members)
        {
            var account = call.Find(member) ?? throw new Refusal(EC_USER_NO_EXIST);
            Refusal.If(IsSearching(account), EC_GAME_MATCH_ALREADY_REQUESTED);
            call.Raise(new SearchAsked(account));
            Refusal.If(account.Profile.Level < LevelFor(mode), EC_GAME_GAME_MODE_NOT_AVAILABLE);
            Refusal.If(isScheduled && account.Profile.CreditPoint < CreditFor(mode), EC_REPORT_ABUSE_BLOCKED_GAMEMODE);
        }

        return new Ticket(++call.Data.Get<Searches>().LastId, members, mode);
    }

    /// <summary>
    /// How many seconds the search waits for other players. It waits longer if a friend is free, since two
    /// friends rarely press Play at the same moment.
    /// </summary>
    private static uint PatienceFor(Call call, Ticket ticket) => call.Server.Online.Count < 2 ? 1u : !ticket.IsParty && HasFreeFriend(call, ticket) ? 5u : 2u;

    private static bool HasFreeFriend(Call call, Ticket ticket) => call.Find(ticket.Members[0]) is { } player
        && call.FindAll(player.Get<Circle>().Followed)
            .Any(friend => !friend.IsComputer && friend.Follows(player) && friend.Status() == PlayerStatus.PS_CONNECTED);

    private static int LevelFor(GameMode mode) => ContentsUnlockTable.GetDefault()
        .GetContentUnlockConditionValue(ContentsUnlockTable.EContentType.kGameMode, (int)(mode.IsAgainstComputer() ? GM_AI_EASY : mode));

    private static int CreditFor(GameMode mode) => mode == GM_21_RANDOM_MODE ? ConfigGlobalTable.GetInt("CreditPoint:MatchRandomAvailable")
        : IsRanked(mode) ? ConfigGlobalTable.GetInt("CreditPoint:MatchSelectAvailable") : 0;

    private static bool IsRanked(GameMode mode) => Schedule.RankedGroups.Contains((GameMode)(GameModesTable.GetTableRow((int)mode)?.ModeGroup ?? 0));

    private static void Begin(Call call, Ticket ticket)
    {
        if (ticket.Mode == GM_STANDARD_CUSTOM || ticket.Mode.IsAgainstComputer())
        {
            var botLevel = ticket.Mode.IsAgainstComputer() ? (ticket.Mode - GM_AI_EASY) / 2 + 1 : 0;
            call.Raise(new MatchFound((int)ticket.Mode, [.. ticket.Members.Select(member => new FoundPlayer(member, 0))], botLevel));
            return;
        }

        // On a server for one player, nobody else can come.
        var (id, patience) = (ticket.Id, call.Server.Options.ServesOnePlayer ? 0.5 : PatienceFor(call, ticket));
        call.Data.Get<Searches>().Waiting.Add(ticket);
        call.Later(TimeSpan.FromSeconds(patience), later => Gather(later, id));
    }

    /// <summary>
    /// Creates a match for a search that has waited long enough, unless its players were taken into another match in the meantime.
    /// </summary>
    private static void Gather(Call call, int ticketId)
    {
        var waiting = call.Data.Get<Searches>().Waiting;
        if (waiting.Find(ticket => ticket.Id == ticketId) is not { } first)
            return;
        bool IsLeftAlone(Ticket ticket) => call.FindAll(ticket.Members).Any(Absences.IsLeftAlone);
        var mode = first.IsRandom ? Draw(call, first, waiting) : first.Mode;
        List<Ticket> group = [first];
        foreach (var other in IsLeftAlone(first) ? [] : waiting.Where(other => !IsLeftAlone(other)))
            if (other != first && (other.Mode == mode || (other.IsRandom && IsRanked(mode))) && Fit([.. group, other], mode))
                group.Add(other);
        waiting.RemoveAll(group.Contains);
        Confirmation.Propose(call, mode, group);
    }

    /// <summary>
    /// Chooses the mode of a random match. Modes that other players are waiting for come first. Otherwise it is drawn from those whose
    /// turn it is, if possible not one of the latest two games again.
    /// </summary>
    private static GameMode Draw(Call call, Ticket ticket, List<Ticket> waiting)
    {
        if (waiting.Find(other => IsRanked(other.Mode) && Fit([ticket, other], other.Mode)) is { } company)
            return company.Mode;
        var open = Schedule.RankedGroups.Select(group => Schedule.ModeOf(group, call.Now)).OfType<GameMode>()
            .Where(mode => Fit([ticket], mode)).ToList();
        foreach (var match in call.Find(ticket.Members[0])?.Get<MatchRecords>().History.Take(2) ?? [])
        {
            var played = GameModesTable.GetTableRow((int)match.game_mode);
            if (open.FindAll(mode => !GameModesTable.GetTableRow((int)mode)!.IsSameGame(played)) is [_, ..] others)
                open = others;
        }
        return open.Count > 0 ? open[call.Random.Next(open.Count)] : GM_STANDARD;
    }

    /// <summary>A party is only split up in modes that it chose itself.</summary>
    private static bool Fit(List<Ticket> tickets, GameMode mode) => tickets.Sum(ticket => ticket.Members.Count) <= mode.PlayerCount()
        && tickets.Count(ticket => ticket.IsParty && (ticket.IsRandom || !mode.BreaksUpParty()))
            <= (mode.IsIndividualMatch() ? 0 : mode.TeamCount() * (mode.TeamMemberCount() / 2));
}
