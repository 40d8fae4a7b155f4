using Kiv.Tables.Match;

namespace Kiv.Server;

/// <summary>The running searches for a match, and the found matches that players still have to confirm.</summary>
[Stored("searches", IsTransient = true)]
internal sealed class Searches
{
    public int LastId { get; set; }

    /// <summary>The running searches, the oldest first.</summary>
    public List<Ticket> Waiting { get; set; } = [];

    public List<MatchOffer> Offers { get; set; } = [];

    public Ticket? TicketOf(string openId) =>
        Waiting.Concat(Offers.SelectMany(offer => offer.Tickets)).FirstOrDefault(ticket => ticket.Members.Contains(openId));

    public MatchOffer? OfferOf(string openId) => Offers.Find(offer => offer.Seats.Exists(seat => seat.OpenId == openId));
}

/// <summary>The search of one player or one party.</summary>
/// <param name="Mode">A mode, or the random match.</param>
/// <param name="Time">When the search began, in seconds since 1970.</param>
/// <param name="Start">The same as the server's uptime.</param>
internal sealed record Ticket(int Id, List<string> Members, GameMode Mode, long Time, TimeSpan Start)
{
    public bool IsParty => Members.Count > 1;
    public bool IsRandom => Mode == GameMode.GM_21_RANDOM_MODE;

    /// <summary>False for a custom room and a match against the computer, which begin at once.</summary>
    public bool NeedsPlayers => Mode != GameMode.GM_STANDARD_CUSTOM && !Mode.IsAgainstComputer();
}

/// <summary>A found match that waits until its players have confirmed. Times are milliseconds of the server's uptime.</summary>
internal sealed record MatchOffer(int Id, GameMode Mode, int MapId, List<Ticket> Tickets, List<OfferedSeat> Seats, long EndsAt)
{
    /// <summary>The match was found for only one person.</summary>
    public bool IsForOne { get; init; }
}

internal sealed record OfferedSeat(string OpenId, int Image, int Border)
{
    public bool HasConfirmed { get; set; }

    /// <summary>The time at which a postponed confirmation takes effect.</summary>
    public long? DeferredUntil { get; set; }
}
