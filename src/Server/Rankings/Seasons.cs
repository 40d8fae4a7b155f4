using Kiv.Tables.Economy.Rankings;

namespace Kiv.Server;

/// <summary>Ends weeks and seasons. There is no timer for this: every access to a ranking first ends the periods that are over.</summary>
[Stored("seasons")]
public sealed class Seasons
{
    /// <summary>The periods that the current scores belong to. Null before the first use.</summary>
    public Running? Open { get; set; }

    public PeriodCount Weeks { get; set; } = new();

    public static void CatchUp(Call call)
    {
        var (state, calendar) = (call.Data.Get<Seasons>(), call.Calendar);
        if (state.Open == null)
            NeighbourPlay.Begin(call);
        var open = state.Open ?? new(calendar.Day.Number - 1, calendar.Week.Number, calendar.Season.Number);
        state.Weeks.Latest ??= open.Week;
        if (state.Weeks.Advance(calendar.Week) > 0)
            CloseWeek(call);
        for (var season = open.Season; season < calendar.Season.Number; season++)
        {
            if (season > open.Season)
                NeighbourPlay.SpendSeason(call, season);
            CloseSeason(call, calendar.SeasonOf(season));
        }
        NeighbourPlay.SpendDaysAfter(call, open.Day);
        state.Open = new(calendar.Day.Continue(open.Day), calendar.Week.Number, calendar.Season.Number);
    }

    private static void CloseWeek(Call call)
    {
        const RankingMode mode = RankingMode.RM_WEEKLY_RANKING;
        foreach (var (account, points, rank, percentage) in Leaderboards.Rank(call, mode))
        {
            var scores = account.Get<Scores>();
            scores.Current.Remove(mode);
            if (account.IsComputer || RewardWeeklyRankingTable.Get()!.GetRow(rank, percentage)?.GetRewards() is not { Count: > 0 } rewards)
                continue;
            account.PostMail(RegularMailing.WEEKLY_RANKING_REWARDS, MailContentType.MCT_WEEKLY_RANKING, rewards, $"{rank}");
            scores.UntoldWeek = new() { rank = rank, score = points };
            scores.UntoldWeek.rewards.AddRange(
                rewards.Select(item => new SCCheckWeeklyRankingReward.RewardItem { item_id = item.ItemID, amount = item.Count }));
        }
    }

    private static void CloseSeason(Call call, Period season)
    {
        foreach (var account in call.Accounts.Where(account => !account.IsComputer))
            Ladder.ChargeIdleness(account, season.End);
        foreach (var mode in Ladder.Modes.Append(RankingMode.RM_CHARISMA))
        {
            var placings = Leaderboards.Rank(call, mode);
            HallOfFame.Freeze(call, season.Number, mode, placings);
            foreach (var placing in placings)
                Settle(placing, mode, season);
        }
        foreach (var ladder in call.Accounts.SelectMany(account => account.Get<Standing>().Ladders))
        {
            ladder.ladder_rating = (ladder.ladder_rating + Standing.FirstRating) / 2;
            ladder.ladder_tier = LadderTierType.LADDER_UNRANK;
        }
    }

    private static void Settle(Placing placing, RankingMode mode, Period season)
    {
        var (account, scores) = (placing.Account, placing.Account.Get<Scores>());
        var result = new SCCheckRankingSeason.SeasonResult { ranking_mode = mode, rank = placing.Rank, score = placing.Points };
        scores.Current.Remove(mode);
        scores.PlayedAt.Remove(mode);
        if (Ladder.Modes.Contains(mode))
        {
            (result.ladder_tier, result.rating) = (Ladder.TierOf(placing.Points), placing.Points);
            scores.History.Add(new() { season = season.Number, ranking_mode = mode, ladder_tier = result.ladder_tier });
        }
        if (account.IsComputer || SeasonTable.Get()!.GetRow(season.Number, (int)mode, placing.Rank, placing.Percentage, placing.Points) is not { } band)
            return;
        var rewards = band.GetRewards();
        account.PostMail(RegularMailing.RANKING_SEASON_REWARDS, MailContentType.MCT_RANKING, rewards, $"{season.Number}", $"{(int)mode}", $"{placing.Rank}");
        result.rewards.AddRange(rewards.Select(item => new SCCheckRankingSeason.RewardItem { item_id = item.ItemID, amount = item.Count }));
        if (scores.UntoldSeason?.prev_season != season.Number)
            scores.UntoldSeason = new() { has_reward = true, prev_season = season.Number, prev_start_ts = season.Start, prev_end_ts = season.End };
        scores.UntoldSeason.season_results.Add(result);
    }

    [Handler]
    private static SCCheckRankingSeason TellSeason(Call call, CSCheckRankingSeason request)
    {
        CatchUp(call);
        var scores = call.Me.Get<Scores>();
        var season = call.Calendar.Season;
        var reply = new SCCheckRankingSeason();
        if (!request.check_only)
            (reply, scores.UntoldSeason) = (scores.UntoldSeason ?? reply, null);
        reply.season = season.Number;
        reply.start_ts = season.Start;
        reply.end_ts = season.End;
        reply.ladder_profiles.AddRange(call.Me.Get<Standing>().Ladders);
        return reply;
    }

    [Handler]
    private static SCCheckWeeklyRankingReward TellWeek(Call call, CSCheckWeeklyRankingReward request)
    {
        CatchUp(call);
        var (scores, week) = (call.Me.Get<Scores>(), call.Calendar.Week);
        var reply = new SCCheckWeeklyRankingReward
        {
            status = WeeklyRankingStatus.WRS_PLAYING, start_ts = week.Start, end_ts = week.End, next_start_ts = week.End,
            next_end_ts = 2 * week.End - week.Start, has_reward = scores.UntoldWeek != null, weekly_result = scores.UntoldWeek,
        };
        scores.UntoldWeek = null;
        return reply;
    }

    [Handler]
    private static SCLadderHistory TellHistory(Call call, CSLadderHistory request)
    {
        CatchUp(call);
        var reply = new SCLadderHistory();
        reply.histories.AddRange((call.Find(request.openid) ?? throw new Refusal(EC_USER_UNREGISTERED)).Get<Scores>().History);
        return reply;
    }

    public sealed record Running(int Day, int Week, int Season);
}
