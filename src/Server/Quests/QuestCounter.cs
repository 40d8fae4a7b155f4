/*
 * Turns what a human player does into quest progress. The listener matches each deed first with
 * the daily and new-player quests, whose counters are plain dictionaries, then with the open event
 * quests, whose counts sit in entries of EventProgress. Both paths use the same filter and the
 * same capped addition, store the new count, and push one notification per group. Screen visits
 * enter through the handler, which only passes them on as a report.
 */
using Kiv.Tables.Economy.Quests;
using Update = Kiv.Protocol.SCQuestNotification.Update;

namespace Kiv.Server;

/// <summary>
/// Counts actions for the daily quests, the quests for new players and the hot-time quests, and sends the player the progress.
/// </summary>
internal static class QuestCounter
{
    public static void Tell(Account account, SCQuestNotification.QuestType type, List<Update> updates)
    {
        // Callers pass their list unchecked, so a deed that moves no quest sends nothing.
        if (updates.Count == 0)
            return;
        var news = new SCQuestNotification { type = type };
        news.updates.AddRange(updates);
        account.Push(news);
    }

    /// <summary>Clients report only visits to screens. The server counts everything else by itself.</summary>
    [Handler]
    private static void Visit(Call call, CSUpdateQuest request)
    {
        if (request.quest_type == (int)EQuestType.kVisitUI)
            call.Me.Report(EQuestType.kVisitUI, subject: request.cond1);
    }

    [Listener]
    private static void Count(Call call, Deed deed)
    {
        var account = deed.Account;
        if (account.IsComputer)
            return;
        var daily = DailyQuests.Of(account);
        // Building this list also stores the new counts, so they are already in the account when
        // the message goes out.
        Tell(account, SCQuestNotification.QuestType.Normal_Quest,
            [.. Count(deed, daily.QuestIds, daily.Counters), .. Count(deed, NewbieQuests.CountedQuests, account.Get<NewbieQuests>().Counters)]);

        List<Update> updates = [];
        foreach (var (eventId, quest) in EventProgress.OpenQuests(account).Where(part => Counts(deed, part.Quest)))
        {
            var entry = account.Get<EventProgress>().Of(eventId);
            // Null means the goal was reached earlier, so the entry stays as it is and nothing is
            // sent for it.
            if (Advance(deed, quest, entry.Count) is not { } update)
                continue;
            (entry.Count, update.event_id) = (update.count, eventId);
            updates.Add(update);
        }
        Tell(account, SCQuestNotification.QuestType.Hottime_Quest, updates);
    }

    private static List<Update> Count(Deed deed, IEnumerable<int> questIds, Dictionary<int, int> counters)
    {
        // A missing counter starts at 0. With a goal of 5, a count of 4 and an amount of 3, the
        // update holds count 5 and delta 1; at 5 already, Advance gives null and OfType drops it.
        var updates = questIds.Select(id => QuestsTable.GetTableRow(id)!).Where(quest => Counts(deed, quest))
            .Select(quest => Advance(deed, quest, counters.GetValueOrDefault(quest.ID))).OfType<Update>().ToList();
        updates.ForEach(update => counters[update.quest_id] = update.count);
        return updates;
    }

    /// <summary>
    /// A Cond1 of 0 accepts any subject.
    /// </summary>
    private static bool Counts(Deed deed, QuestsTable.QuestsData quest) => quest.Type == (int)deed.Type && (quest.Cond1 == 0 || quest.Cond1 == deed.Subject);

    /// <summary>Returns null if the quest was done before.</summary>
    private static Update? Advance(Deed deed, QuestsTable.QuestsData quest, int before) =>
        (int)Math.Min(quest.Count, before + deed.Amount) is var count && count > before
        ? new() { quest_id = quest.ID, count = count, count_delta = count - before, goal_count = quest.Count }
        : null;
}
