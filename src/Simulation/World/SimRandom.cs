namespace Kiv.Simulation.World;

/// <summary>
/// The random numbers of one match. The same seed gives the same numbers on every machine. The generator of .NET doesn't
/// promise that for later versions.
/// </summary>
public sealed class SimRandom(ulong seed)
{
    /// <summary>Everything that the next numbers depend on.</summary>
    public ulong State { get; private set; } = seed;

    /// <summary>Returns a whole number from 0 to <paramref name="count"/> - 1; 0 if the count is 1 or less.</summary>
    public int Next(int count) => count <= 1 ? 0 : (int)((NextBits() >> 32) * (ulong)count >> 32);

    /// <summary>Returns a number from 0 up to 1, but never 1 itself.</summary>
    public float NextFloat() => (NextBits() >> 40) * (1f / (1 << 24));

    public void Shuffle<T>(IList<T> list)
    {
        for (int i = list.Count - 1; i > 0; i--)
        {
            int j = Next(i + 1);
            (list[i], list[j]) = (list[j], list[i]);
        }
    }

    private ulong NextBits()
    {
        State += 0x9E3779B97F4A7C15;
        ulong z = State;
        z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9;
        z = (z ^ (z >> 27)) * 0x94D049BB133111EB;
        return z ^ (z >> 31);
    }
}
