/*
 * Shows the season's events as a list and keeps the tables behind it current. As a part of the
 * lobby, the popup requests the tables when the lobby is entered, and EachSecond does so when the
 * dates have run out, with _isUpdating as the guard against repeated requests. OnOpened turns the
 * listed table rows into SeasonEventScrollItemData, which carries the row and the popup.
 * SeasonEventScrollItem draws it and passes clicks back to ReceiveReward and GoTo. The wins come
 * from Info, which covers only the current event.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables;
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Passes;
using Kiv.Tables.Economy.Rankings;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Items;
using Kiv.Tables.Menus;
using R3;

namespace Kiv.Client.Events;

/// <summary>The season's events. Each one gives a reward for a number of wins in a certain time.</summary>
[LobbyScreen(ELobbyScreen.kSeasonEvent)]
public sealed class PopupImplSeasonEvent() : LobbyPopup<ProxyData_SeasonEventPopup>(UISlotType.kSeasonEventPopup), ILobbyPart
{
    /// <summary>
    /// True while an update is running, and also afterwards if the answer brought no valid dates.
    /// EachSecond would otherwise send requests every second.
    /// </summary>
    private bool _isUpdating;

    internal static SCSeasonEventInfo Info => DataManager.Season.ServerData.SeasonEventInfo;

    /// <summary>
    /// The latest end of all events, or null if there are no rows or no date can be read.
    /// </summary>
    private static DateTime? LastEnd => SeasonEventTable.Get()!.Rows.Max(row => TableDate.Parse(row.EndDate));

    public override void EnterStage() => UpdateTables();

    /// <summary>
    /// Requests new tables when the season has ended, because the server changes the dates of the events and the pass for each season.
    /// </summary>
    public void EachSecond()
    {
        // The condition is negated as a whole because a comparison with null is false: without a
        // LastEnd the season counts as over and the tables are requested. Written as UtcNow >=
        // LastEnd, it would request nothing in that case.
        if (Server.IsLoggedIn && !(ServerTime.UtcNow < LastEnd && DataManager.BubblePass.IsInSeason))
            UpdateTables();
    }

    internal void ReceiveReward() => Server.SendCSSCSeasonEventReward(new CSSeasonEventReward(), reply =>
    {
        if (reply.result != ErrorCode.EC_OK)
            return;
        // The visible rows are drawn again, so that the button gives way to the mark for a
        // received reward. The popup may be closed by the time the reply arrives, hence the check
        // of View.
        QuestScreens.ShowReceived(reply.rewards);
        View?.EventList.RefreshVisibleItemViews();
    });

    internal void GoTo(ELobbyCommandType command, int subId)
    {
        Close();
        // Only the shop and the pass accept a target, and a subId of 0 means none. With
        // kOpenBubblePass and 12 the pass opens and focuses on 12; with 0 it just opens.
        Lobby.ExecuteLobbyCommand(command, command switch
        {
            ELobbyCommandType.kOpenShop when subId != 0 => new ShopCommandArgs(ShopTableEnums.ECategory.kRecommend, CenterFocusing: true, ShopID: subId),
            ELobbyCommandType.kOpenBubblePass when subId != 0 => new BubblePassCommandArgs(subId),
            _ => null,
        });
    }

    protected override void OnOpened(ProxyData_SeasonEventPopup view)
    {
        var rows = SeasonEventTable.Get()!.Rows.Where(row => row.IsListed()).ToList();
        view.TitleText.Value = I18N.Format("SEASONEVENT:TITLE_SEASON_EVENT", DataManager.Season.ServerData.CurrentSeason.Value);
        view.CloseButton.Value = () => Close();
        view.EventList.Value = [.. rows.Select(row => new SeasonEventScrollItemData(row, this))];
        // FindIndex gives -1 if the current event isn't listed, and the list then starts at its
        // first row.
        view.EventList.JumpDataIndex(Math.Max(0, rows.FindIndex(row => row.ID == Info.current_event_id)));
    }

    /// <summary>If the server has no newer dates, the tables are requested again only when the player next enters the lobby.</summary>
    private void UpdateTables()
    {
        if (_isUpdating)
            return;
        _isUpdating = true;
        // Leaving the lobby also disposes the subscriptions below, so their callbacks can no
        // longer reset the flag. This entry does it instead, and the next visit can request again.
        Lobby.Disposables.Add(Disposable.Create(() => _isUpdating = false));
        Lobby.Disposables.Add(DataTableLoader.Instance.TryUpdateFile(ConfigBubblePassTable.Get()).Subscribe(_ => Lobby.MarkAsUpdateLobbyUI()));
        Lobby.Disposables.Add(DataTableLoader.Instance.TryUpdateFile(RewardBubblePassTable.Get()).Subscribe(_ => Lobby.MarkAsUpdateLobbyUI()));
        Lobby.Disposables.Add(DataTableLoader.Instance.TryUpdateFile(SeasonEventTable.Get()).Subscribe(isNew =>
        {
            // Decides whether EachSecond may request again: only if the dates are valid now, which
            // also means that it has no need to until they run out.
            _isUpdating = !(ServerTime.UtcNow < LastEnd && DataManager.BubblePass.IsInSeason);
            if (isNew)
                Server.SendCSSCSeasonEventInfo(new CSSeasonEventInfo());
        }));
    }
}

public sealed class ProxyData_SeasonEventPopup : ProxyData
{
    public readonly StringField TitleText = new();
    public readonly ButtonField CloseButton = new();
    public readonly ItemDataListField EventList = new();
}

public sealed class SeasonEventScrollItemData(SeasonEventTable.SeasonEventData row, PopupImplSeasonEvent popup) : JOVScrollItemData
{
    public SeasonEventTable.SeasonEventData Row => row;

    public PopupImplSeasonEvent Popup => popup;
}

public sealed class SeasonEventScrollItem : JOVScrollItem<SeasonEventScrollItemData>
{
    public JOVText TitleText = null!, EventPeriodText = null!, RewardDescText = null!, DurationOfRewardText = null!, EventProgressText = null!;
    public JOVText QuickLinkText = null!, DimText = null!;
    public JOVImage TitleBg = null!, RewardImage = null!;
    public JOVSlider EventProgressSlider = null!;
    public JOVButton CheckRewardDetailButton = null!, ReceiveRewardButton = null!, QuickLinkButton = null!;
    public SceneObject TitleBgGradeS = null!, InProgressRoot = null!, CompliteRoot = null!, RewardPopupRoot = null!, DimRoot = null!;
    public RewardIcons Rewards = null!;

    /// <summary>The event whose list of rewards is open, or was open last.</summary>
    private SeasonEventScrollItemData? _listed;

    /// <summary>
    /// The handlers read Data at the moment of the click, so they act on the event that the item
    /// shows then, even if it showed another one when they were attached.
    /// </summary>
    public override void Init()
    {
        ReceiveRewardButton.Clicked += () => Data.Popup.ReceiveReward();
        QuickLinkButton.Clicked += () => Data.Popup.GoTo(QuestScreens.CommandOf(Data.Row.QuickLink), Data.Row.SubID);
        CheckRewardDetailButton.Clicked += () =>
        {
            // Toggles the list and tests the new state in one step. The rewards are filled in only
            // on opening, and _listed notes which event they belong to.
            if (RewardPopupRoot.ActiveSelf = !RewardPopupRoot.ActiveSelf)
                Rewards.Show((_listed = Data).Row.GetRewards());
        };
    }

    protected override void Show(SeasonEventScrollItemData data)
    {
        var (row, info, now) = (data.Row, PopupImplSeasonEvent.Info, ServerTime.UtcNow);
        // A date that can't be read is replaced by now. As both comparisons below are strict, such
        // an event is neither closed nor yet to come on account of that date.
        var (start, end) = (TableDate.Parse(row.StartDate) ?? now, TableDate.Parse(row.EndDate) ?? now);
        var (wins, isReceived) = row.ID == info.current_event_id ? (info.win_count, info.is_rewarded) : (0, false);
        // A closed event is always dimmed too. An event that hasn't started is dimmed but not
        // closed, which selects the text "coming soon".
        var (isClosed, isDimmed) = (now > end, now > end || now < start);
        ShowReward(row);
        EventPeriodText.Text = DateTimeUtility.PeriodWithTimeToString(start, end);
        EventProgressSlider.Object.ActiveSelf = !isClosed;
        // The divisor is at least 1, so a row with no required wins doesn't divide by zero. With 3
        // wins of 5 the slider stands at 0.6.
        EventProgressSlider.Value = (float)wins / Math.Max(1, row.WinCount);
        EventProgressText.Text = I18N.Format("SEASONEVENT:MSG_WIN_COUNT", wins, row.WinCount);
        // For a running event that needs 5 wins, 3 wins show the progress, 5 wins show the button,
        // and a received reward shows the completed mark. A dimmed event shows neither progress
        // nor button.
        ReceiveRewardButton.Object.ActiveSelf = wins >= row.WinCount && !isReceived && !isDimmed;
        InProgressRoot.ActiveSelf = wins < row.WinCount && !isReceived && !isDimmed;
        CompliteRoot.ActiveSelf = isReceived && !isClosed;
        DimRoot.ActiveSelf = isDimmed;
        DimText.Text = I18N.Get(isClosed ? "COMMON:WORD_CLOSED" : "COMMON:WORD_COMING_SOON");
        CheckRewardDetailButton.Object.ActiveSelf = row.GetRewards().Count > 1;
        // Can close the list but never open it. It stays open when the same event is redrawn and
        // closes when the item now shows another one, whose rewards it wouldn't match.
        RewardPopupRoot.ActiveSelf &= _listed == data;
        var command = QuestScreens.CommandOf(row.QuickLink);
        QuickLinkButton.Object.ActiveSelf = command != ELobbyCommandType.kUndefined;
        QuickLinkText.Text = GetQuicklinkText(command);
    }

    private static string GetQuicklinkText(ELobbyCommandType command) => command switch
    {
        ELobbyCommandType.kOpenShop => I18N.Get("SEASONEVENT:MSG_FIND_FROM_SHOP"),
        ELobbyCommandType.kOpenBubblePass => I18N.Get("SEASONEVENT:MSG_FIND_FROM_BUBBLEPASS"),
        ELobbyCommandType.kOpenBubblePassBox => I18N.Get("SEASONEVENT:MSG_FIND_FROM_BUBBLEPASS_BOX"),
        ELobbyCommandType.kOpenSeasonEvent => I18N.Get("SEASONEVENT:MSG_FIND_FROM_SEASONEVENT"),
        ELobbyCommandType.kOpenEventShop => I18N.Get("SEASONEVENT:MSG_FIND_FROM_EVENTSHOP"),
        ELobbyCommandType.kOpenSpecialEventShop => I18N.Get("SEASONEVENT:MSG_FIND_FROM_SPECIALSHOP"),
        _ => "",
    };

    private void ShowReward(SeasonEventTable.SeasonEventData row)
    {
        // The item is null for a set and for an ID that the table doesn't know. Name, description,
        // grade and picture then come from the event's own row.
        var item = row.IsSet ? null : ItemTable.GetTableRow(row.ItemID0);
        var grade = item?.Grade ?? row.Grade;
        TitleText.Text = I18N.Get(item?.Name ?? row.Name);
        RewardDescText.Text = I18N.Get(item?.Desc ?? row.Desc);
        RewardImage.Sprite = item != null ? UIResourceWrapper.LoadItemSprite(item.ID) : JOVResources.Load<Sprite>(row.DPImage);
        // A duration is shown only for a single item, and only if ItemCount0 isn't 0.
        DurationOfRewardText.Text = item != null && row.ItemCount0 != 0 ? I18N.Format("SEASONEVENT:WORD_COSTUME_LIFE", row.ItemCount0) : "";
        // A grade without a colour of its own gets white.
        TitleBg.Color = GraphicConstant.Instance.GradeItemBGColors.GetOrDefault(grade, Color.White);
        TitleBgGradeS.ActiveSelf = grade == (int)EItemGrade.kSGrade;
    }
}
