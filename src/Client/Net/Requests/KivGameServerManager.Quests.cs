/*
 * Requests quest lists, rewards, achievements and match history, and keeps the matching models up
 * to date. Most requests pass a function that writes the reply into DataManager, while a few just
 * hand the reply to the caller. A quest notification from the server either carries progress that
 * is applied to the stored lists, or makes the client fetch those lists again through the same
 * send methods. The nested comparer decides when two quest reports count as the same.
 */
namespace Kiv.Client.Net;

// Quests and achievements, and other parts of a profile that show a player's past.
public sealed partial class KivGameServerManager
{
    /// <summary>Raised after the caller's callback, and also after a refusal.</summary>
    public event Action<SCGetQuestReward>? OnSCGetQuestReward;

    /// <summary>
    /// The handler needs the request as well as the reply, because the requested type decides which
    /// stored lists may be replaced.
    /// </summary>
    public IDisposable SendCSSCShowQuest(CSShowQuest request, Action<SCShowQuest>? onSucceed = null, Action<ErrorCode>? onFailed = null) =>
        Attempt(request, onSucceed, onFailed, reply => HandleReplyCSSCShowQuest(request, reply));

    public IDisposable SendCSSCNewbieQuestInfo(Action<SCNewbieQuestInfo>? onSucceed = null, Action<ErrorCode>? onFailed = null) =>
        Attempt(new CSNewbieQuestInfo(), onSucceed, onFailed,
            reply => DataManager.Quest.CustomData.NewbieQuestInfo.Value = NewbieQuestModel.Create(reply.quests), ShowFailure);

    public IDisposable SendCSSCNewbieQuestReward(CSNewbieQuestReward request, Action<SCNewbieQuestReward>? onSucceed = null,
        Action<ErrorCode>? onFailed = null) =>
        Attempt(request, onSucceed, onFailed, reply =>
        {
            var quests = DataManager.Quest.CustomData.NewbieQuestInfo;
            // If the quest isn't in the stored info, nothing is marked, but the rewards below are
            // still added to the inventory.
            quests.Value.GetQuest(request.slot_number, request.is_bonus)?.IsRewarded = true;
            // The quest was changed inside the stored object, so the field has to be told to
            // notify its observers.
            quests.Renotify();
            DataManager.Inventory.UpdateItems(reply.rewards);
        }, ShowFailure);

    public IDisposable SendCSUpdateQuest(CSUpdateQuest request) => Send(request);

    public IDisposable SendCSSCGetQuestReward(CSGetQuestReward request, Action<SCGetQuestReward>? onReply = null) => Ask<SCGetQuestReward>(request, reply =>
    {
        // Refusals are logged here, and the callbacks below still run, so callers have to check
        // the result themselves.
        if (reply.result != ErrorCode.EC_OK)
            Debug.LogWarning($"No reward for quest {request.quest_id}: {reply.result}");
        onReply.SafeInvoke(reply);
        OnSCGetQuestReward.SafeInvoke(reply);
    }, reply =>
    {
        DataManager.Inventory.UpdateItems(reply.rewards);
        // A reply without the rewarded field counts as rewarded. Absent gives false || true, so
        // true; an explicit false gives false || false, so false.
        DataManager.Quest.SetRewarded(request.quest_id, reply.rewarded || !reply.ShouldSerializerewarded());
    }, ShowFailure);

    public IDisposable SendCSSCGetQuestPointReward(
        CSGetQuestPointReward request, Action<SCGetQuestPointReward>? onSucceed = null, Action<ErrorCode>? onFailed = null) =>
        Attempt(request, onSucceed, onFailed, reply =>
        {
            DataManager.Inventory.UpdateItems(reply.rewards);
            var daily = DataManager.Quest.CustomData.DailyQuestContext;
            // The items have been added by now. If the stored context has no box at this index,
            // there is nothing to mark and no change to announce.
            if (daily.Value.GetSeasonQuestPointRewardsByIndex(request.reward_index) is not { } box)
                return;
            box.rewarded = true;
            daily.Announce();
        }, ShowFailure);

    public IDisposable SendRequestAchievementInfo(string loginId, Action<SCShowAchievement>? onReply = null) =>
        Ask(new CSShowAchievement { target_open_id = loginId }, onReply, reply =>
        {
            // Another player's achievements go to the caller alone. Storing them would overwrite
            // the player's own in MyAchievementData.
            if (DataManager.User.IsMe(loginId))
                HandleReplyCSSCShowAchievement(reply);
        });

    /// <summary>The server decides which reward comes next.</summary>
    public IDisposable SendCSSCGetAchievementReward(Action<SCGetAchievementReward>? onSucceed = null, Action<ErrorCode>? onFailed = null) =>
        Attempt(new CSGetAchievementReward(), onSucceed, onFailed, reply => DataManager.Inventory.UpdateItems(reply.rewards));

    public IDisposable SendCSSCLadderHistory(string openId, Action<SCLadderHistory>? onSucceed, Action<ErrorCode>? onFailed = null) =>
        Attempt(new CSLadderHistory { openid = openId }, onSucceed, onFailed);

    public IDisposable SendRequestOpenShowRoom(string openId, Action<SCOpenShowroom>? onReply) => Ask(new CSOpenShowroom { target_id = openId }, onReply);

    private static void HandleReplyCSSCShowAchievement(SCShowAchievement reply)
    {
        if (reply.result == ErrorCode.EC_OK)
            DataManager.Profiles.ServerData.MyAchievementData.Value = reply;
    }

    /// <summary>
    /// Replaces the lists that were asked for. A refused reply leaves the stored quests as they
    /// were.
    /// </summary>
    public void HandleReplyCSSCShowQuest(CSShowQuest request, SCShowQuest reply)
    {
        if (reply.result != ErrorCode.EC_OK)
            return;
        // The type is tested because a missing list is stored as an empty one. Without the test, a
        // QLT_MAIN reply that has no daily quests would wipe the stored daily list.
        if (request.type is QuestListType.QLT_ALL or QuestListType.QLT_DAILY)
            DataManager.Quest.ServerData.DailyQuestInfo.Value = reply.daily_quest ?? new PbDailyQuest();
        if (request.type is QuestListType.QLT_ALL or QuestListType.QLT_MAIN)
            DataManager.Quest.ServerData.MainQuestInfo.Value = reply.main_quest ?? new PbMainQuest();
        // Doesn't depend on the requested type, so a reply for any list can update the daily
        // total.
        if (reply.ShouldSerializedaily_total_earned_virir())
            DataManager.User.ServerData.DailyVirirEarned.Value = reply.daily_total_earned_virir;
    }

    [PacketBind(MessageType.sc_quest_notification)]
    private void OnPacketReceived(SCQuestNotification message)
    {
        // Stored before the switch, so observers also see notifications whose type has no case
        // below.
        DataManager.Quest.ServerData.QuestNotifications.Value = message;
        switch (message.type, message.is_refresh)
        {
            case (SCQuestNotification.QuestType.Normal_Quest, true):
                SendCSSCShowQuest(new CSShowQuest { type = QuestListType.QLT_ALL });
                break;
            // The message carries the progress itself. If ApplyProgress returns false, the main
            // quests are fetched again; the daily ones aren't asked for.
            case (SCQuestNotification.QuestType.Normal_Quest, false):
                if (!DataManager.Quest.ApplyProgress(message.updates))
                    SendCSSCShowQuest(new CSShowQuest { type = QuestListType.QLT_MAIN });
                break;
            // An event that began just now may be missing from the lists.
            case (SCQuestNotification.QuestType.Hottime_Quest, _) when message.is_refresh || DataManager.User.CustomData.HotTimeQuestInfo.Value.List.Count == 0:
                // Fetches the event data, then sends one request for each type in the range, with
                // both ends included. The loop relies on the numeric order of TimedEventType, so a
                // value inserted between the two ends would be requested as well.
                SendCSSCTimedEventData();
                for (var type = TimedEventType.TET_ATTEND_CUMULATIVE; type <= TimedEventType.TET_HOTTIME_QUEST; type++)
                    SendCSSCTimedEventShow(new CSTimedEventShow { timed_event_type = type });
                break;
            // Reached only if is_refresh is false and the list has at least one entry, because the
            // case above takes the rest. It has to stay below that case.
            case (SCQuestNotification.QuestType.Hottime_Quest, _):
                DataManager.User.CustomData.HotTimeQuestInfo.Value.ApplyProgress(message.updates);
                TimedEventUpdated.SafeInvoke();
                break;
        }
    }

    [PacketBind(MessageType.sc_achievement_notification)]
    private void OnPacketReceived(SCAchievementNotification message) => DataManager.Profiles.UpdateAchievedTrophyList(message);

    /// <summary>
    /// Two reports are equal if they have the same type and conditions. So a screen reports each visit once, even if several quests count it.
    /// </summary>
    public sealed class CSUpdateQuestEqualityComparer : IEqualityComparer<CSUpdateQuest>
    {
        public static readonly CSUpdateQuestEqualityComparer Default = new();

        public bool Equals(CSUpdateQuest? x, CSUpdateQuest? y) => KeyOf(x) == KeyOf(y);

        /// <summary>
        /// Equal reports have the same quest_type, so they get the same hash, as a comparer must
        /// ensure. Reports that differ only in their conditions share a hash too, and Equals tells
        /// them apart.
        /// </summary>
        public int GetHashCode(CSUpdateQuest obj) => obj.quest_type;

        /// <summary>
        /// A condition that isn't set becomes null, which differs from one set to 0. Type 5 without
        /// conditions gives (5, null, null), and type 5 with cond1 = 0 gives (5, 0, null).
        /// </summary>
        private static (int?, int?, int?) KeyOf(CSUpdateQuest? update) =>
            (update?.quest_type, update?.ShouldSerializecond1() == true ? update.cond1 : null, update?.ShouldSerializecond2() == true ? update.cond2 : null);
    }
}
