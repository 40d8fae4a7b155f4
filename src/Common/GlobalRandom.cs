namespace Kiv.Common;

/// <summary>The one random generator of the game.</summary>
public static class GlobalRandom
{
    private static Random _random = new();

    /// <summary>Between 0 and 1.</summary>
    public static float Value => _random.NextSingle();

    /// <summary>From <paramref name="min"/> up to, but not including, <paramref name="max"/>.</summary>
    public static int Range(int min, int max) => _random.Next(min, max);

    public static float Range(float min, float max) => min + (max - min) * _random.NextSingle();

    /// <summary>Makes the next draws repeatable.</summary>
    public static void Seed(int seed) => _random = new Random(seed);
}
