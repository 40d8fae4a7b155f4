using Kiv.Tables.Economy;

namespace Kiv.Server;

internal static class Rewarding
{
    /// <summary>Grants the items and returns one record for each kind, since clients get the new totals.</summary>
    public static List<PbAddedItem> Reward(this Account account, IEnumerable<ItemCount> items) =>
        account.Inventory.Grant(items.Merge());

    public static IEnumerable<ItemCount> Merge(this IEnumerable<ItemCount> items) =>
        items.GroupBy(item => item.ItemID).Select(same => new ItemCount(same.Key, same.Sum(item => item.Count)));

    public static bool Reaches(this Account account, EUnlockIdForContents feature) =>
        account.HasUnlocked(ContentsUnlockTable.EContentType.kContents, (int)feature);
}
