using Kiv.Engine.Sound;

namespace Kiv.Client.Util;

/// <summary>One source for effects, and the sound it plays now.</summary>
internal sealed class Track(AudioSource source)
{
    public AudioSource Source { get; } = source;

    /// <summary>The last sound that was given this track; earlier ones have lost it.</summary>
    public AudioPlayInfo? Owner { get; set; }

    /// <summary>The sound's share of the volume of effects.</summary>
    public float Loudness { get; set; } = 1;

    /// <summary>Whether the sound may not be cut off for another.</summary>
    public bool IsMustAlive { get; set; }
}

/// <summary>A few sources that all effects share. When all are busy the oldest effect that may be cut off makes room.</summary>
internal sealed class TrackPool
{
    private const int MAX_SOUND_AT_ONCE = 10;

    // The longest used first.
    private readonly List<Track> _tracks = [];

    public TrackPool(Func<AudioSource> create)
    {
        for (var i = 0; i < MAX_SOUND_AT_ONCE; i++)
            _tracks.Add(new Track(create()));
    }

    public IReadOnlyList<Track> All => _tracks;

    /// <summary>A track for a new sound, or null when none may be interrupted.</summary>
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
