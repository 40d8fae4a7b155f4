namespace Kiv.Client.Match;

/// <summary>How important a sound is when several play at once. The most important rank comes first.</summary>
internal enum ESoundRank { People, Bursts, Skills, Things, Steps }

/// <summary>
/// Limits the sounds of a match with many players. It drops a sound that has just played several times, and lowers one that would cover a
/// more important sound.
/// </summary>
internal sealed class Crowd
{
    private const int MostAlike = 3;
    private const double AlikeSeconds = 0.06, CoveredSeconds = 0.04;
    private const float CoveredDecibels = -3;

    /// <summary>
    /// Must be longer than the delay with which any sound is scheduled. Otherwise a scheduled sound would remove the current ones from the
    /// list.
    /// </summary>
    private const double RememberedSeconds = 0.5;

    private readonly List<(double Time, string Clip, ESoundRank Rank)> _recent = [];

    /// <summary>Returns the volume for the clip as a fraction of its normal volume. 0 means that the clip must not play.</summary>
    /// <param name="time">When the clip will play, in real seconds.</param>
    /// <param name="isOwn">True for the user's own sounds. These are never dropped, and neither are sounds of the rank <see
    /// cref="ESoundRank.People"/>.</param>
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
