using Kiv.Tables.Economy.Quests;

namespace Kiv.Server;

/// <summary>The quests for new players. One slot opens on each day after the sign-up, and stays open until its quest is done.</summary>
[Stored("newbie-quests")]
public sealed class NewbieQuests
{
    private const long Day = 24 * 60 * 60;

    public Dictionary<int, int> Counters { get; set; } = [];

    public List<int> Rewarded { get; set; } = [];

    /// <summary>All quests count from the sign-up on, so what a player does before a quest's day isn't lost.</summary>
    internal static IEnumerable<int> CountedQuests =>
        QuestPackageNewbieTable.Get()!.Rows.SelectMany(static slot => new[] { slot.MainQuestID, slot.BonusQuestID }).Where(static id => id != 0);

    private static List<SCNewbieQuestInfo.NewbieQuestInfo> Describe(Account account)
    {
        var log = account.Get<NewbieQuests>();
        var call = account.Call;
        var registered = account.Profile.RegisteredAt;
        var firstDay = registered - ((registered - call.Calendar.Day.Start) % Day + Day) % Day;

        // If the sign-up is on a later day, the date was wrong then or is wrong now. All quests are open, since nothing counts the days.
        if (firstDay > call.Calendar.Day.Start)
            firstDay = 0;
        return
        [
            .. from slot in QuestPackageNewbieTable.Get()!.Rows
               from id in new[] { slot.MainQuestID, slot.BonusQuestID }
               where id != 0
               select new SCNewbieQuestInfo.NewbieQuestInfo
               {
                   slot_number = slot.SlotNumber, quest_id = id, is_bonus = id == slot.BonusQuestID, open_ts = firstDay + (slot.SlotNumber - 1) * Day,
                   clear_count = log.Counters.GetValueOrDefault(id), is_rewarded = log.Rewarded.Contains(id),
               },
        ];
    }

    /// <summary>If all rewards are claimed, the list is empty, and the client removes the button from the lobby.</summary>
    [Handler]
    private static SCNewbieQuestInfo Show(Call call, CSNewbieQuestInfo request)
    {
        var (reply, quests) = (new SCNewbieQuestInfo(), Describe(call.Me));
        if (quests.Exists(quest => !quest.is_rewarded))
            reply.quests.AddRange(quests);
        return reply;
    }

    [Handler]
    private static SCNewbieQuestReward Claim(Call call, CSNewbieQuestReward request)
    {
        var quest = Describe(call.Me).Find(quest => quest.slot_number == request.slot_number && quest.is_bonus == request.is_bonus)
            ?? throw new Refusal(EC_NEWBIE_QUEST_INVALID_ID);
        var row = QuestsTable.GetTableRow(quest.quest_id)!;
        Refusal.If(quest.open_ts > call.Now, EC_NEWBIE_QUEST_NOT_OPEN);
        Refusal.If(quest.is_rewarded, EC_NEWBIE_QUEST_ALREADY_REWARDED);
        Refusal.If(quest.clear_count < row.Count, EC_QUEST_INCOMPLETE);
        call.Me.Get<NewbieQuests>().Rewarded.Add(row.ID);
        var reply = new SCNewbieQuestReward();
        reply.rewards.AddRange(call.Me.Reward(row.GetRewards()));
        return reply;
    }
}
