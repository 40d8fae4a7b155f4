namespace Kiv.Server;

/// <summary>
/// Counts what an account may do only a few times in a period. Uses are stored by the period's number instead of the time. So if the clock
/// is set back, nothing pays twice and nothing is blocked. Always use a name with the same kind of period.
/// </summary>
public static class Claims
{
    private const int PeriodsKept = 60;

    public static int CountClaims(this Account account, string name, Period period) =>
        account.Get<Ledger>().Uses.GetValueOrDefault(name)?.GetValueOrDefault(period.Number) ?? 0;

    /// <summary>Counts the uses and returns true, or returns false if they would exceed the limit.</summary>
    public static bool TryClaim(this Account account, string name, Period period, int limit = 1, int count = 1)
    {
        Refusal.If(count < 0, EC_WRONG_ARGUMENT);
        var total = (long)account.CountClaims(name, period) + count;
        if (total > limit)
            return false;
        var ledger = account.Get<Ledger>().Uses;
        var uses = ledger[name] = ledger.GetValueOrDefault(name) ?? [];
        uses[period.Number] = (int)total;
        while (uses.Count > PeriodsKept)
            uses.Remove(uses.Keys.MaxBy(number => Math.Abs(number - period.Number)));
        return true;
    }

    [Stored("claims")]
    private sealed class Ledger
    {
        public Dictionary<string, Dictionary<int, int>> Uses { get; set; } = [];
    }
}
