using System.Security.Cryptography;

namespace Kiv.Server;

/// <summary>
/// Admits players while fewer than <see cref="Switches.Capacity"/> are logged in. The addresses take turns: first comes one player of each,
/// then the second one of each, and so on. So nobody can fill the queue for others.
/// </summary>
internal sealed class LoginQueue
{
    private const int Issuer = 1;
    private const int MostTickets = 1000;
    private const int RetryDelayInMs = 2000;

    /// <summary>
    /// How long a ticket stays valid after the client last showed it, and how long a place is reserved for an admitted player.
    /// </summary>
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(30);

    /// <summary>
    /// How long an admitted player may take to log in. New players have to choose a name first. They are let in even if their reserved
    /// place has been given away by then.
    /// </summary>
    private static readonly TimeSpan LongestWayToLogin = TimeSpan.FromMinutes(10);

    /// <summary>The tickets of players who wait, and of admitted players who haven't logged in yet. The oldest come first.</summary>
    private readonly List<Ticket> _tickets = [];

    private long _lastId;

    /// <summary>A player has logged in, so the seat that was kept for them is no longer needed.</summary>
    public void Arrive(Origin from) => _tickets.Remove(_tickets.Find(ticket => ticket.Admits(from))!);

    /// <summary>Whether there is room, or the queue has admitted a player from this address.</summary>
    public bool HasSeat(KivServer server, Origin from) =>
        server.Switches.Capacity is not { } capacity || _tickets.Exists(ticket => ticket.Admits(from))
        || server.Online.Count + _tickets.Count(ticket => ticket.IsAdmitted && server.Uptime <= ticket.LastShown + Patience) < capacity;

    public SCTryLoginWithTicket Present(KivServer server, CSTryLoginWithTicket shown, Origin from)
    {
        if (server.Switches.Capacity is not { } capacity)
            return new();
        var now = server.Uptime;
        _tickets.RemoveAll(ticket => now > ticket.LastShown + (ticket.IsAdmitted ? LongestWayToLogin : Patience));
        var ticket = _tickets.Find(one => !one.IsAdmitted && one.Id == shown.ticket_id && one.Secret == shown.ticket);
        var result = ticket != null ? EC_LOGIN_TICKET_PENDING : shown.ShouldSerializeticket() ? EC_LOGIN_TICKET_EXPIRE : EC_LOGIN_TICKET_NEW;
        if (ticket == null)
        {
            _tickets.Add(ticket = new Ticket(++_lastId, RandomNumberGenerator.GetHexString(16), from));
            if (_tickets.Count > MostTickets)
                _tickets.Remove(Origin.CrowdIn(_tickets.AsEnumerable().Reverse(), static one => one.From)[0]);
            Refusal.Unless(_tickets.Contains(ticket), EC_LOGIN_TICKET_NO_SERVER);
        }
        ticket.LastShown = now;
        var ahead = _tickets.Where(one => now <= one.LastShown + Patience).GroupBy(static one => one.From.Share).SelectMany(static own => own.Index())
            .OrderBy(static turn => turn.Index).ThenBy(static turn => turn.Item.Id).Select(static turn => turn.Item).TakeWhile(one => one != ticket).ToList();
        if (server.Online.Count + ahead.Count < capacity)
        {
            ticket.IsAdmitted = true;
            return new();
        }
        return new()
        {
            result = result,
            ticket_id = ticket.Id,
            issuer_id = Issuer,
            ticket = ticket.Secret,
            waiting_count = ahead.Count(static one => !one.IsAdmitted),
            retry_delay_ms = RetryDelayInMs,
        };
    }

    private sealed record Ticket(long Id, string Secret, Origin From)
    {
        public TimeSpan LastShown { get; set; }
        public bool IsAdmitted { get; set; }

        public bool Admits(Origin origin) => IsAdmitted && From.Address.Equals(origin.Address);
    }
}
