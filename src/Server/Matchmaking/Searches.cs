namespace Kiv.Server.Matchmaking;

/// <summary>Who searches for a match, and who is asked to confirm one.</summary>
[Stored("searches", IsTransient = true)]
internal sealed class Searches
{
    public int LastId { get; set; }

    /// <summary>The oldest first.</summary>
    public List<Ticket> Waiting { get; set; } = [];

    public List<Proposal> Proposals { get; set; } = [];

    public Ticket? TicketOf(string openId) =>
        Waiting.Concat(Proposals.SelectMany(proposal => proposal.Tickets)).FirstOrDefault(ticket => ticket.Members.Contains(openId));

    public Proposal? ProposalOf(string openId) => Proposals.Find(proposal => proposal.Seats.Exists(seat => seat.OpenId == openId));
}

/// <summary>The search of one player or one party.</summary>
/// <param name="Mode">A mode, or the random match.</param>
internal sealed record Ticket(int Id, List<string> Members, GameMode Mode)
{
    public bool IsParty => Members.Count > 1;
    public bool IsRandom => Mode == GameMode.GM_21_RANDOM_MODE;
}

/// <summary>A match that waits for its members' consent. Times are milliseconds of the server's uptime.</summary>
internal sealed record Proposal(int Id, GameMode Mode, int MapId, List<Ticket> Tickets, List<Seat> Seats, long EndsAt);

internal sealed record Seat(string OpenId, int Image, int Border)
{
    public bool HasConfirmed { get; set; }

    /// <summary>When a postponed confirmation counts.</summary>
    public long? DeferredUntil { get; set; }
}
