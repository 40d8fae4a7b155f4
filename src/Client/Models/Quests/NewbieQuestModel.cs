/*
 * Pairs the server's flat list of quests into slots and answers which of them the player can open,
 * has read or can claim. Create builds the slots, and QuestsOf flattens them again for the queries
 * that look at quests. Whether a slot is open follows from the server clock at each call, while
 * read marks lie in the device store. TryApply changes the quest objects in place, so its caller
 * has to notify listeners, as QuestData does with Renotify.
 */
using Kiv.Client.Widgets;
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Quests;

namespace Kiv.Client.Models;

/// <summary>
/// The quests of a new player's first days. The slots open one after another, and each has a quest and sometimes a bonus quest.
/// </summary>
public sealed class NewbieQuestModel
{
    public List<StSlotInfo> SlotInfos { get; init; } = [];

    public IEnumerable<NewbieQuestInfo> AllQuests => QuestsOf(SlotInfos);

    /// <summary>
    /// Joins main and bonus quests by slot number. A bonus quest without a main quest in its slot
    /// is dropped, and if a slot has several, the first one counts.
    /// </summary>
    public static NewbieQuestModel Create(IReadOnlyList<SCNewbieQuestInfo.NewbieQuestInfo> quests) => new()
    {
        SlotInfos =
        [
            .. from quest in quests
               where !quest.is_bonus
               let bonus = quests.FirstOrDefault(other => other.is_bonus && other.slot_number == quest.slot_number)
               select new StSlotInfo(
                   quest.slot_number, NewbieQuestInfo.FromServerData(quest), bonus == null ? null : NewbieQuestInfo.FromServerData(bonus), quest.open_ts),
        ],
    };

    public static bool IsSlotRead(int slotNumber) => DeviceStore.Instance.Has(ReadKey(slotNumber));

    public static void SetSlotRead(int slotNumber) => DeviceStore.Instance.Set(ReadKey(slotNumber), 1);

    /// <summary>
    /// Quests in closed slots are left out, even if their count has already reached the goal.
    /// </summary>
    public bool HasAnyReward() => QuestsOf(SlotInfos.FindAll(static slot => slot.IsOpenedNow))
        .Any(static quest => quest.CurrentClearCount >= quest.MaxClearCount && !quest.IsRewarded);

    public bool HasAnyUnreadSlot() => SlotInfos.Exists(slot => slot.IsOpenedNow && !IsSlotRead(slot.SlotNumber));

    /// <summary>Whether this is one of these quests, and the player can't open it yet.</summary>
    public bool IsLocked(int questId) =>
        QuestsOf(SlotInfos.FindAll(static slot => !slot.IsOpenedNow || !EUnlockIdForContents.kNewbieQuest.IsUnlock())).Any(quest => quest.QuestID == questId);

    public NewbieQuestInfo? GetQuest(int slotNumber, bool isBonus) =>
        SlotInfos.Where(slot => slot.SlotNumber == slotNumber).Select(slot => isBonus ? slot.BonusQuestInfo : slot.MainQuestInfo).FirstOrDefault();

    /// <summary>
    /// Returning false tells QuestData.ApplyProgress that this model doesn't know the quest either.
    /// </summary>
    internal bool TryApply(SCQuestNotification.Update update)
    {
        if (AllQuests.FirstOrDefault(quest => quest.QuestID == update.quest_id) is not { } found)
            return false;
        (found.CurrentClearCount, found.MaxClearCount) = (update.count, update.goal_count);
        return true;
    }

    /// <summary>
    /// Main quests come before bonus quests, and OfType drops the nulls of slots without a bonus.
    /// </summary>
    private static IEnumerable<NewbieQuestInfo> QuestsOf(List<StSlotInfo> slots) =>
        slots.Select(slot => slot.MainQuestInfo).Concat(slots.Select(slot => slot.BonusQuestInfo).OfType<NewbieQuestInfo>());

    /// <summary>
    /// The login ID keeps the read marks of several accounts on one device apart.
    /// </summary>
    private static string ReadKey(int slotNumber) => $"NQ_READ_{DataManager.User.ServerData.LoginID.Value}_{slotNumber})";

    public readonly record struct StSlotInfo(int SlotNumber, NewbieQuestInfo MainQuestInfo, NewbieQuestInfo? BonusQuestInfo, long OpenTs)
    {
        public bool IsOpenedNow => ServerTime.UtcNow.ToTimestamp() >= OpenTs;
    }

    public sealed class NewbieQuestInfo
    {
        public int SlotNumber { get; init; }
        public bool IsBonus { get; init; }
        public int QuestID { get; init; }
        public int CurrentClearCount { get; set; }
        /// <summary>
        /// Starts with the table's count, or 0 without a row, until TryApply replaces it with the
        /// server's goal.
        /// </summary>
        public int MaxClearCount { get; set; }
        public bool IsRewarded { get; set; }

        public static NewbieQuestInfo FromServerData(SCNewbieQuestInfo.NewbieQuestInfo data) => new()
        {
            SlotNumber = data.slot_number,
            IsBonus = data.is_bonus,
            QuestID = data.quest_id,
            CurrentClearCount = data.clear_count,
            MaxClearCount = QuestsTable.GetTableRow(data.quest_id)?.Count ?? 0,
            IsRewarded = data.is_rewarded,
        };
    }
}
