namespace Kiv.Engine.Sound;

/// <summary>Plays one clip at a time. Changes are heard within a few milliseconds, without clicks.</summary>
public sealed class AudioSource(Mixer mixer)
{
    private Voice? _voice;

    public AudioClip? Clip { get; set; }
    public bool Loop { get; set; }
    public float Volume { get; set; } = 1;

    /// <summary>Speed, and with it pitch: 2 is an octave up.</summary>
    public float Pitch { get; set; } = 1;

    /// <summary>-1 is left, 1 right.</summary>
    public float Pan { get; set; }

    /// <summary>A disabled source is silent and goes on where it was when it is enabled again.</summary>
    public bool Enabled { get; set; } = true;

    public bool IsPaused { get; private set; }

    /// <summary>The <see cref="Audio.Time"/> at which it falls silent by itself. Set it after <see cref="Play"/>, which forgets it.</summary>
    public double? EndsAt { get; set; }

    /// <summary>True from the call of <see cref="Play"/> until the sound has ended or was stopped; also while it waits, loads or is paused.</summary>
    public bool IsPlaying => _voice is { IsOver: false };

    internal bool IsSilent => IsPaused || !Enabled;

    /// <summary>Plays the clip from its start. What the source played before ends.</summary>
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

    /// <param name="fadeSeconds">For so long the sound still fades out, while the source is free for the next one.</param>
    public void Stop(float fadeSeconds = 0)
    {
        _voice?.Stop(fadeSeconds);
        (_voice, IsPaused, EndsAt) = (null, false, null);
    }
}
