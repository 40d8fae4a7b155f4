namespace Kiv.Server;

/// <summary>
/// What an account may do only so often in a period. Uses are kept by the period's number and not as a time of last use,
/// so a clock that is set back pays nothing twice and blocks nothing. One name goes with one kind of period.
/// </summary>
public static class Claims
{
    private const int PeriodsKept = 400;

    public static int CountClaims(this Account account, string name, Period period) =>
        account.Get<Ledger>().Uses.GetValueOrDefault(name)?.GetValueOrDefault(period.Number) ?? 0;

    /// <summary>Counts the uses, unless they would pass the limit.</summary>
    public static bool TryClaim(this Account account, string name, Period period, int limit = 1, int count = 1)
    {
        Refusal.If(count < 0, EC_WRONG_ARGUMENT);
        var total = (long)account.CountClaims(name, period) + count;
        if (total > limit)
            return false;
        var ledger = account.Get<Ledger>().Uses;
        var uses = ledger[name] = ledger.GetValueOrDefault(name) ?? [];
        uses[period.Number] = (int)total;
        if (uses.Count > PeriodsKept)
            uses.Remove(uses.Keys.MaxBy(number => Math.Abs(number - period.Number)));
        return true;
    }

    [Stored("claims")]
    private sealed class Ledger
    {
        public Dictionary<string, Dictionary<int, int>> Uses { get; set; } = [];
    }
}
