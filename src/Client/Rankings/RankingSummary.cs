/*
 * Opens the summary bar at once and fills its list later, when the server's reply reaches Fill.
 * The player's own entry comes first, followed by the friends in the order of the reply.
 */
namespace Kiv.Client.Rankings;

/// <summary>The bar with the pictures of the highest-ranked friends. A click on it opens the ranking screen.</summary>
public sealed class RankingSummary() : PartialPanelImpl(UISlotType.kRanking_SummaryWnd)
{
    private const int LIST_WINDOW_SIZE_SUMMARY = 10;

    public void OpenSummaryWnd(Action openMainWindow)
    {
        var view = Open<ProxyData_RankingSummary>();
        var mode = RankingModes.LaddersOf(RankingModes.CurrentSeason)[0];
        view.OpenMainWnd.Value = openMainWindow;
        view.BlockedMarkActive.Value = !DataManager.Maintenance.IsAvailableContent(MaintenanceContent.MC_RANKING);
        // The range goes from 0 to 9, because the last index is passed and not a count.
        KivGameServerManager.Instance.SendRequestRankingData(mode, RankingType.RT_FRIENDS, RankingTimespan.RTS_SEASON, 0, LIST_WINDOW_SIZE_SUMMARY - 1, Fill);

        void Fill(SCMatchRanking page, int _)
        {
            // The reply may arrive after the bar was unloaded, and then there is nothing left to
            // fill.
            if (AlreadyUnloaded)
                return;
            // The entry from the page is preferred, so that Except removes that same object and
            // the player appears once. A player outside the page is taken from my_rank, and one
            // without any rank gets an empty entry.
            var mine = page.ranks.Find(entry => entry.openid == page.my_rank?.openid) ?? page.my_rank ?? new();
            view.SummaryRankingData.Value =
                [.. page.ranks.Except([mine]).Prepend(mine)
                    .Select(entry => new RankingScrollItemData { Entry = entry, Mode = mode, ProfileButton = openMainWindow })];
        }
    }
}

public sealed class ProxyData_RankingSummary : ProxyData
{
    public readonly ItemDataListField SummaryRankingData = new();
    public readonly BoolField BlockedMarkActive = new();
    public readonly ButtonField OpenMainWnd = new();
}
