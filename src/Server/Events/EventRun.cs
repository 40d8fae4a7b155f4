using Kiv.Tables.Economy.Events;
using Kiv.Tables.Economy.Quests;
using static Kiv.Protocol.TimedEventType;

namespace Kiv.Server;

/// <summary>
/// One run of an event that the calendar repeats. The date alone decides when it begins. Only comeback events begin when their player
/// returns, and days in a row when the player comes for the first time or again after a missed day.
/// </summary>
/// <param name="ZoneChange">See <see cref="Calendar.ZoneChange"/>. Without it, a new time zone would give the event a new id.</param>
public sealed record EventRun(EventPatternTable.EventPatternData Row, long Start, int Number, TimeSpan ZoneChange = default)
{
    private const int Hour = 3600, Day = 24 * Hour, SkillsAtOnce = 3;

    /// <summary>
    /// Every run has a new id, because clients never forget which ones were read. The run's quests have the ids after it.
    /// </summary>
    public int Id => (int)((Start + (long)ZoneChange.TotalSeconds) / Day) * 1000 + Row.ID * 10;

    public long End => Start + (long)Row.Days * Day;

    public TimedEventType Type => (TimedEventType)Row.Type;

    public bool IsAttendance => Type is TET_ATTEND_CUMULATIVE or TET_ATTEND_CONSECUTIVE;

    public IEnumerable<(int EventId, QuestsTable.QuestsData Quest)> Quests => Row.QuestIDs.Select((id, place) => (Id + place, QuestsTable.GetTableRow(id)!));

    public IEnumerable<int> Skills => Enumerable.Range(Math.Abs(Number) * SkillsAtOnce, Math.Min(SkillsAtOnce, Row.Skills.Length))
        .Select(place => Row.Skills[place % Row.Skills.Length]);

    /// <summary>The id of the run to which a quest with this id belongs.</summary>
    public static int RunOf(int id) => id - id % 10;

    /// <summary>The quest with this id; null if a new version of the game has dropped it.</summary>
    public static QuestsTable.QuestsData? QuestOf(int id) => QuestsTable.GetTableRow(RowOf(id)?.QuestIDs.ElementAtOrDefault(id % 10) ?? 0);

    /// <summary>The row of the event with this id; null if a new version of the game has dropped it.</summary>
    public static EventPatternTable.EventPatternData? RowOf(int id) => EventPatternTable.GetTableRow(id / 10 % 100);

    /// <summary>The events that run today for all players.</summary>
    public static IEnumerable<EventRun> All(Call call) =>
        from row in EventPatternTable.Get()!.Rows
        where call.Server.Options.HoldsEvents && !row.IsComeback && !IsStreak(row)
        let cycle = call.Calendar.Days(row.Every)
        let run = new EventRun(row, cycle.Start + (long)row.From * Day, cycle.Number, call.Calendar.ZoneChange)
        where run.IsRunning(call)
        select run;

    /// <summary>The events that begin within the next days. Events that run all the time are left out.</summary>
    public static IEnumerable<EventRun> Coming(Call call, int days) =>
        from row in EventPatternTable.Get()!.Rows
        where call.Server.Options.HoldsEvents && !row.IsComeback && row.Days < row.Every
        let cycle = call.Calendar.Days(row.Every)
        from place in Enumerable.Range(0, 2)
        let run = new EventRun(row, cycle.Start + ((long)place * row.Every + row.From) * Day, cycle.Number + place, call.Calendar.ZoneChange)
        where run.Start > call.Now && run.Start <= call.Now + (long)days * Day
        select run;

    /// <summary>
    /// The events that run for this account. Events for higher levels are included, so that clients need not ask again at each new level.
    /// </summary>
    public static IEnumerable<EventRun> For(Account account) => All(account.Call).Concat(
        from row in EventPatternTable.Get()!.Rows
        where row.IsComeback || account.Call.Server.Options.HoldsEvents && IsStreak(row)
        let progress = account.Get<EventProgress>()
        let run = row.IsComeback ? new EventRun(row, progress.CameBackAt, 0)
            : new(row, progress.CountVisit(account.Call.Calendar.Day, row.Days), 0, account.Call.Calendar.ZoneChange)
        where run.IsRunning(account.Call)
        select run).Where(run => run.Row.IsForLevel(Math.Max(account.Profile.Level, run.Row.MinLevel)));

    /// <summary>The events of this type that are within their hours now.</summary>
    public static IEnumerable<EventRun> Active(Call call, TimedEventType type) => All(call).Where(run => run.Type == type && run.IsInHours(call));

    public bool IsInHours(Call call) =>
        Row.BeginHour == Row.EndHour || (call.Calendar.LocalNow.Hour - Row.BeginHour + 24) % 24 < (Row.EndHour - Row.BeginHour + 24) % 24;

    public IEnumerable<PbTimedEventData> Describe(Call call)
    {
        if (Row.QuestIDs.Length == 0)
            return [Describe(call, Id)];
        return Quests.Select(part =>
        {
            var data = Describe(call, part.EventId);
            data.quest_id = part.Quest.ID;
            data.override_rewards.AddRange(part.Quest.GetRewards()
                .Select(reward => new PbTimedEventData.EventReward { reward_id = reward.ItemID, reward_count = reward.Count }));
            return data;
        });
    }

    /// <summary>The highest level for the client. If there is only a lowest one, this isn't 0, which would mean no limits at all.</summary>
    public int HighestLevel => Row.MaxLevel == 0 && Row.MinLevel > 0 ? int.MaxValue : Row.MaxLevel;

    private static bool IsStreak(EventPatternTable.EventPatternData row) => row.Type == (int)TET_ATTEND_CONSECUTIVE;

    private static uint SecondOfUtcDay(Call call, int hour) => (uint)((hour * Hour - (int)call.Calendar.LocalNow.Offset.TotalSeconds + Day) % Day);

    private bool IsRunning(Call call) => Start <= call.Now && call.Now < End;

    private PbTimedEventData Describe(Call call, int eventId)
    {
        var data = new PbTimedEventData
        {
            timed_event_type = Type, event_id = eventId, begin_ts = (uint)Start, end_ts = (uint)End, total_event_count = Row.RewardDays,
            pattern_id = Row.PatternID, target = HottimeTarget.HT_ALL, bubble_point_boost_rate = Row.Percent,
            enable_all_skills = Type is TET_HOTTIME_FREE_PASS or TET_ROTATION_SKILL && Row.Skills.Length == 0,
            player_level_min = Row.MinLevel, player_level_max = HighestLevel,
        };
        if (Row.BeginHour != Row.EndHour)
        {
            data.begin_sec = SecondOfUtcDay(call, Row.BeginHour);
            data.end_sec = SecondOfUtcDay(call, Row.EndHour);
        }
        (Type == TET_ROTATION_SKILL ? data.super_skills : data.free_skills).AddRange(Skills);
        return data;
    }
}
