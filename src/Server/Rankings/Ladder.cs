using Kiv.Tables.Economy.Rankings;
using Kiv.Tables.Match;
using static Kiv.Protocol.MatchResult;

namespace Kiv.Server;

/// <summary>Ratings, tiers and weekly points. The settings are the rows "Ladder:..." in the global table.</summary>
public static class Ladder
{
    public static readonly RankingMode[] Modes = [RankingMode.RM_LADDER_CASUAL, RankingMode.RM_LADDER_REVIVAL, RankingMode.RM_LADDER_SURVIVAL];

    public static PbLadderProfile LadderOf(this Account account, RankingMode mode) => account.Get<Standing>().Ladders.Find(one => one.ranking_mode == mode)!;

    public static LadderTierType TierOf(int rating) => (LadderTierType)LadderTable.Get()!.Rows.Last(tier => tier.MatchRating <= rating).Id;

    /// <summary>Gives the player this rating, the tier that belongs to it, and a place in the ranking.</summary>
    public static Account Rated(this Account account, RankingMode mode, int rating)
    {
        var (ladder, scores) = (account.LadderOf(mode), account.Get<Scores>());
        (ladder.ladder_rating, ladder.ladder_tier) = (rating, TierOf(rating));
        if (scores.PointsIn(mode) != rating)
            scores.Current[mode] = Score.Reached(account.Call, rating);
        scores.PlayedAt[mode] = account.Call.Now;
        return account;
    }

    /// <summary>The account's standing on the ladder of this mode. Some modes have no ladder.</summary>
    internal static PbLadderProfile? LadderIn(this Account account, GameMode mode) =>
        account.Get<Standing>().Ladders.Find(ladder => (int)ladder.ranking_mode == GameModesTable.GetTableRow((int)mode)?.RankingModeType);

    /// <summary>How far apart two ratings in this mode are.</summary>
    internal static long GapTo(this Account account, Account? other, GameMode mode) =>
        Math.Abs((account.LadderIn(mode)?.ladder_rating ?? 0) - (other?.LadderIn(mode)?.ladder_rating ?? 0));

    internal static void ShowRating(this MatchSlot player, Account account, GameMode mode)
    {
        if (account.LadderIn(mode) is { } ladder)
            (player.ladder_rating, player.ladder_tier) = ((int)ladder.ladder_rating, (int)ladder.ladder_tier);
    }

    internal static double ChanceOf(double rating, double opponents) => 1 / (1 + Math.Pow(10, (opponents - rating) / 400));

    /// <param name="success">1 for the first place, 0 for the last one.</param>
    /// <param name="isSafe">Whether the player keeps the rating even if this tier can lose some.</param>
    internal static int RatingAfter(PbLadderProfile ladder, double success, double opponents, bool isSafe = false)
    {
        var change = (int)Math.Round(Number("Stake") * (success - ChanceOf(ladder.ladder_rating, opponents)));
        isSafe |= (int)ladder.ladder_tier <= Number("LastSafeTier");
        return Math.Max(Standing.FirstRating, ladder.ladder_rating + (isSafe ? Math.Max(0, change) : change));
    }

    /// <summary>Adds the points for a match and returns them.</summary>
    /// <param name="place">The player's place in a mode without teams. It decides the points instead of the outcome.</param>
    internal static int AddWeeklyPoints(Account account, MatchResultType outcome, int? place = null)
    {
        var table = RewardWeeklyRankingPointTable.Get()!;
        var points = place == null ? table.PointsFor((int)outcome) : table.PointsForPlace(place.Value);
        Leaderboards.Add(account, RankingMode.RM_WEEKLY_RANKING, points);
        return points;
    }

    /// <summary>The rating, or a lower one if it is high and the player hasn't played on that ladder for too long.</summary>
    internal static int RatingAfterPause(int rating, long playedAt, long now) =>
        rating > Number("IdleAbove") && now - playedAt >= TimeSpan.FromDays(Number("IdleDays")).TotalSeconds ? rating - Number("IdleLoss") : rating;

    /// <summary>Lowers a high rating once if the player hasn't played on that ladder for too long.</summary>
    internal static void ChargeIdleness(Account account, long now)
    {
        var scores = account.Get<Scores>();
        foreach (var (mode, playedAt) in scores.PlayedAt.ToArray())
        {
            var ladder = account.LadderOf(mode);
            if (RatingAfterPause(ladder.ladder_rating, playedAt, now) == ladder.ladder_rating)
                continue;
            var penalty = new SCLadderDiapausePenalty { rank_mode = mode, last_ladder_rating = ladder.ladder_rating, last_ladder_tier = ladder.ladder_tier };
            account.Rated(mode, RatingAfterPause(ladder.ladder_rating, playedAt, now));
            penalty.current_ladder_rating = ladder.ladder_rating;
            penalty.current_ladder_tier = ladder.ladder_tier;
            scores.UntoldPenalties.Add(penalty);
            scores.PlayedAt.Remove(mode);
        }
    }

    private static int Number(string name) => ConfigGlobalTable.GetInt($"Ladder:{name}");

    // Runs before the ladders are sent to the client.
    [Listener(Order = -10)]
    private static void OnLogin(Call call, LoggedIn login)
    {
        Seasons.CatchUp(call);
        // As long as a season hasn't ended for all accounts, only the time up to its end counts.
        ChargeIdleness(login.Account, Math.Min(call.Now, Seasons.Current(call).End));
        var penalties = login.Account.Get<Scores>().UntoldPenalties;
        penalties.ForEach(call.Push);
        penalties.Clear();
    }

    [Listener]
    private static void OnEnded(Call call, MatchEnded end)
    {
        if (end.Order.Mode.IsCustomType())
            return;
        Seasons.CatchUp(call);
        var (ratings, isFreeForAll) = (RatingsOf(call, end.Order), end.IsFreeForAll());
        foreach (var (account, seat, entry) in end.PeopleWhoStayed(call))
        {
            var isAbsent = end.Absent.Contains(seat.Slot);
            if (!isAbsent)
                entry.weekly_ranking_point_delta = (uint)AddWeeklyPoints(account, entry.result, isFreeForAll ? entry.survival_ranking : null);
            Rate(account, seat, entry, end.SuccessOf(entry), ratings, end.Result, canGain: !isAbsent, canLose: !end.Excused.Contains(seat.Slot));
        }
        ShowOthers(end.Order, end.Result, ratings);
    }

    [Listener]
    private static void OnQuit(Call call, MatchQuit quit)
    {
        Seasons.CatchUp(call);
        var ratings = RatingsOf(call, quit.Order);
        if (!quit.IsExcused && call.Find(quit.Seat.OpenId) is { } account)
            Rate(account, quit.Seat, quit.Result.results[quit.Seat.Slot], 0, ratings, quit.Result);
        ShowOthers(quit.Order, quit.Result, ratings);
    }

    /// <summary>Gives the players whose rating this result doesn't change the one that the room has shown, also computer players.</summary>
    private static void ShowOthers(MatchOrder order, SCMatchResult result, Ratings? ratings)
    {
        if (ratings == null)
            return;
        foreach (var user in order.Room.users)
        {
            result.results[user.uid].ladder_profile ??= new()
            {
                ranking_mode = ratings.Mode, ladder_tier = (LadderTierType)user.ladder_tier, ladder_rating = user.ladder_rating,
            };
        }
    }

    /// <summary>The ratings of all players before this match changes them. Null if the match isn't ranked.</summary>
    private static Ratings? RatingsOf(Call call, MatchOrder order)
    {
        var mode = (RankingMode)(GameModesTable.GetTableRow((int)order.Mode)?.RankingModeType ?? 0);
        return !Modes.Contains(mode) || order.Room.is_treasure_island ? null : new(mode, [.. order.Seats.Select(seat => (seat.Player.Team, RatingOf(seat)))]);

        int RatingOf(MatchSeat seat) => seat.Player.AI is { } bot ? Number("BotRating") + Number("BotRatingPerLevel") * (int)bot.Level
            : new Account(call, seat.OpenId).LadderOf(mode).ladder_rating;
    }

    private static void Rate(Account account, MatchSeat seat, MatchResult entry, double success, Ratings? ratings, SCMatchResult result,
        bool canGain = true, bool canLose = true)
    {
        if (ratings == null)
            return;
        var ladder = account.LadderOf(ratings.Mode);
        var opponents = ratings.Seats.Where(other => other.Team != seat.Player.Team).Select(other => other.Rating).DefaultIfEmpty(ladder.ladder_rating);
        entry.old_ladder_profile = Copy();
        // A player alone should enjoy a good place among many. Among people, this would let the ratings of strong players rise without end.
        var isSafe = account.Call.Server.Options.ServesOnePlayer && success >= 0.5 && ratings.Seats.DistinctBy(static side => side.Team).Count() > 2;
        var after = RatingAfter(ladder, success, opponents.Average(), isSafe || !canLose);
        if (!result.is_breaktime)
            account.Rated(ratings.Mode, canGain ? after : Math.Min(after, ladder.ladder_rating));
        entry.ladder_profile = Copy();
        entry.ladder_rating_delta = ladder.ladder_rating - entry.old_ladder_profile.ladder_rating;

        PbLadderProfile Copy() => new() { ranking_mode = ladder.ranking_mode, ladder_tier = ladder.ladder_tier, ladder_rating = ladder.ladder_rating };
    }

    private sealed record Ratings(RankingMode Mode, List<(int Team, int Rating)> Seats);
}
