using Kiv.Tables.Economy.Rankings;

namespace Kiv.Server;

/// <summary>
/// Ends weeks and seasons. There is no timer for this: every access to a ranking first ends the periods that are over. With many accounts,
/// this takes longer than other players can wait, so it happens in the background. Until it is done, clients see the old week or season.
/// </summary>
[Stored("seasons")]
public sealed class Seasons
{
    private const int PartSize = 100;

    /// <summary>For how many accounts a single request ends all periods.</summary>
    private const int MostAtOnce = 200;

    /// <summary>The periods that the current scores belong to. Null before the first use.</summary>
    public Running? Open { get; set; }

    public PeriodCount Weeks { get; set; } = new();

    /// <summary>Whether the server didn't run in the open season, so that the neighbours haven't played in it.</summary>
    public bool IsUnseen { get; set; }

    /// <summary>What is left to do for the periods that have ended.</summary>
    public List<Step> Steps { get; set; } = [];

    /// <summary>How many <see cref="Part"/>s of the first step are left.</summary>
    public int Parts { get; set; }

    private bool EndsWeek => Steps.Exists(static step => step.Season == null);

    /// <summary>The first season that hasn't ended for all accounts.</summary>
    public static Period Current(Call call)
    {
        var (state, latest) = (call.Data.Get<Seasons>(), call.Calendar.Season);
        return call.Calendar.SeasonOf(state.Steps.Find(static step => step.Season != null)?.Season ?? state.Open?.Season ?? latest.Number);
    }

    public static void CatchUp(Call call)
    {
        var steps = call.Data.Get<Seasons>().Steps;
        while (steps.Count == 0 || ScoreBoard.Count(call) <= MostAtOnce)
            if (!Advance(call))
                return;
        call.AfterCommit(() => call.Server.RunInBackground(GoOn));
    }

    private static bool GoOn(Call call)
    {
        // Storing the accounts takes time too, after this method has returned.
        const int mostAtOnce = 10;
        var steps = call.Data.Get<Seasons>().Steps;
        for (var count = 0; count < mostAtOnce && steps.Count > 0 && call.Server.HasTime; count++)
            Advance(call);
        return steps.Count > 0;
    }

    /// <summary>Does the next small piece of work. Returns false if no period is left to end.</summary>
    private static bool Advance(Call call)
    {
        var (state, calendar) = (call.Data.Get<Seasons>(), call.Calendar);
        if (state.Open == null)
            NeighbourPlay.Begin(call);
        var open = state.Open ??= new(calendar.Day.Number - 1, calendar.Week.Number, calendar.Season.Number);
        state.Weeks.Latest ??= open.Week;
        if (state.Parts > 0)
        {
            SettleNext(call, state);
        }
        else if (state.Steps.Count > 0)
        {
            Begin(call, state);
        }
        else if (state.Weeks.Advance(calendar.Week) > 0)
        {
            state.Steps.Add(new(null, RankingMode.RM_WEEKLY_RANKING));
        }
        else if (open.Season < calendar.Season.Number)
        {
            if (state.IsUnseen)
                NeighbourPlay.SpendSeason(call, open.Season);
            state.Steps.AddRange([.. Ladder.Modes.Append(RankingMode.RM_CHARISMA).Select(mode => new Step(open.Season, mode)), new(open.Season, null)]);
            (state.Open, state.IsUnseen) = (open with { Season = open.Season + 1 }, true);
        }
        else
        {
            NeighbourPlay.SpendDaysAfter(call, open.Day);
            (state.Open, state.IsUnseen) = (new(calendar.Day.Continue(open.Day), calendar.Week.Number, calendar.Season.Number), false);
            return false;
        }
        return true;
    }

    /// <summary>Fixes the final places of a ranking, and divides them into parts.</summary>
    private static void Begin(Call call, Seasons state)
    {
        var (season, mode) = state.Steps[0];
        var places = mode == null
            ? ScoreBoard.Read(call).Select(static one => new Place(one.OpenId, 0, 0, 0))
            : Rank(mode.Value).Select(static one => new Place(one.Account.OpenId, one.Points, one.Rank, one.Percentage));
        foreach (var part in places.Chunk(PartSize))
            call.Data.Put($"{++state.Parts}", new Part { Places = [.. part] });
        if (state.Parts == 0)
            state.Steps.RemoveAt(0);

        List<Placing> Rank(RankingMode ranked)
        {
            if (season == null)
                return Leaderboards.Rank(call, ranked);
            var placings = Leaderboards.Rank(call, ranked, end: call.Calendar.SeasonOf(season.Value).End);
            HallOfFame.Freeze(call, season.Value, ranked, placings);
            return placings;
        }
    }

    private static void SettleNext(Call call, Seasons state)
    {
        var (season, mode) = state.Steps[0];
        var (key, places) = ($"{state.Parts}", call.Data.Get<Part>($"{state.Parts}").Places);
        var place = places[^1];
        places.RemoveAt(places.Count - 1);
        if (places.Count == 0)
        {
            call.Data.Remove<Part>(key);
            state.Parts--;
        }
        if (state.Parts == 0)
            state.Steps.RemoveAt(0);
        if (call.Find(place.OpenId) is not { } account)
            return;
        if (season == null)
            SettleWeek(account, place);
        else if (mode == null)
            ResetLadders(account);
        else
            SettleSeason(account, place, mode.Value, call.Calendar.SeasonOf(season.Value));
    }

    private static void SettleWeek(Account account, Place place)
    {
        var scores = account.Get<Scores>();
        StartAnew(account, RankingMode.RM_WEEKLY_RANKING, place);
        if (account.IsComputer || RewardWeeklyRankingTable.Get()!.GetRow(place.Rank, place.Percentage)?.GetRewards() is not { Count: > 0 } rewards)
            return;
        account.PostMail(RegularMailing.WEEKLY_RANKING_REWARDS, MailContentType.MCT_WEEKLY_RANKING, rewards, $"{place.Rank}");
        scores.UntoldWeek = new() { rank = place.Rank, score = place.Points };
        scores.UntoldWeek.rewards.AddRange(rewards.Select(item => new SCCheckWeeklyRankingReward.RewardItem { item_id = item.ItemID, amount = item.Count }));
    }

    private static void SettleSeason(Account account, Place place, RankingMode mode, Period season)
    {
        if (!account.IsComputer)
            Ladder.ChargeIdleness(account, season.End);
        var scores = account.Get<Scores>();
        var result = new SCCheckRankingSeason.SeasonResult { ranking_mode = mode, rank = place.Rank, score = place.Points };
        StartAnew(account, mode, place);
        scores.PlayedAt.Remove(mode);
        if (Ladder.Modes.Contains(mode))
        {
            (result.ladder_tier, result.rating) = (Ladder.TierOf(place.Points), place.Points);
            scores.History.Add(new() { season = season.Number, ranking_mode = mode, ladder_tier = result.ladder_tier });
        }
        if (account.IsComputer || SeasonTable.Get()!.GetRow(season.Number, (int)mode, place.Rank, place.Percentage, place.Points) is not { } band)
            return;
        var rewards = band.GetRewards();
        account.PostMail(RegularMailing.RANKING_SEASON_REWARDS, MailContentType.MCT_RANKING, rewards, $"{season.Number}", $"{(int)mode}", $"{place.Rank}");
        result.rewards.AddRange(rewards.Select(item => new SCCheckRankingSeason.RewardItem { item_id = item.ItemID, amount = item.Count }));
        if (scores.UntoldSeason?.prev_season != season.Number)
            scores.UntoldSeason = new() { has_reward = true, prev_season = season.Number, prev_start_ts = season.Start, prev_end_ts = season.End };
        scores.UntoldSeason.season_results.Add(result);
    }

    /// <summary>Removes the score of the ended period, but keeps the points that came after the places were fixed.</summary>
    private static void StartAnew(Account account, RankingMode mode, Place place)
    {
        var scores = account.Get<Scores>();
        var later = scores.PointsIn(mode) - place.Points;
        scores.Current.Remove(mode);
        if (later > 0 && !Ladder.Modes.Contains(mode))
            scores.Current[mode] = Score.Reached(account.Call, later);
    }

    private static void ResetLadders(Account account)
    {
        foreach (var ladder in account.Get<Standing>().Ladders)
        {
            var (mode, rating) = (ladder.ranking_mode, (ladder.ladder_rating + Standing.FirstRating) / 2);
            // If the player has played since the places were fixed, the new place must fit the new rating.
            if (account.Get<Scores>().Current.ContainsKey(mode))
                account.Rated(mode, rating);
            else
                (ladder.ladder_rating, ladder.ladder_tier) = (rating, LadderTierType.LADDER_UNRANK);
        }
    }

    [Handler]
    private static SCCheckRankingSeason TellSeason(Call call, CSCheckRankingSeason request)
    {
        CatchUp(call);
        var scores = call.Me.Get<Scores>();
        var season = Current(call);
        var reply = new SCCheckRankingSeason();
        if (!request.check_only && season.Number == call.Calendar.Season.Number)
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
        var (length, isEnding) = (week.End - week.Start, call.Data.Get<Seasons>().EndsWeek);
        var start = isEnding ? week.Start - length : week.Start;
        var reply = new SCCheckWeeklyRankingReward
        {
            status = WeeklyRankingStatus.WRS_PLAYING, start_ts = start, end_ts = start + length, next_start_ts = start + length,
            next_end_ts = start + 2 * length,
        };
        if (!isEnding)
            (reply.has_reward, reply.weekly_result, scores.UntoldWeek) = (scores.UntoldWeek != null, scores.UntoldWeek, null);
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

    /// <param name="Season">Null at the end of a week.</param>
    /// <param name="Mode">The ranking that ends. Null stands for the last step of a season, which changes the ratings.</param>
    public sealed record Step(int? Season, RankingMode? Mode);

    internal sealed record Place(string OpenId, int Points, int Rank, int Percentage);

    /// <summary>Final places of players who haven't got their reward yet.</summary>
    [Stored("final-places")]
    internal sealed class Part
    {
        public List<Place> Places { get; set; } = [];
    }
}
