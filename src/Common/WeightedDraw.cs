namespace Kiv.Common;

public static class WeightedDraw
{
    /// <summary>
    /// Returns the index that belongs to a random number. The number has to be below the sum of the weights; otherwise the result is
    /// -1, as it is when all weights are 0.
    /// </summary>
    public static int IndexOf(ReadOnlySpan<int> weights, int drawn)
    {
        for (var i = 0; i < weights.Length; i++)
        {
            drawn -= weights[i];
            if (drawn < 0)
                return i;
        }
        return -1;
    }

    /// <summary>Returns one of the values at random. The weights say how likely each one is, and at least one must be above 0.</summary>
    public static T Pick<T>(this Random random, IReadOnlyList<(T Value, int Weight)> choices)
    {
        int[] weights = [.. choices.Select(choice => choice.Weight)];
        return choices[IndexOf(weights, random.Next(weights.Sum()))].Value;
    }
}
