using System.Collections;
using Kiv.Client.Lobby;
using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Client.Stages;
using Kiv.Client.Ui.Framework.Binding;
using Kiv.Client.Ui.Framework.Controls;
using Kiv.Client.Ui.Framework.Lists;
using Kiv.Client.Ui.Framework.Root;
using Kiv.Client.Ui.Framework.Texts;
using Kiv.Client.Util;
using Kiv.Client.Util.Sound;
using Kiv.Client.View.Mesh;
using Kiv.Client.Widgets;
using Kiv.Client.Widgets.Boxes;
using Kiv.Client.Widgets.Characters;
using Kiv.Client.Widgets.Parts;
using Kiv.Client.Widgets.Popups;
using Kiv.Client.Widgets.Rows;
using Kiv.Client.Widgets.Tooltips;
using Kiv.Client.Widgets.TopBar;
using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Engine.Scene;
using Kiv.Protocol;
using Kiv.Tables;
using Kiv.Tables.Config;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Economy.Rankings;
using Kiv.Tables.Economy.Rewards;
using Kiv.Tables.Items;
using Kiv.Tables.Match;
using Kiv.Tables.Menus;
using Kiv.Tables.Texts;
using R3;

namespace Kiv.Client.Rankings;

/// <summary>A strip with the faces of the best friends. Each leads to the ranking screen.</summary>
public sealed class RankingSummary() : PartialPanelImpl(UISlotType.kRanking_SummaryWnd)
{
    private const int LIST_WINDOW_SIZE_SUMMARY = 10;

    public void OpenSummaryWnd(Action openMainWindow)
    {
        var (view, mode) = (Open<ProxyData_RankingSummary>(), RankingModes.LaddersOf(RankingModes.CurrentSeason)[0]);
        (view.OpenMainWnd.Value, view.BlockedMarkActive.Value) = (openMainWindow, !DataManager.Maintenance.IsAvailableContent(MaintenanceContent.MC_RANKING));
        KivGameServerManager.Instance.SendRequestRankingData(mode, RankingType.RT_FRIENDS, RankingTimespan.RTS_SEASON, 0, LIST_WINDOW_SIZE_SUMMARY - 1, Fill);

        void Fill(SCMatchRanking page, int _)
        {
            if (AlreadyUnloaded)
                return;
            var mine = page.ranks.Find(entry => entry.openid == page.my_rank?.openid) ?? page.my_rank ?? new();
            view.SummaryRankingData.Value =
                [.. page.ranks.Except([mine]).Prepend(mine).Select(entry => new RankingScrollItemData { Entry = entry, Mode = mode, ProfileButton = openMainWindow })];
        }
    }
}

public sealed class ProxyData_RankingSummary : ProxyData
{
    public readonly ItemDataListField SummaryRankingData = new();
    public readonly BoolField BlockedMarkActive = new();
    public readonly ButtonField OpenMainWnd = new();
}
