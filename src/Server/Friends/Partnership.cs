using Kiv.Tables.Economy.Clubs;

namespace Kiv.Server;

/// <summary>The progress that two partners share.</summary>
[Stored("partnership")]
public sealed class Partnership
{
    public int Exp { get; set; }
    public int Ring { get; set; }
    public long Since { get; set; }

    /// <summary>The partners' greetings by open id.</summary>
    public Dictionary<string, string> Greetings { get; set; } = [];

    /// <summary>By open id: the last level whose ceremony this partner has seen.</summary>
    public Dictionary<string, int> CelebratedLevels { get; set; } = [];

    public PartnerTable.PartnerData Level => PartnerTable.Get()!.Rows.Last(row => row.AccumPartnerExp <= Exp);

    /// <summary>Null if the account has no partner.</summary>
    public static Partnership? Of(Account account) => account.Get<Circle>().PartnerId == null ? null : account.Call.Data.Get<Partnership>(KeyOf(account));

    internal static void End(Account account) => account.Call.Data.Remove<Partnership>(KeyOf(account));

    private static string KeyOf(Account account) =>
        string.Join('/', ((string?[])[account.OpenId, account.Get<Circle>().PartnerId]).Order(StringComparer.Ordinal));
}
