using Kiv.Tables.Economy;

namespace Kiv.Server;

internal static class Rewarding
{
    /// <summary>The subject of mails with rewards that the player has earned but not claimed.</summary>
    public const string UnclaimedSubject = "MAILBOX:MSG_UNCLAIMED_REWARDS";

    private const int CoinsForOwned = 500;

    /// <summary>Grants the items and returns one record for each kind, since clients get the new totals.</summary>
    /// <param name="areFromFriend">
    /// Items for a limited time then pay no coins. They cost less than the coins, so two friends could earn money with them.
    /// </param>
    public static List<PbAddedItem> Reward(this Account account, IEnumerable<ItemCount> items, bool areFromFriend = false) =>
        account.Inventory.Grant(Merge(items.Select(item => areFromFriend && item.Count > 0 ? item : account.Inventory.Replace(item))));

    /// <summary>In place of a thing that the player already owns for good, returns coins.</summary>
    public static ItemCount Replace(this Inventory inventory, ItemCount item) =>
        ItemTable.GetTableRow(item.ItemID)?.IsExpirable() == true && !inventory.CanHold(item.ItemID, item.Count)
            ? new(EMoneyType.kVirir.ToItemID(), CoinsForOwned) : item;

    /// <summary>Grants items that the reply to a request has no room for, and tells the player's client.</summary>
    public static void Give(this Account account, IEnumerable<ItemCount> items)
    {
        var update = new SCInventoryUpdate();
        update.updates.AddRange(account.Reward(items));
        update.update_count = update.updates.Count;
        if (update.update_count > 0)
            account.PushTotals(update, update.updates);
    }

    /// <summary>
    /// Sends a message about granted items at the end of the call, with the totals of that moment. Clients keep the totals that they hear last,
    /// so earlier ones would undo what the same call grants later.
    /// </summary>
    public static void PushTotals(this Account account, object message, IReadOnlyList<PbAddedItem> granted) => account.Call.AtLast(() =>
    {
        foreach (var item in granted.Select(static added => added.item))
        {
            // Some features take items out of the inventory at once. They have filled in their own counts.
            if (account.Inventory.Count(item.item_id) is > 0 and var total)
                item.item_count = total;
        }
        account.Push(message);
    });

    /// <summary>Mails rewards that the player has earned but not claimed in time. Without any, no mail is sent.</summary>
    /// <param name="reason">What the player has done for them, or the key of a text that says it.</param>
    public static void SendUnclaimed(this Account account, IEnumerable<ItemCount> rewards, string reason)
    {
        var items = Merge(rewards.Select(account.Inventory.Replace)).ToList();
        if (items.Count == 0)
            return;
        // Rewards for the same reason share a mail. Otherwise players who come often would find many that look alike.
        var mails = account.Get<Mailbox>().In(MailboxType.MBT_SYSTEM);
        if (mails.Find(mail => mail.subject == UnclaimedSubject && mail.body == reason && mail.expire_date > account.Call.Now) is { } earlier
            && mails.Remove(earlier))
            items = [.. Merge(items.Concat(earlier.item_list.Select(static item => new ItemCount(item.item_id, item.count_delta))))];
        account.PostMail(MailboxType.MBT_SYSTEM, new() { from_nickname = "SYSTEM", subject = UnclaimedSubject, body = reason }, items);
    }

    public static bool Reaches(this Account account, EUnlockIdForContents feature) =>
        account.HasUnlocked(ContentsUnlockTable.EContentType.kContents, (int)feature);

    /// <summary>Keeps a thing for good (a count of 0) apart from the same thing for a limited time.</summary>
    private static IEnumerable<ItemCount> Merge(IEnumerable<ItemCount> items) =>
        items.GroupBy(item => (item.ItemID, item.Count == 0)).Select(same => new ItemCount(same.Key.ItemID, same.Sum(item => item.Count)));
}
