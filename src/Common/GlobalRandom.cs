namespace Kiv.Common;

/// <summary>The one random generator of the game.</summary>
public static class GlobalRandom
{
    public static Random Source { get; private set; } = new();

    /// <summary>Between 0 and 1.</summary>
    public static float Value => Source.NextSingle();

    /// <summary>From <paramref name="min"/> up to, but not including, <paramref name="max"/>.</summary>
    public static int Range(int min, int max) => Source.Next(min, max);

    public static float Range(float min, float max) => min + (max - min) * Source.NextSingle();

    /// <summary>Makes the next draws repeatable.</summary>
    public static void Seed(int seed) => Source = new Random(seed);
}
