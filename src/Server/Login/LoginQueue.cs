using System.Net;
using System.Security.Cryptography;

namespace Kiv.Server;

/// <summary>
/// Admits players while fewer than <see cref="Switches.Capacity"/> are logged in. The addresses take turns: first comes one player of each,
/// then the second one of each, and so on. So nobody can fill the queue for others. If one address has many seats, it has to give some of
/// them to players who wait. It loses each seat when the other player logs in, and not before.
/// </summary>
internal sealed class LoginQueue
{
    private const int Issuer = 1;
    private const int MostTickets = 1000;
    private const int RetryDelayInMs = 2000;

    /// <summary>As many friends in one home keep their seats, whoever waits.</summary>
    private const int Household = 5;

    /// <summary>
    /// How long a ticket stays valid after the client last showed it, and how long a seat is kept for an admitted player.
    /// </summary>
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(30);

    /// <summary>How long the seat of a player who has left is kept, because the player may only restart the game.</summary>
    private static readonly TimeSpan TimeToReturn = TimeSpan.FromMinutes(1);

    /// <summary>
    /// How much longer an admitted player may take to log in. New players have to choose a name first. They are let in even if their seat
    /// has been given away by then.
    /// </summary>
    private static readonly TimeSpan LongestWayToLogin = TimeSpan.FromMinutes(10);

    /// <summary>
    /// The tickets of players who wait, of admitted players who haven't logged in yet, and of players who have left. The oldest come first.
    /// </summary>
    private readonly List<Ticket> _tickets = [];

    private long _lastId;

    /// <summary>A player has logged in, so the seat that was kept for them is no longer needed.</summary>
    public void Arrive(Origin from) => _tickets.Remove(TicketOf(from)!);

    /// <summary>
    /// Gives the player who logs in a seat. Returns false if the queue hasn't admitted anybody from this address, unless there is a free seat for
    /// which nobody waits. Somebody whom it has admitted gets in even if the server is fuller by now.
    /// </summary>
    public bool TakeSeat(Call call, Origin from)
    {
        var server = call.Server;
        if (server.Switches.Capacity is not { } capacity)
            return true;
        RemoveExpired(server.Uptime);
        var ticket = TicketOf(from);
        var isFree = _tickets.TrueForAll(static other => other.IsAdmitted) && Seats(server).Count < capacity;
        if (ticket is { IsPromise: true } && !isFree)
            TakeSeatFromCrowd(call, from);
        return ticket != null || isFree;
    }

    public SCTryLoginWithTicket Present(Call call, CSTryLoginWithTicket shown, Origin from)
    {
        var server = call.Server;
        if (server.Switches.Capacity is not { } capacity)
            return new();
        var now = server.Uptime;
        RemoveExpired(now);
        if (call.Client.Admission is Ticket admission && _tickets.Contains(admission))
            return new();
        var ticket = _tickets.Find(one => !one.IsAdmitted && one.Id == shown.ticket_id && one.Secret == shown.ticket);
        if (ticket == null && _tickets.Find(one => one.IsOfLeaver && one.Admits(from)) is { } seat)
        {
            (seat.IsOfLeaver, seat.Until) = (false, now + Patience);
            return new();
        }
        var result = ticket != null ? EC_LOGIN_TICKET_PENDING : shown.ShouldSerializeticket() ? EC_LOGIN_TICKET_EXPIRE : EC_LOGIN_TICKET_NEW;
        if (ticket == null)
        {
            _tickets.Add(ticket = new Ticket(++_lastId, RandomNumberGenerator.GetHexString(16), from));
            if (_tickets.Count > MostTickets)
                _tickets.Remove(Origin.CrowdIn(_tickets.AsEnumerable().Reverse(), static one => one.From)[0]);
            Refusal.Unless(_tickets.Contains(ticket), EC_LOGIN_TICKET_NO_SERVER);
        }
        ticket.Until = now + Patience;
        var ahead = _tickets.Where(one => now <= one.Until).GroupBy(static one => one.From.Share).SelectMany(static own => own.Index())
            .OrderBy(static turn => turn.Index).ThenBy(static turn => turn.Item.Id).Select(static turn => turn.Item).TakeWhile(one => one != ticket)
            .Count(static one => !one.IsAdmitted);
        var isFree = Seats(server).Count + ahead < capacity;
        var promises = _tickets.Count(one => one.IsPromise && one.From.Share == from.Share);
        if (isFree || FindCrowd(server, from, promises) != null)
        {
            (ticket.IsAdmitted, ticket.IsPromise, call.Client.Admission) = (true, !isFree, ticket);
            return new();
        }
        return new()
        {
            result = result,
            ticket_id = ticket.Id,
            issuer_id = Issuer,
            ticket = ticket.Secret,
            waiting_count = ahead,
            retry_delay_ms = RetryDelayInMs,
        };
    }

    [Listener]
    private static void KeepSeat(Call call, LoggedOut logout)
    {
        var (server, queue) = (call.Server, call.Server.Service<LoginQueue>());
        if (server.Switches.Capacity == null || logout is { IsReplaced: true } or { Account.Client: null })
            return;
        var from = logout.Account.Client!.Session.Origin;
        if (queue.Seats(server).Count(seat => seat.Share == from.Share) <= Household)
        {
            call.AfterCommit(() => queue._tickets.Add(
                new Ticket(++queue._lastId, "", from) { IsAdmitted = true, IsOfLeaver = true, Until = server.Uptime + TimeToReturn }));
        }
    }

    /// <summary>The addresses that have a seat, once for each. The seats are those of logged-in players and those that are kept.</summary>
    private List<Origin> Seats(KivServer server) =>
    [
        .. server.Online.Select(static client => client.Session.Origin),
        .. _tickets.Where(ticket => ticket.KeepsSeat(server.Uptime)).Select(static ticket => ticket.From),
    ];

    /// <summary>The ticket with which a player from this address may log in. One that keeps a seat comes first.</summary>
    private Ticket? TicketOf(Origin from) => _tickets.Where(ticket => ticket.Admits(from)).MinBy(static ticket => ticket.IsPromise);

    /// <summary>
    /// Finds the address that has the most seats, if those are clearly more than the ones of the player who waits. Behind a private address
    /// there may be many homes, so it loses none. Nor does it while all its players are in matches, which they would lose.
    /// </summary>
    /// <param name="promises">How many more seats the address of the player who waits will get.</param>
    private IPNetwork? FindCrowd(KivServer server, Origin from, int promises = 0)
    {
        var seats = Seats(server);
        var (crowd, count) = seats.Where(static seat => !seat.Address.IsPrivate()).CountBy(static seat => seat.Share)
            .OrderByDescending(static own => own.Value).FirstOrDefault();
        return count <= seats.Count(seat => seat.Share == from.Share) + promises + Household || !HasSpare(crowd) ? null : crowd;

        bool HasSpare(IPNetwork share) => server.Online.Any(client => client.Session.Origin.Share == share && !IsPlaying(server, client))
            || _tickets.Exists(ticket => ticket.KeepsSeat(server.Uptime) && ticket.From.Share == share);
    }

    /// <summary>
    /// Takes the newest seat from the address that has the most, if that is still a crowd. But nobody loses a seat as long as one is only kept
    /// for a player who hasn't logged in yet. This player will take one in the same way.
    /// </summary>
    private void TakeSeatFromCrowd(Call call, Origin from)
    {
        if (FindCrowd(call.Server, from) is not { } crowd)
            return;
        if (_tickets.FindLast(ticket => ticket.KeepsSeat(call.Server.Uptime) && !ticket.IsOfLeaver) is { } unused)
        {
            call.AfterCommit(() => unused.IsPromise = true);
            return;
        }
        if (_tickets.FindLast(ticket => ticket.KeepsSeat(call.Server.Uptime) && ticket.From.Share == crowd) is { } kept)
        {
            call.AfterCommit(() => _tickets.Remove(kept));
            return;
        }
        var idle = call.Server.Online.Where(client => client.Session.Origin.Share == crowd && !IsPlaying(call.Server, client));
        var newest = Origin.CrowdIn(idle, static client => client.Session.Origin)[^1];
        // This client returns to the queue by itself.
        call.Push(newest, new SCForceQuit { reason = ForceQuitReason.FQR_NO_GAME_SERVER });
        call.AfterCommit(newest.Session.Close);
    }

    private static bool IsPlaying(KivServer server, Client client) => Matches.Find(server, client.OpenId) != null;

    private void RemoveExpired(TimeSpan now) =>
        _tickets.RemoveAll(ticket => now > ticket.Until + (ticket is { IsAdmitted: true, IsOfLeaver: false } ? LongestWayToLogin : TimeSpan.Zero));

    private sealed record Ticket(long Id, string Secret, Origin From)
    {
        public bool IsAdmitted { get; set; }

        /// <summary>No seat is kept for the admitted player: at the login, a crowded address loses one.</summary>
        public bool IsPromise { get; set; }

        /// <summary>True for the kept seat of a player who has left, until the next player from the address takes it.</summary>
        public bool IsOfLeaver { get; set; }

        /// <summary>How long the place in the queue or the seat is kept.</summary>
        public TimeSpan Until { get; set; }

        public bool KeepsSeat(TimeSpan now) => IsAdmitted && !IsPromise && now <= Until;

        public bool Admits(Origin origin) => IsAdmitted && From.Address.Equals(origin.Address);
    }
}
