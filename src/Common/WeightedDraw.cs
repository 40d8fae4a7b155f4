namespace Kiv.Common;

public static class WeightedDraw
{
    /// <summary>The index that a number from 0 up to the sum of the weights falls on; -1 when it is beyond them, as when all are 0.</summary>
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

    /// <summary>One of the values, each as likely as its weight says. There must be one with a weight.</summary>
    public static T Pick<T>(this Random random, IReadOnlyList<(T Value, int Weight)> choices)
    {
        int[] weights = [.. choices.Select(choice => choice.Weight)];
        return choices[IndexOf(weights, random.Next(weights.Sum()))].Value;
    }
}
