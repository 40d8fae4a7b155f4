using static Kiv.Protocol.MatchResult;

namespace Kiv.Server;

internal static class Outcomes
{
    /// <summary>Returns 1 for the first side and 0 for the last. Sides with the same place share the average of their places.</summary>
    public static double SuccessOf(this MatchEnded end, MatchResult entry)
    {
        List<int> places = [.. end.Result.results.Where(other => other.survival_ranking > 0).DistinctBy(other => (other.team, other.survival_ranking))
            .Select(other => other.survival_ranking)];
        var sides = places.Count;
        var place = entry.survival_ranking + (places.Count(other => other == entry.survival_ranking) - 1) / 2.0;
        return entry.result == MatchResultType.MRT_DRAW ? 0.5
            : sides < 2 ? entry.result == MatchResultType.MRT_WIN ? 1 : 0
            : Math.Clamp((sides - place) / (sides - 1), 0, 1);
    }

    /// <summary>Whether more than two players took part, and each played alone.</summary>
    public static bool IsFreeForAll(this MatchEnded end) =>
        end.Order.Seats.Count > 2 && end.Result.results.Where(static entry => entry.result != MatchResultType.MRT_NONE).CountBy(static entry => entry.team)
            .All(static team => team.Value == 1);

    public static IEnumerable<(Account Account, MatchSeat Seat, MatchResult Entry)> PeopleWhoStayed(this MatchEnded end, Call call) =>
        from seat in end.People
        let entry = end.Result.results[seat.Slot]
        let account = call.Find(seat.OpenId)
        where account != null && entry.result != MatchResultType.MRT_QUIT
        select (account, seat, entry);

    /// <summary>The people who stayed, without those for whom the server has played too much of the match.</summary>
    public static IEnumerable<(Account Account, MatchSeat Seat, MatchResult Entry)> PeopleWhoPlayed(this MatchEnded end, Call call) =>
        end.PeopleWhoStayed(call).Where(person => !end.Absent.Contains(person.Seat.Slot));
}
