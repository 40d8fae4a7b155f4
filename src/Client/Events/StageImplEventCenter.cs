/*
 * Runs the event popup: which entries get a tab, which is chosen, and when the popup closes and
 * comes back. ShowTabs filters and sorts the entries into _eventList, and JumpTo or a click passes
 * one to ShowItem, which updates CurrentId. Server updates, the check in EachSecond and received
 * rewards lead back into RefreshUI and RefreshViewer. When a link opens another screen, MakeWayFor
 * sets _isBelowScreen before closing, and Refresh later reopens the popup at the same tab. At
 * login, ShowAtEntry stores a continuation in _openNext that Close runs.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Engine.Ui;
using Kiv.Tables.Economy;
using Kiv.Tables.Menus;
using Entry = Kiv.Protocol.SCEventCenterData.EventCenter;

namespace Kiv.Client.Events;

/// <summary>The event center, with a tab for each current event and a view of the chosen one.</summary>
[LobbyScreen(ELobbyScreen.kEventCenter)]
public sealed partial class StageImplEventCenter() : LobbyPopup<ProxyDataEventCenter>(UISlotType.kEventCenter), IEntryPopup, IHasNews, ILobbyPart
{
    /// <summary>
    /// The tabs in display order. ShowTabs alone replaces it, so the order stays put while events
    /// are merely refreshed.
    /// </summary>
    private List<Entry> _eventList = [];

    /// <summary>The timed events in the tabs that are active right now.</summary>
    private List<long> _running = [];
    /// <summary>
    /// What follows once the player leaves the popup opened by ShowAtEntry. Null if it was opened
    /// in another way.
    /// </summary>
    private Action? _openNext;

    /// <summary>True if the player has followed a link to a screen whose back button leads here.</summary>
    private bool _isBelowScreen;

    /// <summary>
    /// It is 0 from OnOpened until the first entry is shown. The tabs compare themselves with it to
    /// draw the highlight.
    /// </summary>
    public long CurrentId { get; private set; }

    public IEnumerable<UISlotType> EntrySlots => [UISlotType.kEventCenter];

    private static UserData.CustomDataDef User => DataManager.User.CustomData;

    /// <summary>
    /// Evaluated anew on each use, so the result follows the clock and the latest server data. It
    /// also holds entries that have no tab, which links can still reach through JumpTo.
    /// </summary>
    private static IEnumerable<Entry> Showable => User.EventCenterData.Value.center_list.Where(entry => entry.CanShowNow());

    private static IEnumerable<Entry> Tabs => Showable.Where(entry => entry.category == EventCenterCategory.ECC_EVENT && !IsComebackOfOthers(entry));

    public override void InitializeOnce()
    {
        Server.TimedEventUpdated += OnTimedEventUpdated;
        // A reset of the screens removes the one that led back here, so Refresh must not reopen
        // the popup afterwards.
        Lobby.Screens.Resetting += () => _isBelowScreen = false;
    }

    public override void EnterStage() => (_isBelowScreen, _openNext) = (false, null);

    public void Refresh()
    {
        // Acts only when the lobby is in front again after a followed link; other calls do
        // nothing.
        if (!_isBelowScreen || UISceneManager.GetLastScene() != Lobby)
            return;
        // Kept in a local because OnOpened sets CurrentId to 0.
        var tab = CurrentId;
        _isBelowScreen = false;
        Open(null);
        JumpTo(tab);
    }

    /// <summary>Updates the tabs when a timed event begins or ends while the screen is open.</summary>
    public void EachSecond()
    {
        if (View == null)
            return;
        // The ids come in tab order, so a plain sequence comparison finds a change. If [7, 9] were
        // running and 9 ends, [7] differs and the popup is redrawn once; the next second finds no
        // difference.
        List<long> running = [.. _eventList.SelectMany(EventCenterExternalMethods.GetHotTimes).Where(EventTimes.IsRunning).Select(data => data.event_id)];
        if (running.SequenceEqual(_running))
            return;
        _running = running;
        // Needed besides RefreshViewer, which does nothing if the chosen entry has no timed
        // events.
        RefreshUI();
        RefreshViewer();
    }

    /// <summary>
    /// If ContentsLockProcess returns true, the popup stays shut.
    /// </summary>
    public override void Open(StageContext? context)
    {
        if (!PopupImplLockedContent.Instance.ContentsLockProcess(EUnlockIdForContents.kEventCenter))
            base.Open(context);
    }

    public override bool Close()
    {
        base.Close();
        // While a linked screen is on top, _openNext is kept, so the entry sequence goes on only
        // when the player closes the reopened popup. Otherwise the field is emptied before the
        // action runs, so that the action can't be run twice.
        if (_isBelowScreen)
            return true;
        (var next, _openNext) = (_openNext, null);
        next.SafeInvoke();
        return true;
    }

    /// <summary>
    /// Counts over Tabs instead of _eventList, so it also works before the popup was first opened.
    /// </summary>
    public int CountNews() => Tabs.Count(entry => entry.NeedToShowRedDot());

    public void ShowAtEntry(UISlotType slot, Action next)
    {
        // If there is nothing to show, next runs at once, as the entry sequence would otherwise
        // stop here.
        if (User.IsEventCenterPopupShown || !EUnlockIdForContents.kEventCenter.IsUnlock() || !Tabs.Any())
        {
            next();
            return;
        }
        Open(null);
        _openNext = next;
    }

    /// <summary>When the chosen event is done, the focus goes on to the first tab with a reward.</summary>
    internal bool LeadsOnTo(Entry entry) => entry.HasReward() && _eventList.Find(tab => tab.id == CurrentId)?.IsCompleted() == true;

    internal void OnClickEventTab(Entry entry)
    {
        // Comes before ShowItem, whose redraw of the tabs then already sees the entry as read.
        entry.MarkAsRead();
        ShowItem(entry);
        // ShowViewer scrolls only its texts, and only for a newly chosen entry. A click returns to
        // the top even on the tab already shown.
        View!.QuestList.ScrollPosition(0);
        View.ViewerText.ScrollToTop();
        TabPanel.LeadOnToClaim();
    }

    /// <summary>
    /// CurrentId becomes 0 so that the tab chosen last time gets no preference in ShowTabs. The
    /// flag in User keeps ShowAtEntry from opening the popup again.
    /// </summary>
    protected override void OnOpened(ProxyDataEventCenter view)
    {
        (User.IsEventCenterPopupShown.Value, view.BtnClose.Value, CurrentId) = (true, () => Close(), 0);
        ShowTabs(view);
    }

    protected override void OnClosing()
    {
        SharedTooltip.CloseTooltip();
        DisposableHelper.Emptify(ref _pictures);
    }

    private void ShowTabs(ProxyDataEventCenter view)
    {
        // False sorts before true, so unfinished entries come first. End time and type only settle
        // equal priorities.
        _eventList = [.. Tabs.OrderBy(static entry => entry.IsCompleted()).ThenBy(static entry => entry.priority)
            .ThenBy(static entry => entry.show_end_ts).ThenBy(static entry => (int)entry.GetEventType())];
        view.EventList.Value = [.. _eventList.Select(entry => new EventListScrollItemData(entry, this))];
        view.ActiveNoEvent.Value = _eventList.Count == 0;
        // The tuple is compared from left to right: the current tab wins, then an unfinished one,
        // then one in its hours, then the lowest priority number. With no current tab, an
        // unfinished entry of priority 5 beats a completed one of priority 1.
        if (_eventList.Count > 0)
            JumpTo(_eventList.MinBy(entry => (entry.id != CurrentId, entry.IsCompleted(), !IsInItsHours(entry), entry.priority))!.id);
    }

    /// <summary>
    /// The arm with the condition must precede the plain kBoosterAndFreePass arm, which takes the
    /// remaining events of that type.
    /// </summary>
    internal static Sprite? LoadSign(Entry entry) => JOVResources.Load<Sprite>(entry.GetEventType() switch
    {
        EEventType.kLogin => "UI/Icon/gift",
        EEventType.kQuest => "UI/Mark/quest",
        EEventType.kAttendance => "UI/Mark/calendar",
        EEventType.kText => "UI/Events/Art/cup",
        EEventType.kBoosterAndFreePass when entry.GetHotTimes().Exists(data => data.timed_event_type
            is TimedEventType.TET_HOTTIME_BOOST or TimedEventType.TET_HOTTIME_BUBBLE_POINT_BOOST) => "UI/Icon/coin",
        EEventType.kBoosterAndFreePass => "UI/Icon/skills",
        _ => "UI/Mark/star",
    });

    /// <summary>
    /// Also runs while the popup is closed. The lobby is then still marked for an update, and the
    /// refresh methods skip the missing view.
    /// </summary>
    private void OnTimedEventUpdated()
    {
        Lobby.MarkAsUpdateLobbyUI();
        RefreshUI();
        // When the events have changed, for example on a new day, create the tabs anew. Otherwise they keep their order.
        if (View is { } view && !Tabs.Select(entry => entry.id).ToHashSet().SetEquals(_eventList.Select(entry => entry.id)))
            ShowTabs(view);
        else
            RefreshViewer();
    }

    /// <summary>
    /// One comeback calendar that is missing from the user's attendance list is enough to hide the
    /// entry.
    /// </summary>
    private static bool IsComebackOfOthers(Entry entry) => entry.content_attendance.Exists(content =>
        content.target_user == EventTargetUser.ETU_COMEBACK && !User.AttendanceCumulativeInfo.Value.List.Exists(info => info.event_id == content.event_id));

    /// <summary>
    /// An entry with an all-day event doesn't count, even if another of its events is running, and
    /// neither does one without timed events.
    /// </summary>
    private static bool IsInItsHours(Entry entry) =>
        entry.GetHotTimes() is var times && times.Exists(EventTimes.IsRunning) && !times.Exists(EventTimes.IsAllDay);

    private void RefreshUI()
    {
        View?.EventList.RefreshVisibleItemViews();
        View?.ActiveNewEvent.Value = _eventList.Exists(entry => entry.NeedToShowRedDot());
    }

    /// <summary>
    /// Entries without timed events are left as they are.
    /// </summary>
    private void RefreshViewer()
    {
        if (_eventList.Find(entry => entry.id == CurrentId) is { } shown && shown.GetHotTimes().Count > 0)
            ShowItem(shown);
    }

    private void JumpTo(long id)
    {
        // If the id can't be shown, the current entry stays.
        if (Showable.FirstOrDefault(entry => entry.id == id) is { } found)
            ShowItem(found);
        // Looks for CurrentId and not for id, so the list moves to the entry really shown. An
        // entry without a tab gives -1 and the list doesn't move.
        if (_eventList.FindIndex(entry => entry.id == CurrentId) is >= 0 and var place)
            View!.EventList.JumpDataIndex(place, scrollerOffsetRatio: 0.1f);
    }

    private void RequestTimedEventReward(PbTimedEventData data, Entry entry)
    {
        // Taken before the request is sent. Each of the two callbacks has to see to its release:
        // on a reply it is passed to ShowReceived, otherwise it is disposed directly.
        var hold = PopupImplBubblePassRankUp.Hold();
        Server.SendCSSCTimedEventReward(new CSTimedEventReward { timed_event_type = data.timed_event_type, event_id = data.event_id }, reply =>
        {
            entry.MarkAsRead();
            // The player may have chosen another tab while waiting for the reply.
            ShowItem(_eventList.Find(tab => tab.id == CurrentId) ?? entry);
            QuestScreens.ShowReceived(reply.rewards, hold.Dispose);
        }, _ => hold.Dispose());
    }

    /// <summary>
    /// Closes this screen before the command runs. The shop and the pass lead back here afterwards. Attendance popups, and messages that a
    /// feature is locked, open above this screen, so it stays open for them.
    /// </summary>
    private void MakeWayFor(ELobbyCommandType command)
    {
        if (command is not (ELobbyCommandType.kUndefined or ELobbyCommandType.kOpenAttendance) && !GameStageLobby.IsLocked(command))
        {
            // Must be set before Close, which reads it to decide whether _openNext runs now or
            // waits.
            _isBelowScreen = command is ELobbyCommandType.kOpenShop or ELobbyCommandType.kOpenBubblePass;
            Close();
        }
    }

    private void ExecuteLobbyCommand(ELobbyCommandType command, LobbyCommandArgs? args = null)
    {
        MakeWayFor(command);
        // After the calendar, a further Enter leaves the events instead of opening it again.
        if (command == ELobbyCommandType.kOpenAttendance && EventSystem.FindCancelButton() is { } close)
            EventSystem.Current?.PointTo(close.Object);
        Lobby.ExecuteLobbyCommand(command, args);
    }
}

public sealed class EventListScrollItemData(Entry entry, StageImplEventCenter center) : JOVScrollItemData
{
    public Entry CenterItem => entry;

    /// <summary>
    /// The id stays the same when ShowTabs creates new data objects for the same entries.
    /// </summary>
    public override object? Subject => entry.id;

    public StageImplEventCenter Center => center;
}

public sealed class EventListScrollItem : JOVScrollItem<EventListScrollItemData>
{
    /// <summary>
    /// The index in Tags of the last tag that an entry can choose by its own number.
    /// </summary>
    private const int HotTime = 2;

    public JOVButton Button = null!;
    public JOVText Title = null!;
    public JOVImage Sign = null!;
    public SceneObject HighlightSelected = null!, RedDotObject = null!;

    /// <summary>The tags for new, popular, hot time, scheduled, expired and completed events.</summary>
    public SceneObject[] Tags = [];

    public override void Init() => Button.Clicked += () => Data.Center.OnClickEventTab(Data.CenterItem);

    protected override void Show(EventListScrollItemData data)
    {
        var entry = data.CenterItem;
        // A rotation of skills has no tag for its dates.
        var dates = entry.GetHotTimes().Where(static data => data.timed_event_type != TimedEventType.TET_ROTATION_SKILL)
            .Select(EventTimes.CheckDate).Distinct().ToList();
        // Completion comes first, then dates that are all in the future or all past; mixed dates
        // fall through to the entry's own tag. Numbers 1 to 3 become indexes 0 to 2. 0 and
        // anything above 3 give -1, which switches off every tag below.
        var tag = entry.IsCompleted() ? 5 : dates is [ETimeComparison.kBeforeTime] ? 3 : dates is [ETimeComparison.kAfterTime] ? 4
            : entry.tag > HotTime + 1 ? -1 : entry.tag - 1;
        foreach (var (place, mark) in Tags.Index())
            mark.ActiveSelf = place == tag;
        Title.Text = entry.title.Localize();
        Sign.Sprite = StageImplEventCenter.LoadSign(entry);
        HighlightSelected.ActiveSelf = entry.id == data.Center.CurrentId;
        RedDotObject.ActiveSelf = entry.NeedToShowRedDot();
        Button.IsDefault = data.Center.LeadsOnTo(entry);
    }
}
