using Kiv.Engine.Sound;

namespace Kiv.Client.Util;

/// <summary>A source for effects, and the effect that it is playing.</summary>
internal sealed class Track(AudioSource source)
{
    public AudioSource Source { get; } = source;

    /// <summary>The last effect that was assigned to this track. Earlier ones can't control it any more.</summary>
    public AudioPlayInfo? Owner { get; set; }

    /// <summary>The part of the effect volume at which the effect plays.</summary>
    public float Loudness { get; set; } = 1;

    /// <summary>Whether other effects must not interrupt this one.</summary>
    public bool IsMustAlive { get; set; }
}

/// <summary>
/// A few sources that all effects share. If all of them are in use, a new effect replaces the oldest one that may be interrupted.
/// </summary>
internal sealed class TrackPool
{
    private const int MAX_SOUND_AT_ONCE = 10;

    // Sorted by their last use. The track that was used longest ago comes first.
    private readonly List<Track> _tracks = [];

    public TrackPool(Func<AudioSource> create)
    {
        for (var i = 0; i < MAX_SOUND_AT_ONCE; i++)
            _tracks.Add(new Track(create()));
    }

    public List<Track> All => _tracks;

    /// <summary>Returns a track for a new effect, or null if no effect may be interrupted.</summary>
    public Track? Get(bool isMustAlive)
    {
        var track = _tracks.Find(static track => !track.Source.IsPlaying) ?? _tracks.Find(static track => !track.IsMustAlive);
        if (track == null)
            return null;
        _tracks.Remove(track);
        _tracks.Add(track);
        track.IsMustAlive = isMustAlive;
        return track;
    }
}
