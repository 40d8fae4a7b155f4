using Kiv.Tables.Economy;
using Kiv.Tables.Match;
using static Kiv.Protocol.GameMode;
using static Kiv.Protocol.PlayerStatus;

namespace Kiv.Server;

/// <summary>
/// Puts players who search at the same time into one match. Nobody waits long, since computer players take the other places.
/// </summary>
public static class Matchmaker
{
    /// <summary>For how many seconds a search waits while another person could still press Play.</summary>
    private const uint LongestWait = 5;

    /// <summary>With more players online, there is always somebody who could press Play.</summary>
    private const int Crowd = 50;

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

        var reply = new SCJoinMatch { game_mode = ticket.Mode, estimated = PatienceFor(call, ticket), is_random_match = ticket.IsRandom };
        if (SecondsApart(call, ticket) is > 0 and var apart)
            reply.seconds_apart = apart;
        Begin(call, ticket);
        return reply;
    }

    [Handler]
    private static SCPairingJoinMatch JoinAsParty(Call call, CSPairingJoinMatch request)
    {
        var party = new PartyAsked(call.Me, []);
        call.Raise(party);
        Refusal.Unless(party.Members is [var leader, _, ..] && leader == call.Me.OpenId, EC_GAME_MATCH_FAIL_MATCHING);
        var ticket = Admit(call, party.Members, request.game_mode);
        var reply = new SCPairingJoinMatch { game_mode = ticket.Mode, estimated = PatienceFor(call, ticket), is_random_match = ticket.IsRandom };
        if (SecondsApart(call, ticket) is > 0 and var apart)
            reply.seconds_apart = apart;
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
        var (searches, isGroup) = (call.Data.Get<Searches>(), Schedule.Groups.Contains(asked));
        // The turn of the oldest search counts. So players who press Play together meet even if a turn ends between them.
        var turn = searches.Waiting.Count > 0 ? searches.Waiting[0].Time : call.Now;
        var mode = isGroup ? Schedule.ModeOf(asked, turn) ?? throw new Refusal(EC_GAME_GAME_MODE_NOT_OPEN) : asked;
        var ticket = new Ticket(++searches.LastId, members, mode, call.Now, call.Server.Uptime);
        Refusal.If(ticket.NeedsPlayers && !isGroup && mode != GM_21_RANDOM_MODE && !Schedule.IsOpen(call, mode), EC_GAME_GAME_MODE_NOT_OPEN);
        Refusal.If(members.Count > 1 && mode.RefusesParty(), EC_GAME_GAME_MODE_NOT_ACTIVE);
        foreach (var member in members)
        {
            var account = call.Find(member) ?? throw new Refusal(EC_USER_NO_EXIST);
            call.Raise(new SearchAsked(account));
            Refusal.If(account.Profile.Level < LevelFor(mode), EC_GAME_GAME_MODE_NOT_AVAILABLE);
            Refusal.If(ticket.NeedsPlayers && account.Profile.CreditPoint < CreditFor(mode), EC_REPORT_ABUSE_BLOCKED_GAMEMODE);
        }

        return ticket;
    }

    /// <summary>The island also raises this event before a battle.</summary>
    [Listener]
    private static void RefuseSecondSearch(Call call, SearchAsked asked) => Refusal.If(IsSearching(asked.Account), EC_GAME_MATCH_ALREADY_REQUESTED);

    /// <summary>How many seconds the search will probably wait for other players.</summary>
    private static uint PatienceFor(Call call, Ticket ticket) => IsWorthWaiting(call, ticket) ? LongestWait : ShortestWait(call);

    /// <summary>How many seconds a search waits at least on a server for several players. It is longer while others are online.</summary>
    private static uint ShortestWait(Call call) => call.Server.Online.Count < 2 ? 1u : 2u;

    /// <summary>
    /// Whether another person is online who could press Play now. People who play together rarely press it at the same moment. A newcomer could
    /// press it too, since the guides in the lobby lead there. A player who is kept apart from others waits to have the time to read why.
    /// </summary>
    private static bool IsWorthWaiting(Call call, Ticket ticket) => call.Server.Online.Count > Crowd || SecondsApart(call, ticket) > 0
        || call.Server.Online.Any(client => !client.IsLost && !ticket.Members.Contains(client.OpenId!)
            && call.Find(client.OpenId)?.Status() is PS_CONNECTED or PS_PAIRING or PS_IN_PLAZA or PS_MATCH_RESULT or PS_ON_TUTORIAL);

    private static int LevelFor(GameMode mode) => ContentsUnlockTable.GetDefault()
        .GetContentUnlockConditionValue(ContentsUnlockTable.EContentType.kGameMode, (int)(mode.IsAgainstComputer() ? GM_AI_EASY : mode));

    private static int CreditFor(GameMode mode) => mode == GM_21_RANDOM_MODE ? ConfigGlobalTable.GetInt("CreditPoint:MatchRandomAvailable")
        : IsRanked(mode) ? ConfigGlobalTable.GetInt("CreditPoint:MatchSelectAvailable") : 0;

    private static bool IsRanked(GameMode mode) => Schedule.RankedGroups.Contains((GameMode)(GameModesTable.GetTableRow((int)mode)?.ModeGroup ?? 0));

    private static void Begin(Call call, Ticket ticket)
    {
        if (!ticket.NeedsPlayers)
        {
            var botLevel = ticket.Mode.IsAgainstComputer() ? (ticket.Mode - GM_AI_EASY) / 2 + 1 : 0;
            call.Raise(new MatchFound((int)ticket.Mode, [.. ticket.Members.Select(member => new FoundPlayer(member, 0))], botLevel));
            return;
        }

        // On a server for one player, nobody else can come. On others, the search waits longer if somebody still could.
        var (id, patience) = (ticket.Id, call.Server.Options.ServesOnePlayer ? 0.5 : ShortestWait(call));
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
        var isEarly = call.Server.Uptime - first.Start < TimeSpan.FromSeconds(LongestWait) && IsWorthWaiting(call, first);
        var others = isEarly || SecondsApart(call, first) > 0 ? [] : waiting.FindAll(other => CanMeet(first, other) && SecondsApart(call, other) == 0);
        // Older searches come first. Otherwise their player could be left alone in a mode with few places.
        if (isEarly || others.Exists(other => other.Id < ticketId))
        {
            call.Later(TimeSpan.FromSeconds(1), later => Gather(later, ticketId));
            return;
        }
        var mode = first.IsRandom ? Draw(call, first, others) : first.Mode;
        List<Ticket> group = [first];
        foreach (var other in others)
            if ((other.IsRandom || other.Mode == mode) && Fit([.. group, other], mode))
                group.Add(other);
        waiting.RemoveAll(group.Contains);
        Confirmation.Propose(call, mode, group);
    }

    /// <summary>Whether two searches could end in the same mode.</summary>
    private static bool CanMeet(Ticket one, Ticket other) => one.Id != other.Id
        && (one.Mode == other.Mode || (one.IsRandom && IsRanked(other.Mode)) || (other.IsRandom && IsRanked(one.Mode)));

    /// <summary>
    /// For how many seconds the player of this search will still meet only friends and computer players. 0 for a player who hasn't let others
    /// wait, for friends who search together, and if nobody else is online.
    /// </summary>
    private static uint SecondsApart(Call call, Ticket ticket)
    {
        var people = call.FindAll(ticket.Members).Where(static member => !member.IsComputer).ToList();
        if (people is not [var player] || !ticket.NeedsPlayers || call.Server.Online.Count < 2 || Absences.SecondsLeft(player) is not (> 0 and var left))
            return 0;
        var company = call.Data.Get<Searches>().Waiting.Where(other => CanMeet(ticket, other)).SelectMany(static other => other.Members);
        return call.FindAll(company).Any(player.IsFriendOf) ? 0 : left;
    }

    /// <summary>
    /// Chooses the mode of a random match: one that another player waits for, or else one whose turn it is. If possible, it has places for all
    /// who wait, and isn't one of the latest two games again.
    /// </summary>
    private static GameMode Draw(Call call, Ticket first, List<Ticket> others)
    {
        List<Ticket> undecided = [first, .. others.Where(static other => other.IsRandom)];
        if (others.Find(other => !other.IsRandom && Fit([.. undecided, other], other.Mode)) is { } company)
            return company.Mode;
        var open = Schedule.RankedGroups.Select(group => Schedule.ModeOf(group, call.Now)).OfType<GameMode>()
            .Where(mode => Fit([first], mode)).ToList();
        Prefer(mode => Fit(undecided, mode));
        foreach (var match in call.Find(first.Members[0])?.Get<MatchRecords>().History.Take(2) ?? [])
            Prefer(mode => !GameModesTable.GetTableRow((int)mode)!.IsSameGame(GameModesTable.GetTableRow((int)match.game_mode)));
        return open.Count > 0 ? open[call.Random.Next(open.Count)] : GM_STANDARD;

        void Prefer(Predicate<GameMode> isBetter) => open = open.FindAll(isBetter) is [_, ..] better ? better : open;
    }

    /// <summary>A party is only split up in modes that it chose itself.</summary>
    private static bool Fit(List<Ticket> tickets, GameMode mode) => tickets.Sum(ticket => ticket.Members.Count) <= mode.PlayerCount()
        && tickets.Count(ticket => ticket.IsParty && (ticket.IsRandom || !mode.BreaksUpParty()))
            <= (mode.IsIndividualMatch() ? 0 : mode.TeamCount() * (mode.TeamMemberCount() / 2));
}
