using Kiv.Engine.Scene;

namespace Kiv.Engine.Sound;

/// <summary>The sound of a host. If there is no sound device, everything works the same but can't be heard.</summary>
public sealed class Audio
{
    private readonly Host _host;
    private readonly Mixer _mixer = new();
    private readonly float[] _unheard = new float[2048];
    private IDisposable? _output;
    private bool _isOpen;
    private double _owed;

    internal Audio(Host host)
    {
        _host = host;
        host.Resources.AddLoader(path => AudioClip.Exists(host.Resources, path)
            ? new AudioClip(path, () => host.Resources.ReadFile(path, ".ogg", ".wav")!) { IsMute = !OpenDevice() } : null);
        host.On(FramePhase.End, RunUnheard);
        host.Disposed += () => _output?.Dispose();
    }

    /// <summary>The volume of everything together, from 0 to 1.</summary>
    public float Volume
    {
        get => _mixer.Volume;
        set => _mixer.Volume = Math.Clamp(value, 0, 1);
    }

    /// <summary>The time of the sound device in seconds. <see cref="AudioSource.EndsAt"/> uses it.</summary>
    public double Time => _mixer.Time;

    /// <inheritdoc cref="Mixer.Playing"/>
    public IReadOnlyList<PlayingSound> Playing => _mixer.Playing;

    /// <inheritdoc cref="Mixer.IsLoading"/>
    public bool IsLoading => _mixer.IsLoading;

    public AudioSource CreateSource()
    {
        OpenDevice();
        return new AudioSource(_mixer);
    }

    /// <summary>Plays a clip once. The caller doesn't need to keep the source.</summary>
    public AudioSource Play(AudioClip clip, float volume = 1)
    {
        var source = CreateSource();
        (source.Clip, source.Volume) = (clip, volume);
        source.Play();
        return source;
    }

    /// <summary>Runs with the first clip or source, so that tools without sound don't wait for the device.</summary>
    private bool OpenDevice()
    {
        if (!_isOpen)
            _output = _host.Platform.OpenSound(_mixer.Mix);
        _isOpen = true;
        return _output != null;
    }

    private void RunUnheard()
    {
        if (_output != null || !_isOpen)
            return;
        for (_owed += _host.Clock.UnscaledDelta * Mixer.Rate; _owed >= 1;)
        {
            var frames = (int)Math.Min(_owed, _unheard.Length / 2);
            _mixer.Mix(_unheard.AsSpan(0, frames * 2));
            _owed -= frames;
        }
    }
}
