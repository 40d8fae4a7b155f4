using Kiv.Tables.Monster;

namespace Kiv.Server;

/// <summary>The keys that each run costs. They regenerate over time up to a limit, which only gifts and purchases can exceed.</summary>
[Stored("golden keys")]
public sealed class GoldenKeys
{
    public const int Item = 250000;

    /// <summary>When the next key began to regenerate. For new players this is so long ago that they have all keys.</summary>
    public long CountedFrom { get; set; }

    private static int Most => MMConfigGeneralTable.GetInt("MMUser:MaxGoldenKeyCount");

    /// <summary>Adds the keys that have regenerated. Call this before the keys are sent to the client or spent.</summary>
    public static GoldenKeys Refill(Account account)
    {
        var (keys, holding) = (account.Get<GoldenKeys>(), account.Inventory.Edit(Item));
        var interval = Math.Max(1, MMConfigGeneralTable.GetInt("MMUser:GoldenKeyIntervalSec"));
        keys.CountedFrom = account.Call.Past(keys.CountedFrom);
        var grown = (int)Math.Clamp((account.Call.Now - keys.CountedFrom) / interval, 0, Math.Max(0, Most - holding.Count));
        holding.Count += grown;
        keys.CountedFrom = holding.Count >= Most ? account.Call.Now : keys.CountedFrom + grown * interval;
        return keys;
    }

    /// <summary>
    /// Adds the keys that have regenerated so far before it adds the gift. After the gift they might exceed the limit and be lost.
    /// </summary>
    [Listener]
    private static void CountBeforeGift(Call call, ItemGranted grant)
    {
        if (grant.Row.ID != Item)
            return;
        var (holding, gift) = (grant.Account.Inventory.Edit(Item), grant.Added.item);
        holding.Count -= gift.count_delta;
        Refill(grant.Account);
        gift.item_count = holding.Count += gift.count_delta;
    }
}
