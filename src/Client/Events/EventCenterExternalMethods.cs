/*
 * Judges entries of the event center from their content, the player's event data and the server's
 * clock. GetEventType comes first: its kind decides which event ids MakeAllQuestIDs returns, and
 * MakeTimeEventInfos uses these to find the player's progress. IsCompleted, CanShowNow, HasReward
 * and the red dot build on that progress. Nothing is cached here, so results follow changes in
 * DataManager.
 */
using static Kiv.Protocol.TimedEventType;
using Entry = Kiv.Protocol.SCEventCenterData.EventCenter;

namespace Kiv.Client.Events;

public enum EEventType { kError = -1, kBoosterAndFreePass = 1, kQuest, kLogin, kText, kImage, kAttendance }

/// <summary>Finds the kind of an event center's tab, and the player's progress in its event.</summary>
public static class EventCenterExternalMethods
{
    private static UserData.CustomDataDef User => DataManager.User.CustomData;

    /// <summary>
    /// The first match wins, so an entry with both a quest and images is a quest. Empty lists don't
    /// count as content.
    /// </summary>
    public static EEventType GetEventType(this Entry entry) => entry switch
    {
        { content_quest: not null } => EEventType.kQuest,
        { content_attendance.Count: > 0 } => EEventType.kAttendance,
        { content_images.Count: > 0 } => EEventType.kImage,
        { content_text: not null } => EEventType.kText,
        { content_event.event_type: TET_HOTTIME_LOGIN } => EEventType.kLogin,
        { content_event.event_type: >= TET_HOTTIME_BOOST and <= TET_HOTTIME_BUBBLE_POINT_BOOST } => EEventType.kBoosterAndFreePass,
        _ => EEventType.kError,
    };

    public static List<long> MakeAllQuestIDs(this Entry entry) => entry.GetEventType() switch
    {
        EEventType.kQuest => entry.content_quest.event_ids,
        EEventType.kLogin => [entry.content_event.event_id],
        EEventType.kAttendance => entry.content_attendance.ConvertAll(content => content.event_id),
        _ => [],
    };

    /// <summary>
    /// Searches the infos of every event type and matches by id alone. An entry of text or images
    /// has no ids and gets an empty list.
    /// </summary>
    public static List<PbTimedEventInfo> MakeTimeEventInfos(this Entry entry) =>
    [
        .. Enum.GetValues<TimedEventType>().SelectMany(type => User.GetHotTimeInfo(type)?.List ?? [])
            .Where(info => entry.MakeAllQuestIDs().Contains(info.event_id)),
    ];

    /// <summary>
    /// The hot times or the skill rotation of the entry, the earliest first. Events of different types can have the same id.
    /// </summary>
    public static List<PbTimedEventData> GetHotTimes(this Entry entry)
    {
        var type = entry.content_quest != null ? TET_HOTTIME_QUEST : entry.content_event?.event_type;
        var ids = entry.content_quest?.event_ids ?? [entry.content_event?.event_id ?? 0];
        var events = type == TET_ROTATION_SKILL ? User.RotationSkillData.Value.List
            : User.HotTimeData.Value.List.Where(data => data.timed_event_type == type);
        return [.. events.Where(data => ids.Contains(data.event_id))
            .OrderBy(static data => data.begin_ts).ThenBy(static data => data.begin_sec).ThenBy(static data => data.event_id)];
    }

    /// <summary>
    /// TrueForAll holds for an empty list, so a quest without progress data counts as completed and
    /// gets no red dot.
    /// </summary>
    public static bool IsCompleted(this Entry entry) =>
        entry.GetEventType() is EEventType.kQuest or EEventType.kLogin or EEventType.kAttendance
            && entry.MakeTimeEventInfos().TrueForAll(info => info.is_reward_done);

    /// <summary>
    /// An is_shown that the server left unset counts as shown, and both time limits are inclusive.
    /// A player_level_max of 0 turns off the level check. Quests and logins need at least one
    /// progress info.
    /// </summary>
    public static bool CanShowNow(this Entry entry) =>
        entry.category != EventCenterCategory.ECC_PRIVATE_EVENT && (entry.is_shown || !entry.ShouldSerializeis_shown())
        && ServerTime.UtcNow.ToTimestamp() is var now && entry.show_start_ts <= now && now <= entry.show_end_ts
        && (entry.player_level_max == 0 || DataManager.User.ServerData.Level >= entry.player_level_min)
        && (entry.GetEventType() is not (EEventType.kQuest or EEventType.kLogin) || entry.MakeTimeEventInfos().Count > 0);

    /// <summary>True if the player hasn't read the entry yet or can claim a reward.</summary>
    public static bool NeedToShowRedDot(this Entry entry) =>
        !entry.IsCompleted() && (!Host.Current.Preferences.Has(ReadKey(entry)) || entry.HasReward());

    /// <summary>
    /// A login needs a count of 1, other events the quest's goal, for example 5 of 5. Without
    /// quest_info the goal is null and the comparison is false.
    /// </summary>
    public static bool HasReward(this Entry entry) => entry.MakeTimeEventInfos()
        .Exists(info => !info.is_reward_done && (info.available_rewards.Contains(true)
            || info.count >= (info.timed_event_type == TET_HOTTIME_LOGIN ? 1 : info.quest_info?.goal_count)));

    public static void MarkAsRead(this Entry entry) => QuestScreens.Remember(ReadKey(entry), 0);

    /// <summary>The text in the player's language. Empty if the server sent none for that language.</summary>
    public static string Localize(this List<PbLanguageText> texts) => texts.Find(text => text.language_type == I18N.ToServerType(I18N.Locale))?.text ?? "";

    /// <summary>
    /// The login hash keeps the read marks of several accounts on one device apart.
    /// </summary>
    private static string ReadKey(Entry entry) => $"EventRead_{entry.id}_{DataManager.User.LoginIDHash}";
}
