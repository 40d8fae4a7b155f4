using System.Net;
using System.Security.Cryptography;

namespace Kiv.Server;

/// <summary>Admits players in the order in which they came, while fewer than <see cref="Switches.Capacity"/> are logged in.</summary>
internal sealed class LoginQueue
{
    private const int Issuer = 1;
    private const int LongestLine = 1000;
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

    private readonly List<Ticket> _line = [];
    private readonly List<(IPAddress For, TimeSpan Since)> _admitted = [];
    private long _lastId;

    /// <summary>A player has logged in, so the seat that was kept for them is no longer needed.</summary>
    public void Arrive(IPAddress from)
    {
        if (_admitted.FindIndex(seat => seat.For.Equals(from)) is >= 0 and var index)
            _admitted.RemoveAt(index);
    }

    /// <summary>Whether there is room, or the queue has admitted a player from this address.</summary>
    public bool HasSeat(KivServer server, IPAddress from) => CountFreeSeats(server) > 0 || _admitted.Exists(seat => seat.For.Equals(from));

    public SCTryLoginWithTicket Present(KivServer server, CSTryLoginWithTicket shown, IPAddress from)
    {
        var now = server.Uptime;
        _line.RemoveAll(waiting => now > waiting.LastShown + Patience);
        var ticket = _line.Find(waiting => waiting.Id == shown.ticket_id && waiting.Secret == shown.ticket);
        var ahead = ticket == null ? _line.Count : _line.IndexOf(ticket);
        if (ahead < CountFreeSeats(server))
        {
            _line.Remove(ticket!);
            if (server.Switches.Capacity != null)
                _admitted.Add((from, now));
            return new SCTryLoginWithTicket();
        }
        var result = ticket != null ? EC_LOGIN_TICKET_PENDING : shown.ShouldSerializeticket() ? EC_LOGIN_TICKET_EXPIRE : EC_LOGIN_TICKET_NEW;
        if (ticket == null)
        {
            Refusal.If(_line.Count >= LongestLine, EC_LOGIN_TICKET_NO_SERVER);
            _line.Add(ticket = new Ticket(++_lastId, RandomNumberGenerator.GetHexString(16)));
        }
        ticket.LastShown = now;
        return new SCTryLoginWithTicket
        {
            result = result,
            ticket_id = ticket.Id,
            issuer_id = Issuer,
            ticket = ticket.Secret,
            waiting_count = ahead,
            retry_delay_ms = RetryDelayInMs,
        };
    }

    private int CountFreeSeats(KivServer server)
    {
        var now = server.Uptime;
        _admitted.RemoveAll(seat => now > seat.Since + LongestWayToLogin);
        return server.Switches.Capacity is { } capacity
            ? capacity - server.Online.Count - _admitted.Count(seat => now <= seat.Since + Patience)
            : int.MaxValue;
    }

    private sealed record Ticket(long Id, string Secret)
    {
        public TimeSpan LastShown { get; set; }
    }
}
