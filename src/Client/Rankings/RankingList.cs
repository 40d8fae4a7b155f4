/*
 * Fills the ranking view for the mode, season and scope the player has picked. Show resets the
 * state and then either loads the hall of fame or asks for the first page, with further pages
 * requested as the player scrolls. Each call of Show raises _choice, and callbacks compare the
 * number they captured with it before they touch the view. Dispose raises it too, which silences
 * replies still on their way.
 */
namespace Kiv.Client.Rankings;

/// <summary>
/// The list on the ranking screen: the current ranking, loaded page by page, or the hall of fame of a past season. Replies to an earlier
/// choice are ignored.
/// </summary>
internal sealed class RankingList(ProxyData_Ranking view, Action<SCMatchRanking.Entry> openProfile) : IDisposable
{
    private const float SCROLL_THRESHOLD_FOR_UPDATE = 0.6f;
    /// <summary>
    /// MAX_LIST_ROWS is only the assumed total until a reply gives the real one.
    /// </summary>
    private const int MAX_LIST_ROWS = 200, LIST_WINDOW_SIZE_MAIN = 20;

    /// <summary>
    /// _rowsAsked is the start of the next page and moves on only when a page arrives, so a failed
    /// page is asked for again.
    /// </summary>
    private int _choice, _rowsAsked, _totalRows;
    private bool _isWaiting;

    /// <summary>The player's own place. If only friends are listed, the place among them.</summary>
    public SCMatchRanking.Entry MyEntry { get; private set; } = new();

    private static KivGameServerManager Server => KivGameServerManager.Instance;

    public void Dispose() => _choice++;

    public void Show(StageImplRanking.UIPrefs focus)
    {
        var mode = focus.SelectedMode;
        _choice++;
        _rowsAsked = 0;
        _totalRows = MAX_LIST_ROWS;
        MyEntry = new();
        (view.RankingData.OnScrollPosChanged, view.RankingData.Value) = (null, []);
        view.ScoreHeaderText.Value = focus.SelectedSeason == RankingModes.CurrentSeason ? mode.ScoreName() : I18N.Get("COMMON:WORD_LADDER_RANK");
        view.MyLadderActive.Value = false;
        view.ActiveNoRankingText.Value = false;
        if (focus.SelectedSeason != RankingModes.CurrentSeason)
        {
            ShowHallOfFame(mode, focus.SelectedSeason);
            return;
        }
        // The weekly ranking ignores the chosen scope and is always global.
        var scope = mode == RankingMode.RM_WEEKLY_RANKING ? RankingType.RT_GLOBAL : focus.SelectedType;
        AskForPage(mode, scope, focus.SelectedTimespan);
        view.RankingData.OnScrollPosChanged = (position, size) =>
        {
            // At position 600 of 1000 the ratio reaches 0.6 and the next page is requested. A size
            // of 0 must be ruled out before dividing. Lists that aren't global stop after their
            // first page.
            if (size > 0 && position / size >= SCROLL_THRESHOLD_FOR_UPDATE && _rowsAsked < _totalRows && !_isWaiting && scope == RankingType.RT_GLOBAL)
                AskForPage(mode, scope, focus.SelectedTimespan);
        };
    }

    private void AskForPage(RankingMode mode, RankingType scope, RankingTimespan span)
    {
        var (choice, isFirst) = (_choice, _rowsAsked == 0);
        _isWaiting = true;
        // Both ends of the range are included: 0 to 19, then 20 to 39. A failure arrives as a null
        // page, so the player's own line still appears if the first page fails.
        Server.SendRequestRankingData(mode, scope, span, _rowsAsked, _rowsAsked + LIST_WINDOW_SIZE_MAIN - 1, OnPage, () => OnPage(null, -1));

        void OnPage(SCMatchRanking? page, int total)
        {
            // Leaves _isWaiting alone as well, because a newer request may be relying on it.
            if (choice != _choice)
                return;
            if (page != null)
            {
                _totalRows = total >= 0 ? total : page.ShouldSerializetotal_player_count() ? page.total_player_count : _totalRows;
                // Counts the places asked for, not the rows received, since RowsOf may leave some
                // out.
                _rowsAsked += LIST_WINDOW_SIZE_MAIN;
                view.RankingData.Add(RowsOf(page.ranks, mode), keepPosition: true);
            }
            if (isFirst)
                ShowMyEntry(page ?? new(), mode, scope);
            _isWaiting = false;
        }
    }

    private void ShowMyEntry(SCMatchRanking page, RankingMode mode, RankingType scope)
    {
        var me = DataManager.User.ServerData;
        // With a list of friends, some servers still send the player's place among all players. Take the place from the list then.
        var ownRow = scope == RankingType.RT_GLOBAL ? null : page.ranks.Find(entry => entry.openid == page.my_rank?.openid);
        // Without any entry from the server, the line is built from local user data and has no
        // place.
        MyEntry = ownRow ?? page.my_rank ?? new() { nickname = me.Nickname, level = me.Level };
        view.MyLadderActive.Value = true;
        view.ActiveNoRankingText.Value = page.ranks.Count == 0;
        view.MyLine.Show(MyEntry, mode);
    }

    private void ShowHallOfFame(RankingMode mode, int season)
    {
        var (kept, choice) = (DataManager.Ranking.CustomData, _choice);
        if (kept.GetHofDatas(mode).TryGetValue(season, out var known))
            Fill(known);
        else
            Server.SendCSSCPrevTopLadder(mode, season, OnReply);

        // A good reply is stored even if the player has moved on, as it is filed by mode and
        // season and saves a later request. A failed one is shown if still wanted but not stored,
        // so the next visit asks again.
        void OnReply(SCPrevTopLadder hall)
        {
            if (hall.result == ErrorCode.EC_OK)
            {
                kept.GetHofDatas(mode)[season] = hall;
                kept.SaveHofDatasToPrefs();
            }
            if (choice == _choice)
                Fill(hall);
        }

        void Fill(SCPrevTopLadder hall) => (view.RankingData.Value, view.ActiveNoRankingText.Value) = (RowsOf(hall.ranks, mode), hall.ranks.Count == 0);
    }

    private List<JOVScrollItemData> RowsOf(List<SCMatchRanking.Entry> entries, RankingMode mode) =>
        [.. entries.Where(entry => entry.level >= 1)
            .Select(entry => new RankingScrollItemData { Entry = entry, Mode = mode, ProfileButton = () => openProfile(entry) })];
}
