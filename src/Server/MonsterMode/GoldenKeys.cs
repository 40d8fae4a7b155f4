using Kiv.Tables.Monster;

namespace Kiv.Server;

/// <summary>The tickets that a run costs. They come back with time, up to a limit that only gifts and purchases pass.</summary>
[Stored("golden keys")]
public sealed class GoldenKeys
{
    public const int Item = 250000;

    /// <summary>When the next key began to regenerate; at first so long ago that a newcomer has them all.</summary>
    public long CountedFrom { get; set; }

    private static int Most => MMConfigGeneralTable.GetInt("MMUser:MaxGoldenKeyCount");

    /// <summary>Call it before the keys are reported or spent.</summary>
    public static GoldenKeys Refill(Account account)
    {
        var (keys, holding) = (account.Get<GoldenKeys>(), account.Inventory.Edit(Item));
        var interval = Math.Max(1, MMConfigGeneralTable.GetInt("MMUser:GoldenKeyIntervalSec"));
        var grown = (int)Math.Clamp((account.Call.Now - keys.CountedFrom) / interval, 0, Math.Max(0, Most - holding.Count));
        holding.Count += grown;
        keys.CountedFrom = holding.Count >= Most ? account.Call.Now : keys.CountedFrom + grown * interval;
        return keys;
    }

    /// <summary>Counts the keys that have regenerated before adding a gift, wherever it comes from.</summary>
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
