using static Kiv.Protocol.MatchResult;

namespace Kiv.Server.Results;

internal static class Outcomes
{
    /// <summary>1 for the first side, 0 for the last.</summary>
    public static double SuccessOf(this MatchEnded end, MatchResult entry)
    {
        var sides = end.Result.results.Max(other => other.survival_ranking);
        return entry.result == MatchResultType.MRT_DRAW ? 0.5
            : sides < 2 ? entry.result == MatchResultType.MRT_WIN ? 1 : 0
            : Math.Clamp((sides - entry.survival_ranking) / (sides - 1.0), 0, 1);
    }

    public static IEnumerable<(Account Account, MatchSeat Seat, MatchResult Entry)> PeopleWhoStayed(this MatchEnded end, Call call) =>
        from seat in end.Order.Seats
        let entry = end.Result.results[seat.Slot]
        let account = seat.IsBot ? null : call.Find(seat.OpenId)
        where account != null && entry.result != MatchResultType.MRT_QUIT
        select (account, seat, entry);
}
