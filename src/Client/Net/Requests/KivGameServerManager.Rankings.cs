/*
 * Fetches rankings page by page, and checks the ladder season and the weekly reward.
 * SendRequestRankingData marks each page with its ranking and publishes it as
 * LastReceivedRankData. The two check requests pass their replies to public handlers, which copy
 * the dates and results into the season and weekly models and ignore refusals.
 */
namespace Kiv.Client.Net;

// Rankings and their seasons.
public sealed partial class KivGameServerManager
{
    /// <summary>For showing a part of a ranking. The stored pages stay unchanged.</summary>
    public IDisposable SendCSSCMatchRanking(CSMatchRanking request, Action<SCMatchRanking>? onResult = null) =>
        Ask(request, onResult, onAny: RecheckMaintenance);

    public IDisposable SendCSSCPrevTopLadder(RankingMode rankMode, int season, Action<SCPrevTopLadder>? onReply) =>
        Ask(new CSPrevTopLadder { rank_mode = rankMode, season = season }, onReply, onAny: ShowFailure);

    /// <summary>
    /// Fetches the rows from <paramref name="start"/> to <paramref name="end"/> and stores them. Fetching row 0 first clears the stored
    /// list.
    /// </summary>
    /// <param name="onSucceeded">The number is -1 if the page has rows. If the page is empty, the list has ended, and the number is the
    /// list's length.</param>
    public IDisposable SendRequestRankingData(
        RankingMode rankingMode, RankingType type, RankingTimespan timespan, int start, int end, Action<SCMatchRanking, int>? onSucceeded,
            Action? onFailed = null)
    {
        var kept = DataManager.Ranking.CustomData;
        var request = new CSMatchRanking { rank_mode = rankingMode, rank_type = type, time_span = timespan, start = start, end = end, include_self = true };
        // With 40 stored rows, an empty page gives the caller 40, a page with rows gives -1, and
        // an empty page with no stored list gives 0. The page is also stamped with the requested
        // mode, type and time span, so that readers of LastReceivedRankData can tell which list it
        // belongs to.
        return Attempt<SCMatchRanking>(request,
            page => onSucceeded?.Invoke(page, page.ranks.Count > 0 ? -1 : kept.GetRanking(rankingMode, type, timespan)?.ranks.Count ?? 0),
            _ => onFailed?.Invoke(),
            page =>
            {
                (page.rank_mode, page.rank_type, page.time_span) = (rankingMode, type, timespan);
                // Has to happen before the page is published below. Otherwise the rows of the
                // earlier fetch would still be stored under this key when observers see the new
                // first page.
                if (start == 0)
                    kept.RankData.Value.Remove((rankingMode, type, timespan));
                DataManager.Ranking.ServerData.LastReceivedRankData.Value = page;
            },
            reply =>
            {
                RecheckMaintenance(reply);
                ShowFailure(reply);
            });
    }

    public IDisposable SendCSSCCheckRankingSeason(Action<SCCheckRankingSeason>? onReply) =>
        Ask(new CSCheckRankingSeason(), onReply, reply => HandleCSSCCheckRankingSeason(new(), reply));

    public IDisposable SendCSSCCheckWeeklyRankingReward(Action<SCCheckWeeklyRankingReward>? onReply) =>
        Ask(new CSCheckWeeklyRankingReward(), onReply, reply => HandleCSSCCheckWeeklyRankingReward(new(), reply));

    /// <summary>
    /// Doesn't read the request, which is why the sender above can pass an empty one.
    /// </summary>
    public void HandleCSSCCheckRankingSeason(CSCheckRankingSeason request, SCCheckRankingSeason reply)
    {
        if (reply.result != ErrorCode.EC_OK)
            return;
        var season = DataManager.Season.ServerData;
        season.LastCheckRankingSeason.Value = reply;
        // Values that the reply leaves out keep what was stored before, instead of being reset to
        // a default.
        if (reply.ShouldSerializeseason())
            season.CurrentSeason.Value = reply.season;
        if (reply.ShouldSerializestart_ts())
            season.SeasonStardTs.Value = reply.start_ts;
        if (reply.ShouldSerializeend_ts())
            season.SeasonEndTs.Value = reply.end_ts;
        // An empty list is taken as "not sent", so the stored ladder profiles stay.
        if (reply.ladder_profiles.Count > 0)
            DataManager.User.ServerData.LadderProfiles.Value = reply.ladder_profiles;
    }

    public void HandleCSSCCheckWeeklyRankingReward(CSCheckWeeklyRankingReward request, SCCheckWeeklyRankingReward reply)
    {
        if (reply.result != ErrorCode.EC_OK)
            return;
        var week = DataManager.WeeklyRanking.ServerData;
        // Both has_reward and weekly_result are needed. If has_reward is true but the result is
        // missing, won is null and HasReward becomes false.
        var won = reply.has_reward ? reply.weekly_result : null;
        week.StartTs.Value = reply.start_ts;
        week.EndTs.Value = reply.end_ts;
        week.HasReward.Value = won != null;
        week.NextStartTs.Value = reply.next_start_ts;
        week.NextEndTs.Value = reply.next_end_ts;
        // Without a reward, Rewards, Rank and Score keep the values of an earlier check, so read
        // them only while HasReward is true.
        if (won != null)
        {
            week.Rewards.Value = won.rewards;
            week.Rank.Value = won.rank;
            week.Score.Value = won.score;
        }
    }
}
