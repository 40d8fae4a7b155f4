/*
 * Loads the club ranking page by page and shows the player's own club in a separate list.
 * ShowRanking clears the lists and requests the first page; each reply appends rows and sets
 * _nextRank, from which the scroll handler requests the next page. While _nextRank is null,
 * scrolling requests nothing.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Rankings;
using Kiv.Client.Widgets;

namespace Kiv.Client.Social;

// The ranking of clubs in the current season. Ten more are loaded when the player scrolls near the end.
public sealed partial class PanelImplClubMain
{
    private const int CONST_ADD_REQUEST_INDEX = 10;
    private const float CONST_SCROLL_THRESHOLD_FOR_UPDATE = 0.8f;

    /// <summary>The next rank to load; null while ranks are being loaded, and after the last one.</summary>
    private int? _nextRank;

    private void BindRanking()
    {
        View.ButtonShowRankingReward.Value =
            static () => GameStageLobby.Instance.GetStageImpl<StageImplSeason>()!.OpenSeasonRewardPopup(ERankingRewardType.kClubRanking);
        View.RankingItemList.OnScrollPosChanged = (position, size) =>
        {
            // The size check avoids a division by zero in an empty list.
            if (size > 0 && position / size >= CONST_SCROLL_THRESHOLD_FOR_UPDATE && _nextRank is { } start)
                RequestRanking(start);
        };
    }

    private void ShowRanking()
    {
        _nextRank = null;
        View.RankingItemList.Value = [];
        View.BoolHaveMyClubInfos.Value = false;
        RequestRanking(0);
    }

    private void RequestRanking(int start)
    {
        _nextRank = null;
        // The end is inclusive: start 0 asks for 0 to 9.
        Server.SendCSSCClubRanking(new CSClubRanking { start = start, end = start + CONST_ADD_REQUEST_INDEX - 1 }, InThisView<SCClubRanking>(reply =>
        {
            if (reply.result == ErrorCode.EC_OK)
                RefreshRanking(reply);
            else
                TellBriefly(reply.result);
            // After an error the same start is kept, so scrolling tries again. A page ending at
            // rank 10 makes 10 the next start, and an empty page gives null, which ends the
            // loading.
            _nextRank = reply.result != ErrorCode.EC_OK ? start : (int?)reply.ranks.LastOrDefault()?.rank;
        }));
    }

    private void RefreshRanking(SCClubRanking reply)
    {
        View.RankingItemList.Add(reply.ranks.Select(RowOf), keepPosition: true);
        ShowIfEmpty(View.RankingItemList.Value!.Count, "CLUB:MSG_NO_RANKING");
        View.BoolHaveMyClubInfos.Value = reply.my_rank != null;
        // A list of one row, or none if the reply has no rank for the player's club.
        View.MyClubRank.Value = reply.my_rank is { } mine ? [RowOf(mine)] : [];

        ClubScrollItemData RowOf(SCClubRanking.Entry entry) => new(entry.club_info ?? new())
        {
            RankingInfo = entry, ShowClubInfo = _detail.Open, IsSelected = static () => false,
        };
    }

    private void RefreshRankingSeasonInfo()
    {
        var season = DataManager.Season.ServerData;
        // Clamped at zero so that a season that has ended doesn't show a negative time.
        var left = TimeSpan.FromSeconds(Math.Max(0, season.SeasonEndTs - ServerTime.UtcNow.ToTimestamp()));
        View.StringClubRankingSeason.Value = I18N.Format("RANKED:WORD_SEASON_NUMBER", season.CurrentSeason.Value);
        View.StringClubRankingSeasonPeriod.Value = I18N.Format("COMMON:WORD_TIME_ENDS_IN", DateTimeUtility.LeftTimeToString(left));
    }
}
