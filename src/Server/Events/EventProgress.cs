/*
 * Records how far an account has come in its events and what it has claimed, under ids that
 * EventRun derives from the date, the row and the quest's place. Show and Claim use Describe,
 * which for attendance runs calls Attend and so counts today before anything is reported or
 * claimed. ClaimDays and ClaimQuest mark the entry, then Claim hands out the rewards. At login,
 * NoticeReturn may start comeback events, and SendUnclaimed mails what ended runs still owe.
 * EventRun.For calls CountVisit, so even listing an account's events can change its days in a row.
 */
using Kiv.Tables.Economy.Events;
using Kiv.Tables.Economy.Quests;
using Kiv.Tables.Economy.Rewards;
using static Kiv.Protocol.TimedEventType;

namespace Kiv.Server;

/// <summary>An account's progress in attendance events, login gifts and hot-time quests.</summary>
[Stored("events")]
public sealed class EventProgress
{
    /// <summary>
    /// The limit for ByEventId. Every run brings new ids, so without it the stored entries would
    /// grow forever.
    /// </summary>
    private const int EventsKept = 400;

    /// <summary>The start of the day on which the player returned after a long absence.</summary>
    public long CameBackAt { get; set; }

    /// <summary>The numbers of the first and the latest of the days on which the player has come without missing one.</summary>
    public int FirstInRow { get; set; }

    /// <summary>
    /// Null until CountVisit has counted a first day.
    /// </summary>
    public int? LastInRow { get; set; }

    /// <summary>
    /// Attendance uses the run's id, quests that id plus their place in the row. For example,
    /// 20001234 is the quest at place 4 of run 20001230, which belongs to row 23.
    /// </summary>
    public Dictionary<int, Entry> ByEventId { get; set; } = [];

    /// <summary>
    /// Leaves out quests whose run is outside its hours now.
    /// </summary>
    internal static IEnumerable<(int EventId, QuestsTable.QuestsData Quest)> OpenQuests(Account account) =>
        EventRun.Active(account.Call, TET_HOTTIME_QUEST).SelectMany(run => run.Quests);

    internal Entry Of(int eventId)
    {
        if (ByEventId.TryGetValue(eventId, out var entry))
            return entry;
        // Ids grow by 1000 per day, so the one furthest from the new id is normally the oldest.
        // With 20001230 coming in, 19500230 goes before 20000230. Measuring the distance also
        // drops ids from a date far in the future, which removing the smallest would keep.
        if (ByEventId.Count >= EventsKept)
            ByEventId.Remove(ByEventId.Keys.MaxBy(id => Math.Abs(id - eventId)));
        return ByEventId[eventId] = new();
    }

    /// <summary>
    /// Returns when the player's days in a row began. They begin today after a missed day, and also after the last gift, so that each day has
    /// one.
    /// </summary>
    internal long CountVisit(Period today, int length)
    {
        if (!today.IsCurrent(LastInRow))
        {
            // With a length of 7 and a first day of 100, day 106 is still the seventh in the row,
            // and day 107 starts a new one because 107 - 100 reaches 7. A null LastInRow makes the
            // first comparison true, so a first visit starts a row as well.
            if (today.Number - LastInRow != 1 || today.Number - FirstInRow >= length)
                FirstInRow = today.Number;
            LastInRow = today.Number;
        }
        return today.Start - (today.Number - FirstInRow) * (today.End - today.Start);
    }

    [Listener]
    private static void NoticeReturn(Call call, LoggedIn login)
    {
        // Relies on LastSeenAt still holding the previous visit. It is 0 for a player without one,
        // who must not count as returning. For comeback rows, Every is the number of days of
        // absence that is needed.
        var away = TimeSpan.FromSeconds(call.Now - login.Account.Profile.LastSeenAt);
        if (call.Server.Options.HoldsEvents && login.Account.Profile.LastSeenAt > 0
            && EventPatternTable.Get()!.Rows.Any(row => row.IsComeback && away.TotalDays >= row.Every))
            login.Account.Get<EventProgress>().CameBackAt = call.Calendar.Day.Start;
    }

    /// <summary>
    /// When a calendar or a challenge has ended, the player gets the rewards that were due but not claimed by mail, also if it was for a higher
    /// level.
    /// </summary>
    [Listener]
    private static void SendUnclaimed(Call call, LoggedIn login)
    {
        // Collected before the loop, so that ids can be checked against it quickly. Entries of
        // quests are compared by the run that they belong to.
        var running = EventRun.For(login.Account).Select(static run => run.Id).ToHashSet();
        var unclaimed = new List<(string Reason, ItemCount Reward)>();
        foreach (var (id, entry) in login.Account.Get<EventProgress>().ByEventId)
        {
            if (running.Contains(EventRun.RunOf(id)) || EventRun.RowOf(id) is not { } row)
                continue;
            if (row.RewardDays > 0)
            {
                // With a count of 5 and positions 0, 1 and 3 claimed, 2 and 4 are due. Take marks
                // them as claimed, so the next login doesn't send them again.
                var due = Enumerable.Range(0, Math.Min(entry.Count, row.RewardDays)).Except(entry.Claimed).ToList();
                unclaimed.AddRange(Take(row, entry, due).Select(static reward => ("EVENT:TITLE_MONTH", reward)));
            }
            else if (row.Type == (int)TET_HOTTIME_QUEST && entry.Claimed.Count == 0 && EventRun.QuestOf(id) is { } quest && entry.Count >= quest.Count)
            {
                entry.Claimed.Add(0);
                unclaimed.AddRange(quest.GetRewards().Select(reward => (row.Title, reward)));
            }
        }
        // One mail per reason, even if several events ended since the last login.
        foreach (var same in unclaimed.GroupBy(static due => due.Reason, static due => due.Reward).ToList())
            login.Account.SendUnclaimed(same, same.Key);
    }

    [Handler]
    private static SCTimedEventData List(Call call, CSTimedEventData request)
    {
        var reply = new SCTimedEventData { now_ts = call.Now, next_refresh_ts = call.Calendar.Day.End };
        foreach (var run in EventRun.For(call.Me).Where(run => run.Row.Type != 0))
            (run.IsAttendance ? reply.attend_event_datas : run.Type == TET_ROTATION_SKILL ? reply.rotation_skill_datas : reply.hottime_event_datas)
                .AddRange(run.Describe(call));
        // Needs the loop above to have added the data of the attendance runs, since Find must
        // succeed. The first item that a run describes has the run's own id.
        foreach (var run in EventRun.For(call.Me).Where(static run => run.IsAttendance))
            reply.attend_event_datas.Find(data => data.event_id == run.Id)!.override_rewards.AddRange(ReplaceOwned(call.Me, run));
        return reply;
    }

    [Handler]
    private static SCTimedEventShow Show(Call call, CSTimedEventShow request)
    {
        var reply = new SCTimedEventShow();
        reply.event_reward_infos.AddRange(EventRun.For(call.Me).Where(run => run.Type == request.timed_event_type).SelectMany(run => Describe(call.Me, run)));
        return reply;
    }

    [Handler]
    private static SCTimedEventReward Claim(Call call, CSTimedEventReward request)
    {
        // If nothing matches, the pair holds nulls and the check below refuses the claim. That
        // check also tests the level again, because EventRun.For includes events for higher
        // levels.
        var (run, info) = EventRun.For(call.Me).Where(run => run.Type == request.timed_event_type)
            .SelectMany(run => Describe(call.Me, run).Select(info => (run, info))).FirstOrDefault(found => found.info.event_id == request.event_id);
        Refusal.If(run?.Row.IsForLevel(call.Me.Profile.Level) != true, EC_EVENT_NOT_ACTIVE);
        var entry = call.Me.Get<EventProgress>().Of(info.event_id);
        var rewards = run.IsAttendance ? ClaimDays(run, entry, info, request) : ClaimQuest(entry, info);
        // Described anew, because info still shows the state before the claim.
        var reply = new SCTimedEventReward { event_reward_info = Describe(call.Me, run).First(other => other.event_id == info.event_id) };
        reply.rewards.AddRange(call.Me.Reward(rewards));
        return reply;
    }

    private static List<ItemCount> ClaimDays(EventRun run, Entry entry, PbTimedEventInfo info, CSTimedEventReward request)
    {
        // Without a reward index in the request, all open days are claimed at once; with one, just
        // that day.
        var due = Enumerable.Range(0, info.available_rewards.Count)
            .Where(day => info.available_rewards[day] && (!request.ShouldSerializereward_index() || day == request.reward_index)).ToList();
        Refusal.If(due.Count == 0, EC_EVENT_NOT_REWARD);
        return Take(run.Row, entry, due);
    }

    private static List<ItemCount> Take(EventPatternTable.EventPatternData row, Entry entry, List<int> due)
    {
        var days = RewardPatternAttendanceTable.Get()!.GetDays(row.PatternID, row.RewardDays);
        entry.Claimed.AddRange(due);
        // Days without an item count as claimed but give nothing.
        return [.. due.Where(day => days[day].ItemID != 0).Select(day => new ItemCount(days[day].ItemID, days[day].Count))];
    }

    /// <summary>The coins that the player gets in place of things that they already own.</summary>
    private static IEnumerable<PbTimedEventData.EventReward> ReplaceOwned(Account account, EventRun run) =>
        from day in RewardPatternAttendanceTable.Get()!.GetDays(run.Row.PatternID, run.Row.RewardDays).Index()
        where !account.Get<EventProgress>().Of(run.Id).Claimed.Contains(day.Index)
        let gift = new ItemCount(day.Item.ItemID, day.Item.Count)
        let other = account.Inventory.Replace(gift)
        where other != gift
        select new PbTimedEventData.EventReward { reward_index = day.Index, reward_id = other.ItemID, reward_count = other.Count };

    private static List<ItemCount> ClaimQuest(Entry entry, PbTimedEventInfo info)
    {
        // Uses the count from info and not from the entry, as a login gift is complete during its
        // hours without any stored count.
        Refusal.If(info.is_reward_done || info.count < info.quest_info.goal_count, EC_EVENT_NOT_REWARD);
        entry.Claimed.Add(0);
        return QuestsTable.GetTableRow(info.quest_info.quest_id)!.GetRewards();
    }

    /// <summary>
    /// For quests this only reads, so no entry is made for a quest without progress. For attendance
    /// it changes the entry through Attend.
    /// </summary>
    private static IEnumerable<PbTimedEventInfo> Describe(Account account, EventRun run) => run.IsAttendance ? [Attend(account, run)] :
        from part in run.Quests
        let entry = account.Get<EventProgress>().ByEventId.GetValueOrDefault(part.EventId)
        select new PbTimedEventInfo
        {
            timed_event_type = run.Type, event_id = part.EventId,
            count = run.Type == TET_HOTTIME_LOGIN && run.IsInHours(account.Call) ? 1 : entry?.Count ?? 0,
            is_reward_done = entry?.Claimed.Count > 0, quest_info = new() { quest_id = part.Quest.ID, goal_count = part.Quest.Count },
        };

    /// <summary>Counts today as attended.</summary>
    private static PbTimedEventInfo Attend(Account account, EventRun run)
    {
        var (progress, today) = (account.Get<EventProgress>(), account.Call.Calendar.Day.Number);
        var entry = progress.Of(run.Id);
        if (!entry.Days.Contains(today))
            entry.Days.Add(today);
        // Cumulative events count the days attended: 100, 103 and 104 make 3. Consecutive ones
        // count from the first to the latest day in a row: 100 to 104 make 5. The latter relies on
        // LastInRow, which CountVisit sets when EventRun.For builds such a run.
        entry.Count = Math.Min(run.Row.RewardDays,
            run.Type == TET_ATTEND_CUMULATIVE ? entry.Days.Count : progress.LastInRow!.Value - progress.FirstInRow + 1);
        var info = new PbTimedEventInfo
        {
            timed_event_type = run.Type, event_id = run.Id, count = entry.Count, today_index = entry.Count - 1, target_days = run.Row.RewardDays,
            is_reward_done = entry.Claimed.Count >= run.Row.RewardDays,
            target_user = run.Row.IsComeback ? EventTargetUser.ETU_COMEBACK : EventTargetUser.ETU_ALL,
        };
        // The list is as long as the count, so rewards of later days can't be claimed yet.
        info.available_rewards.AddRange(Enumerable.Range(0, entry.Count).Select(day => !entry.Claimed.Contains(day)));
        return info;
    }

    /// <summary>
    /// For attendance, Count is worked out again by Attend and Claimed holds day positions. For a
    /// quest, Claimed holds a single 0 once its reward is taken.
    /// </summary>
    public sealed class Entry
    {
        public int Count { get; set; }

        /// <summary>The numbers of the days attended.</summary>
        public List<int> Days { get; set; } = [];

        /// <summary>The positions of the rewards that the player has claimed.</summary>
        public List<int> Claimed { get; set; } = [];
    }
}
