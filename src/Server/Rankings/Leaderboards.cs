namespace Kiv.Server;

/// <summary>The ranking lists. They are sorted again for each request, or less often when there are many scores.</summary>
public static class Leaderboards
{
    private const int LongestPage = 100;

    /// <summary>
    /// A list is reused for this many times as long as it took to create, so that rankings never take up much of the server's time.
    /// </summary>
    private const int Reuse = 50;

    private static readonly RankingMode[] Modes = [.. Ladder.Modes, RankingMode.RM_CHARISMA, RankingMode.RM_WEEKLY_RANKING];

    /// <summary>Adds charm that doesn't come from flowers.</summary>
    public static void AddCharm(Account account, int charm)
    {
        account.Get<Flowers>().Charm += charm;
        Add(account, RankingMode.RM_CHARISMA, charm);
    }

    internal static void Add(Account account, RankingMode mode, int points)
    {
        if (points <= 0)
            return;
        var scores = account.Get<Scores>();
        scores.Current[mode] = Score.Reached(account.Call, scores.PointsIn(mode) + points);
        if (mode == RankingMode.RM_CHARISMA)
            scores.AllTimeCharm = Score.Reached(account.Call, (scores.AllTimeCharm?.Points ?? 0) + points);
    }

    /// <summary>All players who have a place in this ranking, the best first.</summary>
    /// <param name="end">The end of the season, if this is its last ranking. Then players have lost points if they hadn't played for long.</param>
    internal static List<Placing> Rank(Call call, RankingMode mode, bool isAllTime = false, long? end = null) => Number(
        from one in ScoreBoard.Read(call)
        let score = isAllTime ? one.Row.AllTimeCharm : one.Row.Current.GetValueOrDefault(mode)
        where score != null
        let points = end != null && !ComputerAccount.Is(one.OpenId) && one.Row.PlayedAt.TryGetValue(mode, out var playedAt)
            ? Ladder.RatingAfterPause(score.Points, playedAt, end.Value) : score.Points
        orderby points descending, score.Turn
        select (new Account(call, one.OpenId), points));

    internal static List<Placing> Number(IEnumerable<(Account Account, int Points)> bestFirst)
    {
        var all = bestFirst.ToList();
        return [.. all.Select((one, index) => new Placing(one.Account, one.Points, index + 1, 100 * index / all.Count))];
    }

    private static List<Placing> RankOrRecall(Call call, RankingMode mode, bool isAllTime)
    {
        var (made, start) = (call.Server.Service<Recent>().Lists, call.Server.Uptime);
        if (made.TryGetValue((mode, isAllTime), out var last) && start < last.End)
            return Number(last.BestFirst.Select(one => (new Account(call, one.OpenId), one.Points)));
        var all = Rank(call, mode, isAllTime);
        var now = call.Server.Uptime;
        made[(mode, isAllTime)] = (now + (now - start) * Reuse, [.. all.Select(one => (one.Account.OpenId, one.Points))]);
        return all;
    }

    [Handler(MaintenanceContent.MC_RANKING)]
    private static SCMatchRanking List(Call call, CSMatchRanking request)
    {
        Refusal.If(request.start < 0 || request.end < request.start || !Modes.Contains(request.rank_mode), EC_WRONG_ARGUMENT);
        Seasons.CatchUp(call);
        var (mode, me) = (request.rank_mode, call.Me);
        var all = RankOrRecall(call, mode, mode == RankingMode.RM_CHARISMA && request.time_span == RankingTimespan.RTS_ALLTIME);
        var listed = request.rank_type != RankingType.RT_FRIENDS ? all
            : Number(all.Where(one => one.Account == me || me.Follows(one.Account)).Select(one => (one.Account, one.Points)));
        var reply = new SCMatchRanking
        {
            rank_mode = mode, rank_type = request.rank_type, time_span = request.time_span, total_player_count = listed.Count,
            my_rank = (listed.Find(one => one.Account == me) ?? new(me, Ladder.Modes.Contains(mode) ? me.LadderOf(mode).ladder_rating : 0, 0, 0))
                .Describe(mode),
        };
        reply.ranks.AddRange(listed.Skip(request.start).Take(Math.Min(request.end - request.start, LongestPage) + 1).Select(one => one.Describe(mode)));
        return reply;
    }

    [Listener]
    private static void OnFlowers(Call call, FlowersGiven given)
    {
        Seasons.CatchUp(call);
        // Otherwise a player could win the ranking with the flowers of accounts that were made only for this.
        if (given.Sender.IsComputer || !Complaints.IsNewcomer(given.Sender))
            Add(given.Receiver, RankingMode.RM_CHARISMA, given.Count);
    }

    private sealed class Recent
    {
        public Dictionary<(RankingMode Mode, bool IsAllTime), (TimeSpan End, List<(string OpenId, int Points)> BestFirst)> Lists { get; } = [];
    }
}

/// <param name="Rank">Counts from 1. 0 means no place.</param>
/// <param name="Percentage">How many percent of the ranked players are better.</param>
internal sealed record Placing(Account Account, int Points, int Rank, int Percentage)
{
    public SCMatchRanking.Entry Describe(RankingMode mode)
    {
        var (profile, shown) = (Account.Profile, new MatchSlot());
        Account.Call.Raise(new SlotDescribed(Account, shown));
        var entry = new SCMatchRanking.Entry
        {
            rank = Rank, percentage = Percentage, score = Points, rating = Points, openid = Account.OpenId, nickname = profile.Nickname, level = profile.Level,
            gender = profile.Gender, profile_image_idx = profile.Image, profile_border = profile.Border,
            uploaded_picture_url = Album.PhotoOf(Account),
            club_name = shown.club_name,
        };
        if (Ladder.Modes.Contains(mode) && Rank > 0)
            entry.ladder_tier = Ladder.TierOf(Points);
        return entry;
    }
}
