namespace Kiv.Client.Match;

/// <summary>Of sounds that coincide, the most important first.</summary>
internal enum ESoundRank { People, Bursts, Skills, Things, Steps }

/// <summary>
/// Keeps sixteen players from becoming a noise: drops what is heard often enough already, and lowers what would cover something more important.
/// </summary>
internal sealed class Crowd
{
    private const int MostAlike = 3;
    private const double AlikeSeconds = 0.06, CoveredSeconds = 0.04;
    private const float CoveredDecibels = -3;

    /// <summary>Longer than any sound is asked for in advance: a later one must not make the present ones forgotten.</summary>
    private const double RememberedSeconds = 0.5;

    private readonly List<(double Time, string Clip, ESoundRank Rank)> _recent = [];

    /// <summary>The share of its loudness at which the clip may play; 0 for not at all.</summary>
    /// <param name="time">Real seconds.</param>
    /// <param name="isOwn">One's own sounds are never dropped, nor is what happens to people.</param>
    public float Admit(string clip, ESoundRank rank, double time, bool isOwn)
    {
        _recent.RemoveAll(sound => sound.Time < time - RememberedSeconds);
        var (alike, isCovered) = (0, false);
        foreach (var sound in _recent)
        {
            var apart = Math.Abs(sound.Time - time);
            alike += sound.Clip == clip && apart <= AlikeSeconds ? 1 : 0;
            isCovered |= sound.Rank < rank && apart <= CoveredSeconds;
        }
        if (alike >= MostAlike && !isOwn && rank != ESoundRank.People)
            return 0;
        _recent.Add((time, clip, rank));
        return isCovered ? Earshot.FromDecibels(CoveredDecibels) : 1;
    }
}
