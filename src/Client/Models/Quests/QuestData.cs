using Kiv.Client.Widgets;
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Quests;

namespace Kiv.Client.Models;

/// <summary>Daily quests, the quests of the level guide and of new players, and progress notifications that wait to be shown.</summary>
public static class QuestData
{
    public sealed class ServerDataDef : ServerDataBase
    {
        public readonly DataField<PbDailyQuest> DailyQuestInfo = new(Manager.Callbacks.UpdateDailyQuests, true);
        public readonly DataField<PbMainQuest> MainQuestInfo = new(Manager.Callbacks.UpdateMainQuests, true);
        public readonly DataField<SCQuestNotification> QuestNotifications = new(Manager.Callbacks.UpdateNotification, true);
    }

    public sealed class CustomDataDef : CustomDataBase
    {
        public readonly DataField<DailyQuestModel> DailyQuestContext = new();
        public readonly DataField<MainQuestModel> MainQuestContext = new();

        /// <summary>Changes inside this object don't notify anyone. The lobby shows the notifications and removes them.</summary>
        public readonly DataField<QuestNotificationModel> UnifiedQuestNotificationContext = new();
        public readonly DataField<NewbieQuestModel> NewbieQuestInfo = new();

        public int AvailableMainQuestRewardCount => MainQuestContext.Value.AvailableRewardCount;
        public int AvailableDailyQuestRewardCount => DailyQuestContext.Value.AvailableRewardCount;
        public int AvailableRewardCount => AvailableMainQuestRewardCount + AvailableDailyQuestRewardCount;
        public int AvailableSeasonQuestRewardCount => DailyQuestContext.Value.AvailablePointRewardCount;
    }

    public sealed class Manager : DataManagerImplBase<ServerDataDef, CustomDataDef>
    {
        private const string TagPrefix = "BUBBLEPASS_QUEST_";

        private PbDailyQuest Daily => CustomData.DailyQuestContext.Value.Info;

        public string MakeNewTagKey(int questId, long nextRefreshTs) => $"{TagPrefix}{questId}_{nextRefreshTs}";

        public void AddNewTag(int questId, long nextRefreshTs) => StoredTag.Add(MakeNewTagKey(questId, nextRefreshTs));

        public void RemoveNewTag(int questId, long nextRefreshTs) => StoredTag.MarkSeen(MakeNewTagKey(questId, nextRefreshTs));

        /// <summary>Sets the "new" tag of each daily quest that has a reward for the player to take.</summary>
        public void RefreshDailyQuestNewTagInfo()
        {
            foreach (var quest in Daily.daily_quests)
            {
                if (!quest.completed)
                    PlayerPreferences.Remove(MakeNewTagKey(quest.quest_id, Daily.next_refresh_ts));
                else if (!quest.rewarded && (!quest.is_premium_quest || DataManager.BubblePass.HasPremium))
                    AddNewTag(quest.quest_id, Daily.next_refresh_ts);
            }
        }

        public bool IsShowDailyQuestNewTag()
        {
            RefreshDailyQuestNewTagInfo();
            return Daily.daily_quests.Exists(quest => !quest.rewarded && StoredTag.IsUnseen(MakeNewTagKey(quest.quest_id, Daily.next_refresh_ts)));
        }

        /// <summary>Returns false when none of the lists contains one of the quests. The lists are then out of date.</summary>
        public bool ApplyProgress(IEnumerable<SCQuestNotification.Update> updates)
        {
            var (daily, main) = (CustomData.DailyQuestContext.Value, CustomData.MainQuestContext.Value);
            var (hasDailyChanged, hasMainChanged, areAllKnown) = (false, false, true);
            foreach (var update in updates)
            {
                if (daily.TryApply(update))
                    hasDailyChanged = true;
                else if (main.TryApply(update))
                    hasMainChanged = true;
                else if (CustomData.NewbieQuestInfo.Value.TryApply(update))
                    CustomData.NewbieQuestInfo.Renotify();
                else
                    areAllKnown = false;
            }
            if (hasDailyChanged)
                CustomData.DailyQuestContext.Announce();
            if (hasMainChanged)
                CustomData.MainQuestContext.Announce();
            return areAllKnown;
        }

        /// <summary>A rewarded daily quest also adds a point for the season.</summary>
        public void SetRewarded(int questId, bool isRewarded)
        {
            if (CustomData.DailyQuestContext.Value.TrySetRewarded(questId, isRewarded))
            {
                Daily.season_point++;
                CustomData.DailyQuestContext.Announce();
            }
            else if (CustomData.MainQuestContext.Value.TrySetRewarded(questId, isRewarded))
                CustomData.MainQuestContext.Announce();
        }

        internal static class Callbacks
        {
            private static CustomDataDef Held => DataManager.Quest.CustomData;

            public static void UpdateDailyQuests(PbDailyQuest quests)
            {
                PlayerPreferences.RemoveAll(TagPrefix,
                    key => long.TryParse(key.AsSpan(key.LastIndexOf('_') + 1), out var periodEnd) && periodEnd < quests.next_refresh_ts);
                // When a new day has begun, the progress that the quests made on the day before is no longer news.
                var news = Held.UnifiedQuestNotificationContext.Value.Notifications;
                foreach (var id in Held.DailyQuestContext.Value.DailyQuestsByQuestID.Keys)
                    if (news.GetValueOrDefault(id)?.ProceedCount > (quests.daily_quests.Find(quest => quest.quest_id == id)?.counter ?? 0))
                        news.Remove(id);
                Held.DailyQuestContext.Value = DailyQuestModel.Create(quests);
                DataManager.Quest.RefreshDailyQuestNewTagInfo();
            }

            public static void UpdateMainQuests(PbMainQuest quests) => Held.MainQuestContext.Value = MainQuestModel.Create(quests);

            public static void UpdateNotification(SCQuestNotification push)
            {
                // The first steps and the quests of events count from the first level on, but the player can't open them all yet.
                if (push.type == SCQuestNotification.QuestType.Hottime_Quest && !EUnlockIdForContents.kEventCenter.IsUnlock())
                    return;
                foreach (var update in push.updates)
                    if (!Held.NewbieQuestInfo.Value.IsLocked(update.quest_id))
                        Held.UnifiedQuestNotificationContext.Value.Notifications[update.quest_id] = new(update.quest_id, update.count, update.goal_count);
            }
        }
    }
}

public sealed class QuestNotificationModel
{
    /// <summary>The latest notification of each quest.</summary>
    public Dictionary<int, QuestNotificationEntry> Notifications { get; } = [];
}

public sealed record QuestNotificationEntry(int QuestID, int ProceedCount, int GoalCount)
{
    public bool IsMainQuest => QuestsTable.IsMainQuest(QuestID);
}
