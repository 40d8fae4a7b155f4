using Kiv.Tables.Economy.Clubs;

namespace Kiv.Server;

/// <summary>What two partners have grown together.</summary>
[Stored("partnership")]
public sealed class Partnership
{
    public int Exp { get; set; }

    public PartnerTable.PartnerData Level => PartnerTable.Get()!.Rows.Last(row => row.AccumPartnerExp <= Exp);

    /// <summary>Null without a partner.</summary>
    public static Partnership? Of(Account account) => account.Get<Circle>().PartnerId is not { } partner ? null
        : account.Call.Data.Get<Partnership>(string.Join('/', ((string[])[account.OpenId, partner]).Order(StringComparer.Ordinal)));
}
