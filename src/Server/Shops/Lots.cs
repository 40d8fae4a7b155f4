namespace Kiv.Server.Shops;

internal static class Lots
{
    /// <summary>One of the values, each as likely as its weight says. There must be one with a weight.</summary>
    public static T Pick<T>(this Random random, IReadOnlyList<(T Value, int Weight)> lots)
    {
        int[] weights = [.. lots.Select(lot => lot.Weight)];
        return lots[WeightedDraw.IndexOf(weights, random.Next(weights.Sum()))].Value;
    }
}
