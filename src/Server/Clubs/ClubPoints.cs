using Kiv.Tables.Economy.Clubs;
using Kiv.Tables.Match;

namespace Kiv.Server;

/// <summary>
/// Members earn club points by attending and playing. The points raise the club's level and its place in the season's ranking.
/// </summary>
internal static class ClubPoints
{
    private const int ForAttending = 10, ForAMatch = 1, MostRanksAtOnce = 100, SeasonsPaid = 24;
    private const string AttendanceClaim = "club-attendance";

    public static bool HasAttended(Account account) => account.CountClaims(AttendanceClaim, account.Call.Calendar.Day) > 0;

    public static int CountAttending(Call call, Club club) => club.Members.Count(member => member.AttendedOn == call.Calendar.Day.Number);

    /// <summary>Marks the club's neighbours as attending today. This happens whenever a player looks at the club.</summary>
    public static void LetNeighboursAttend(Call call, Club club)
    {
        foreach (var member in club.Members.Where(member => ComputerAccount.Is(member.OpenId) && member.AttendedOn != call.Calendar.Day.Number))
            Attend(call, club, member);
    }

    private static void Attend(Call call, Club club, ClubMember member)
    {
        member.AttendedOn = call.Calendar.Day.Number;
        club.Earn(call, member, ForAttending);
    }

    [Handler]
    private static SCClubAttendance Attend(Call call, CSClubAttendance request)
    {
        var club = Club.Own(call);
        Refusal.Unless(call.Me.TryClaim(AttendanceClaim, call.Calendar.Day), EC_CLUB_ALREADY_ATTEND);
        var reply = new SCClubAttendance();
        reply.rewards.AddRange(call.Me.Reward(RewardClubAttendanceTable.Get()!.GetPreview(hasAttended: false, CountAttending(call, club))));
        Attend(call, club, club.MemberOf(call.Me.OpenId));
        reply.attend_member_count = CountAttending(call, club);
        return reply;
    }

    /// <summary>
    /// The requested positions count from 0, and the end is included. Each club has a rank of its own, since clients request the next page
    /// from the last rank on.
    /// </summary>
    [Handler]
    private static SCClubRanking Rank(Call call, CSClubRanking request)
    {
        Refusal.If(request.start < 0 || request.end < request.start, EC_WRONG_ARGUMENT);
        var season = call.Calendar.Season.Number;
        foreach (var club in Club.All(call))
            LetNeighboursAttend(call, club);
        var table = Standings(call, season);
        var reply = new SCClubRanking { my_rank = Club.Of(call.Me) is { } own ? Describe(own) : null };
        reply.ranks.AddRange(table.Skip(request.start).Take(Math.Min(request.end - request.start, MostRanksAtOnce - 1) + 1).Select(Describe));
        return reply;

        SCClubRanking.Entry Describe(Club club) => new()
        {
            rank = table.IndexOf(club) + 1, percentage = Math.Max(0, table.IndexOf(club)) * 100 / Math.Max(1, table.Count),
            score = club.Scores.GetValueOrDefault(season), club_info = club.Describe(call),
        };
    }

    /// <summary>Pays the rewards for the ended seasons of the last two years, each once, if the player was a member when it ended.</summary>
    [Handler]
    private static SCCheckClubRankingReward PaySeason(Call call, CSCheckClubRankingReward request)
    {
        if (Club.Of(call.Me) is not { } club)
            return new();
        var (current, member) = (call.Calendar.Season, club.MemberOf(call.Me.OpenId));
        var ended = Enumerable.Range(current.Number - SeasonsPaid, SeasonsPaid).Select(call.Calendar.SeasonOf).ToList();
        // Later, the dates of past seasons may be different, if the server runs with a wrong date in between.
        member.FirstSeason ??= ended.Append(current).First(season => member.JoinedAt < season.End || season == current).Number;
        var due = ended.Where(season => season.Number >= member.FirstSeason && club.Scores.ContainsKey(season.Number)
            && call.Me.TryClaim("club-season", season));
        foreach (var season in due)
        {
            var table = Standings(call, season.Number);
            var place = table.IndexOf(club) + 1;
            if (RewardClubRankingTable.Get()!.GetRow(place, (place - 1) * 100f / table.Count) is { } band)
                call.Me.PostMail(RegularMailing.CLUB_RANKING_REWARDS, MailContentType.MCT_CLUB_RANKING, band.GetRewards(), $"{place}");
        }
        return new();
    }

    [Listener]
    private static void OnMatchEnded(Call call, MatchEnded end)
    {
        foreach (var seat in end.People)
        {
            if (call.Find(seat.OpenId) is not { } player || Club.Of(player) is not { } club)
                continue;
            var entry = end.Result.results[seat.Slot];
            entry.club_name = club.Name;
            if (entry.result != MatchResult.MatchResultType.MRT_QUIT && !end.Order.Mode.IsCustomType() && !end.Absent.Contains(seat.Slot))
                club.Earn(call, club.MemberOf(seat.OpenId), entry.club_point_delta = ForAMatch);
        }
    }

    private static List<Club> Standings(Call call, int season) =>
        [.. Club.All(call).Where(club => club.Scores.GetValueOrDefault(season) > 0).OrderBy(club => (-club.Scores[season], club.FoundedAt))];
}
