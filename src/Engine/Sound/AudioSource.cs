namespace Kiv.Engine.Sound;

/// <summary>Plays one clip at a time. Changes can be heard after a few milliseconds, and cause no clicks.</summary>
public sealed class AudioSource(Mixer mixer)
{
    private Voice? _voice;

    public AudioClip? Clip { get; set; }
    public bool Loop { get; set; }
    public float Volume { get; set; } = 1;

    /// <summary>The speed, which also changes the pitch. 2 means one octave higher.</summary>
    public float Pitch { get; set; } = 1;

    /// <summary>The side, from -1 for left to 1 for right.</summary>
    public float Pan { get; set; }

    /// <summary>A disabled source is silent. When it is enabled again, it continues where it was.</summary>
    public bool Enabled { get; set; } = true;

    public bool IsPaused { get; private set; }

    /// <summary>The <see cref="Audio.Time"/> at which the sound ends by itself. Set it after <see cref="Play"/>, which resets it.</summary>
    public double? EndsAt { get; set; }

    /// <summary>
    /// True from the call of <see cref="Play"/> until the sound ends or is stopped. Delays, loading and pauses count too.
    /// </summary>
    public bool IsPlaying => _voice is { IsOver: false };

    internal bool IsSilent => IsPaused || !Enabled;

    /// <summary>Plays the clip from its start. This ends the previous sound of the source.</summary>
    public void Play(float delay = 0)
    {
        Stop();
        if (Clip == null)
            return;
        Clip.Load();
        _voice = new Voice(this, Clip, delay);
        mixer.Add(_voice);
    }

    public void Pause() => IsPaused = true;

    public void Resume() => IsPaused = false;

    /// <param name="fadeSeconds">The time in which the sound fades out. The source can already play the next sound during it.</param>
    public void Stop(float fadeSeconds = 0)
    {
        _voice?.Stop(fadeSeconds);
        (_voice, IsPaused, EndsAt) = (null, false, null);
    }
}
