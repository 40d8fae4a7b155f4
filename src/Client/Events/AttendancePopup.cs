/*
 * Draws an attendance calendar from the state passed to Show, then asks the server for newer event
 * data and draws again. Fill does all the drawing: it lays the event's own rewards over those of
 * the reward pattern and remembers the state in _shown. A claim sends a request, and its reply
 * brings the state for the next Fill. Show subscribes to TimedEventUpdated and Unload
 * unsubscribes, so each opening has to end in Unload. The scroll items get one data object per day
 * and call back through its GetReward.
 */
using Kiv.Client.Widgets;
using Kiv.Tables.Economy.Rewards;
using Kiv.Tables.Items;

namespace Kiv.Client.Events;

/// <summary>
/// The calendar of an attendance event. The player claims each day's reward separately; a returning player claims all with one button.
/// </summary>
internal sealed class AttendancePopup(PbTimedEventData data, bool isComeback, Action onClosed)
    : PopupImpl<AllowBackBtn>(isComeback ? UISlotType.kAttendanceForReturnedUserPopup : UISlotType.kAttendance)
{
    /// <summary>
    /// The state that was drawn last. FollowDay compares against it, and the reply with newer event
    /// data is drawn with it.
    /// </summary>
    private PbTimedEventInfo _shown = new();

    private ProxyDataAttendance View => (ProxyDataAttendance)ProxyRef!;

    private bool IsCumulative => data.timed_event_type == TimedEventType.TET_ATTEND_CUMULATIVE;

    public void Show(PbTimedEventInfo info)
    {
        var view = Open<ProxyDataAttendance>();
        view.TextTitle.Value = isComeback ? I18N.Get("ATTENDANCE:WORD_WELCOME_BACK")
            : I18N.Format("ATTENDANCE:WORD_EVENT_TITLE", data.total_event_count);
        view.IsStreak.Value = !IsCumulative;
        // The days in a row begin with the player's own visit.
        view.TextEventPeriod.Value = IsCumulative ? EventTimes.Period(data.begin_ts, data.end_ts) : "";
        view.TextDescription1.Value = I18N.Get(IsCumulative ? "ATTENDANCE:MSG_CUMULATIVE_ATT_DESCRIPTION" : "ATTENDANCE:MSG_CONSECUTIVE_ATT_DESCRIPTION");
        view.TextDescription2.Value = I18N.Format("ATTENDANCE:MSG_RENEW_STANDARD_TIME", DateTimeUtility.GetDailyResetTime());
        view.BtnClose.Value = Unload;
        view.ReceiveRewardButton.Value = () => GetReward(null);
        view.ActiveReceiveReward.Value = isComeback;
        Fill(info);
        // Subscribed only after the first Fill, so that FollowDay compares with the state on
        // screen and not with the empty initial one.
        KivGameServerManager.Instance.TimedEventUpdated += FollowDay;
        // The player may have bought one of the gifts since the login, and gets something else in its place.
        KivGameServerManager.Instance.SendCSSCTimedEventData(reply =>
        {
            // The popup may be closed before the reply comes, and then there is no view to fill.
            // If the reply doesn't contain this event, the calendar stays as it was drawn.
            if (!IsShowing || reply.attend_event_datas.Find(other => other.event_id == data.event_id) is not { } newer)
                return;
            data = newer;
            Fill(_shown);
        });
    }

    public override void Unload()
    {
        // Without this, the manager would keep calling FollowDay on a closed popup, and would hold
        // on to it.
        KivGameServerManager.Instance.TimedEventUpdated -= FollowDay;
        SharedTooltip.CloseTooltip();
        base.Unload();
        onClosed();
    }

    /// <summary>When a new day begins while the popup is open, shows that day's reward.</summary>
    private void FollowDay()
    {
        var newer = DataManager.User.CustomData.GetHotTimeInfo(data.timed_event_type)?.List.Find(info => info.event_id == data.event_id);
        // The list grows by one entry per day reached, while a claim only changes an entry, so a
        // longer list means a new day. If the event is no longer found, the comparison with null
        // is false and nothing is redrawn.
        if (newer?.available_rewards.Count > _shown.available_rewards.Count)
            Fill(newer);
    }

    private void Fill(PbTimedEventInfo info)
    {
        _shown = info;
        // A returning player's calendar is as long as the target days in the player's state;
        // otherwise the event sets the length.
        var days = RewardPatternAttendanceTable.Get()!.GetDays(data.pattern_id, isComeback ? info.target_days : data.total_event_count);
        // Overrides that point outside the calendar are skipped, because the index is used on the
        // array directly.
        foreach (var other in data.override_rewards.Where(other => other.reward_index >= 0 && other.reward_index < days.Length))
        {
            // The flag is optional in the message. When the server didn't set it, the day keeps
            // the mark from the pattern table.
            var isSpecial = other.ShouldSerializeis_special() ? other.is_special : days[other.reward_index].IsSpecial;
            days[other.reward_index] = new(other.reward_id, other.reward_count, isSpecial);
        }
        // The server's index wins if it was sent. Otherwise a cumulative event takes the last day
        // reached, so 3 entries give index 2 and none give -1, and a streak counts the whole days
        // since the event began.
        var today = info.ShouldSerializetoday_index() ? info.today_index
            : IsCumulative ? info.available_rewards.Count - 1 : ServerTime.Since(data.begin_ts).Days;
        // An entry exists for each day reached, and is true while its reward is unclaimed. With
        // [false, true] in a calendar of 7 days, day 0 is complete, day 1 can be claimed and days
        // 2 to 6 are not yet reached.
        View.ItemList.Redraw(days.Select((reward, day) => new AttendanceScrollItemData
        {
            Index = day, Reward = reward, IsToday = !isComeback && day == today, IsNotYet = day >= info.available_rewards.Count,
            IsAvailable = info.available_rewards.ElementAtOrDefault(day), GetReward = isComeback ? null : () => GetReward(day),
        }));
        View.ReceiveRewardButton.Enable = info.available_rewards.Contains(true);
        // Scrolls to the latest day that can be claimed, or else to today. Clamping turns a today
        // of -1 into 0, and the inner Max keeps the range valid for an empty calendar.
        View.ItemList.JumpDataIndex(info.available_rewards.LastIndexOf(true) is >= 0 and var due ? due
            : Math.Clamp(today, 0, Math.Max(0, days.Length - 1)), true);
    }

    /// <summary>Claims a reward. After the last one, the calendar closes together with the reward.</summary>
    /// <param name="day">The day whose reward is claimed; null claims all rewards that are due.</param>
    private void GetReward(int? day)
    {
        // The index is set only for a single day. Left unset, it makes the request a claim for
        // everything that is due.
        var request = new CSTimedEventReward { timed_event_type = data.timed_event_type, event_id = data.event_id };
        if (day != null)
            request.reward_index = day.Value;
        KivGameServerManager.Instance.SendCSSCTimedEventReward(request, reply =>
        {
            // CloseIfOpen is passed on only when no entry is true any more. A returning player's
            // calendar gets null and stays open.
            QuestScreens.ShowReceived(reply.rewards, isComeback || reply.event_reward_info.available_rewards.Contains(true) ? null : CloseIfOpen);
            if (IsShowing)
                Fill(reply.event_reward_info);
        });
    }
}

public sealed class ProxyDataAttendance : ProxyData
{
    public readonly StringField TextTitle = new(), TextEventPeriod = new(), TextDescription1 = new(), TextDescription2 = new();
    public readonly ButtonField BtnClose = new(), ReceiveRewardButton = new();
    public readonly BoolField ActiveReceiveReward = new(), IsStreak = new();
    public readonly ItemDataListField ItemList = new();
}

public sealed class AttendanceScrollItemData : JOVScrollItemData
{
    public int Index { get; init; }

    public override object? Subject => Index;

    public AttendanceReward Reward { get; init; }

    public bool IsToday { get; init; }

    /// <summary>
    /// Tells a future day from a claimed one, since IsAvailable is false for both.
    /// </summary>
    public bool IsNotYet { get; init; }

    public bool IsAvailable { get; init; }

    /// <summary>Claims the day's reward. If this is null, the day has neither a button nor the name of its reward.</summary>
    public Action? GetReward { get; init; }
}

public sealed class AttendanceScrollItem : JOVScrollItem<AttendanceScrollItemData>
{
    public SceneObject Special = null!, TagComplete = null!, TagToday = null!, Backlight = null!;
    public JOVText Title = null!, ItemName = null!;
    public RewardIcon Icon = null!;
    public JOVButton GetReward = null!;
    public JOVButtonEx Day = null!;

    public override void Init()
    {
        // The handlers read Data when they fire, not now, so they act on the day that the item
        // holds at that moment and Show needn't attach them again.
        GetReward.Clicked += () => Data.GetReward.SafeInvoke();
        Day.OnPointerHoldHandler = () => SharedTooltip.OpenItemTooltip(Data.Reward.ItemID, Data.Reward.Count);
        Day.OnPointerReleaseHandler = SharedTooltip.CloseTooltip;
    }

    protected override void Show(AttendanceScrollItemData day)
    {
        var item = ItemTable.GetTableRow(day.Reward.ItemID);
        Title.Text = I18N.Format("ATTENDANCE:WORD_NTH_DAY", day.Index + 1);
        ItemName.Text = day.GetReward == null ? "" : DataTableWrapper.NameOf(item);
        Special.ActiveSelf = day.Reward.IsSpecial;
        TagToday.ActiveSelf = day.IsToday;
        Backlight.ActiveSelf = day.IsAvailable;
        // Reached but no longer claimable means that the reward was taken.
        TagComplete.ActiveSelf = !day.IsNotYet && !day.IsAvailable;
        GetReward.Object.ActiveSelf = day is { IsAvailable: true, GetReward: not null };
        // The assignment is also the condition: without a table row for the item, the icon is
        // hidden and not drawn.
        if (Icon.Object.ActiveSelf = item != null)
            Icon.Show(day.Reward.ItemID, day.Reward.Count);
    }
}
