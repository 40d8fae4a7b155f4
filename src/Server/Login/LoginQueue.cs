using System.Security.Cryptography;

namespace Kiv.Server;

/// <summary>Admits launchers first come, first served, while the server holds fewer players than <see cref="Switches.Capacity"/>.</summary>
internal sealed class LoginQueue
{
    private const int Issuer = 1;
    private const int LongestLine = 1000;
    private const int RetryDelayInMs = 2000;

    /// <summary>How long a ticket stays valid without a poll, and a promised seat without its login.</summary>
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(30);

    private readonly List<Ticket> _line = [];
    private readonly Queue<TimeSpan> _promisedSeats = new();
    private long _lastId;

    /// <summary>Somebody has logged in, and counts as a player from now on.</summary>
    public void Arrive() => _promisedSeats.TryDequeue(out _);

    public SCTryLoginWithTicket Present(KivServer server, CSTryLoginWithTicket shown)
    {
        var now = server.Uptime;
        _line.RemoveAll(waiting => now > waiting.LastShown + Patience);
        while (_promisedSeats.TryPeek(out var since) && now > since + Patience)
            _promisedSeats.Dequeue();
        var ticket = _line.Find(waiting => waiting.Id == shown.ticket_id && waiting.Secret == shown.ticket);
        var ahead = ticket == null ? _line.Count : _line.IndexOf(ticket);
        if (server.Switches.Capacity is not { } capacity || ahead < capacity - server.Online.Count - _promisedSeats.Count)
        {
            _line.Remove(ticket!);
            if (server.Switches.Capacity != null)
                _promisedSeats.Enqueue(now);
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

    private sealed record Ticket(long Id, string Secret)
    {
        public TimeSpan LastShown { get; set; }
    }
}
