namespace Kiv.Common;

/// <summary>The random numbers of the game, except for matches, which have their own.</summary>
public static class GlobalRandom
{
    public static Random Source { get; private set; } = new();

    /// <summary>A number from 0 up to 1, but never 1 itself.</summary>
    public static float Value => Source.NextSingle();

    /// <summary>Returns a number from <paramref name="min"/> up to <paramref name="max"/>, but never <paramref name="max"/> itself.</summary>
    public static int Range(int min, int max) => Source.Next(min, max);

    public static float Range(float min, float max) => min + (max - min) * Source.NextSingle();

    /// <summary>With the same seed, the next numbers are always the same.</summary>
    public static void Seed(int seed) => Source = new Random(seed);
}
