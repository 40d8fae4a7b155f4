/*
 * Shows the season event's banner and decides when to request its data. The constructor determines
 * once whether the event is offered, and if so sends the first request. Refresh reads the current
 * info and runs when that changes, and also each second, because the time left and the end of an
 * event depend on the clock alone.
 */
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Rankings;
using Kiv.Tables.Menus;

namespace Kiv.Client.Lobby;

/// <summary>
/// The banner of the season's event, with the player's wins and the time left. Requests new data when an event begins or ends.
/// </summary>
internal sealed class SeasonEventButton : ILobbyPart
{
    private readonly ProxyData_Lobby _view;
    private readonly bool _isOffered;
    private DateTime? _nextRequestTime;
    private bool _isAsking;

    public SeasonEventButton(GameStageLobby lobby, ProxyData_Lobby view)
    {
        _view = view;
        view.SeasonEventButton.Value = () => lobby.ExecuteLobbyCommand(ELobbyCommandType.kOpenSeasonEvent);
        _isOffered = lobby.Screens.Has(ELobbyScreen.kSeasonEvent) && EUnlockIdForContents.kSeasonEvent.IsUnlock() && SeasonEventTable.Get()?.Rows.Count > 0;
        lobby.RefreshOn(DataManager.Season.ServerData.SeasonEventInfo);
        if (_isOffered)
            Ask();
    }

    private static SCSeasonEventInfo Info => DataManager.Season.ServerData.SeasonEventInfo;
    /// <summary>
    /// Null if the info names no event, or one that the table lacks.
    /// </summary>
    private static SeasonEventTable.SeasonEventData? Named =>
        Info.ShouldSerializecurrent_event_id() ? SeasonEventTable.GetTableRow(Info.current_event_id) : null;

    public void Refresh()
    {
        // A start date that parses to null makes the comparison false, so such an event doesn't
        // count as running. Without a running event, the banner falls back to the row from
        // GetFirstShown, with no slider, time or red dot.
        var running = _isOffered && Named is { } row && TableDate.Parse(row.StartDate) < ServerTime.UtcNow && LeftOf(row) > TimeSpan.Zero ? row : null;
        var shown = running ?? (_isOffered ? SeasonEventTable.Get()?.GetFirstShown() : null);
        _view.ActiveSeasonEventButton.Value = shown != null;
        _view.ActiveSeasonEventWinCountSlider.Value = running != null;
        if (shown == null)
            return;
        _view.SeasonEventButtonSprite.Value = JOVResources.Load<Sprite>(shown.BannerImage);
        _view.SeasonEventTitle.Value = I18N.Format("SEASONEVENT:TITLE_SEASON_EVENT", DataManager.Season.ServerData.CurrentSeason.Value);
        _view.SeasonEventWinCountText.Value = I18N.Format("SEASONEVENT:MSG_WIN_COUNT", Info.win_count, shown.WinCount);
        // The cast avoids integer division: 3 wins of 4 give 0.75.
        _view.SeasonEventWinCountSlider.Value = (float)Info.win_count / Math.Max(1, shown.WinCount);
        _view.SeasonEventRemainingTime.Value = running != null ? DateTimeUtility.LeftTimeToString(LeftOf(running)) : "";
        _view.ActiveSeasonEventReddot.Value = running != null && !Info.is_rewarded && Info.win_count >= running.WinCount;
    }

    public void EachSecond()
    {
        if (!_isOffered)
            return;
        // A known event is requested again once it has ended. With no known event, the stored next
        // start decides; if that is null, the comparison is false and nothing is sent.
        if (Named is { } row ? LeftOf(row) <= TimeSpan.Zero : ServerTime.UtcNow > _nextRequestTime)
            Ask();
        Refresh();
    }

    /// <summary>
    /// The subtraction comes before the ??, so a null end date gives zero, which counts as ended.
    /// </summary>
    private static TimeSpan LeftOf(SeasonEventTable.SeasonEventData row) => TableDate.Parse(row.EndDate) - ServerTime.UtcNow ?? TimeSpan.Zero;

    private void Ask()
    {
        if (_isAsking)
            return;
        // Set until the reply arrives, so the calls from EachSecond don't pile up requests.
        _isAsking = true;
        _nextRequestTime = SeasonEventTable.Get()?.GetNextStart(ServerTime.UtcNow);
        KivGameServerManager.Instance.SendCSSCSeasonEventInfo(new CSSeasonEventInfo(), _ => _isAsking = false);
    }
}
