using Kiv.Tables.Monster;

namespace Kiv.Server.MonsterMode;

/// <summary>The tickets that a run costs. They come back with time, up to a limit that only gifts and purchases pass.</summary>
[Stored("golden keys")]
public sealed class GoldenKeys
{
    public const int Item = 250000;

    /// <summary>When the next key began to grow; so long ago at first that a newcomer has them all.</summary>
    public long CountedFrom { get; set; }

    private static int Most => MMConfigGeneralTable.GetInt("MMUser:MaxGoldenKeyCount");

    /// <summary>To be called before the keys are told, spent or added to.</summary>
    public static GoldenKeys Refill(Account account)
    {
        var (keys, holding) = (account.Get<GoldenKeys>(), account.Inventory.Edit(Item));
        var interval = Math.Max(1, MMConfigGeneralTable.GetInt("MMUser:GoldenKeyIntervalSec"));
        var grown = (int)Math.Clamp((account.Call.Now - keys.CountedFrom) / interval, 0, Math.Max(0, Most - holding.Count));
        holding.Count += grown;
        keys.CountedFrom = holding.Count >= Most ? account.Call.Now : keys.CountedFrom + grown * interval;
        return keys;
    }
}
