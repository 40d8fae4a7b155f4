namespace Kiv.Server.Shops;

internal static class Lots
{
    /// <summary>One of the values, each as likely as its weight says. There must be one with a weight.</summary>
    public static T Pick<T>(this Random random, IReadOnlyList<(T Value, int Weight)> lots)
    {
        var ticket = random.Next(lots.Sum(lot => lot.Weight));
        return lots.First(lot => (ticket -= lot.Weight) < 0).Value;
    }
}
