using Kiv.Tables.Economy;

namespace Kiv.Server;

internal static class Rewarding
{
    /// <summary>Grants the items and returns one record for each kind, since clients get the new totals.</summary>
    public static List<PbAddedItem> Reward(this Account account, IEnumerable<ItemCount> items) =>
        account.Inventory.Grant(Merge(items));

    /// <summary>Grants items that the reply to a request has no room for, and tells the player's client.</summary>
    public static void Give(this Account account, IEnumerable<ItemCount> items)
    {
        var update = new SCInventoryUpdate();
        update.updates.AddRange(account.Reward(items));
        update.update_count = update.updates.Count;
        if (update.update_count > 0)
            account.Push(update);
    }

    /// <summary>Mails rewards that the player has earned but not claimed in time. Without any, no mail is sent.</summary>
    /// <param name="reason">What the player has done for them, or the key of a text that says it.</param>
    public static void SendUnclaimed(this Account account, IEnumerable<ItemCount> rewards, string reason)
    {
        var items = Merge(rewards).ToList();
        if (items.Count > 0)
            account.PostMail(MailboxType.MBT_SYSTEM, new() { from_nickname = "SYSTEM", subject = "MAILBOX:MSG_UNCLAIMED_REWARDS", body = reason }, items);
    }

    public static bool Reaches(this Account account, EUnlockIdForContents feature) =>
        account.HasUnlocked(ContentsUnlockTable.EContentType.kContents, (int)feature);

    private static IEnumerable<ItemCount> Merge(IEnumerable<ItemCount> items) =>
        items.GroupBy(item => item.ItemID).Select(same => new ItemCount(same.Key, same.Sum(item => item.Count)));
}
