using Kiv.Engine.Content;

namespace Kiv.Engine.Sound;

/// <summary>
/// A sound file. Short sounds are decoded once, on another thread. Long ones, which are music, are decoded while they play.
/// </summary>
public sealed class AudioClip
{
    private const float LongestDecoded = 15;
    private const int SilenceRate = 200;

    private readonly Func<byte[]> _read;
    private readonly Lock _access = new();
    private Task<Loaded>? _loaded;

    /// <summary>0 if it hasn't been measured yet.</summary>
    private float _length;

    /// <param name="read">Returns the file. Can run on any thread, and again after the clip was unloaded.</param>
    public AudioClip(string name, Func<byte[]> read) => (Name, _read) = (name, read);

    /// <summary>Creates a short sound that is already decoded. It can't be unloaded.</summary>
    internal AudioClip(string name, DecodedSound sound)
    {
        (Name, _read, _length) = (name, static () => [], sound.Length);
        _loaded = Task.FromResult(new Loaded(sound, null));
    }

    public string Name { get; }

    /// <summary>The clip with which a repeating sound continues after the end of this one.</summary>
    public AudioClip? Next { get; set; }

    /// <summary>In seconds.</summary>
    public float Length => _length > 0 ? _length : _length = SoundReader.Measure(_read());

    public bool IsStreamed => Length > LongestDecoded;

    /// <summary>Whether the clip is played as silence of the same length and never decoded, because nobody can hear it.</summary>
    internal bool IsMute { get; init; }

    /// <summary>Whether the clip can play without waiting.</summary>
    public bool IsLoaded => IsMute || _loaded is { IsCompletedSuccessfully: true };

    /// <summary>Whether decoding has failed, so that the clip can never play.</summary>
    internal bool IsBroken => _loaded is { IsFaulted: true };

    /// <summary>Returns whether there is a sound with this path. Other kinds of files don't count.</summary>
    public static bool Exists(Resources resources, string path) => resources.Exists(path, ".ogg") || resources.Exists(path, ".wav");

    /// <summary>Starts to read and decode the sound. Playing the clip does this too.</summary>
    public void Load()
    {
        lock (_access)
            if (!IsLoaded)
                _loaded ??= Task.Run(ReadFile);
    }

    /// <summary>Frees the sound. Sources that are playing it continue.</summary>
    public void Unload()
    {
        lock (_access)
            _loaded = null;
    }

    /// <summary>Returns a new reader for each source, or null while the sound is being decoded.</summary>
    internal SoundReader? TryOpen()
    {
        if (IsMute)
            return new DecodedSound(new short[(int)MathF.Ceiling(Length * SilenceRate)], 1, SilenceRate);
        Load();
        if (_loaded is not { IsCompletedSuccessfully: true, Result: var (sound, file) })
            return null;
        return sound?.Open() ?? TryOpenStream(file!);
    }

    private SoundReader? TryOpenStream(byte[] file)
    {
        try
        {
            return SoundReader.Open(file);
        }
        catch (Exception error)
        {
            // This runs on the thread of the sound device, which an exception would end.
            _loaded = Task.FromException<Loaded>(error);
            return null;
        }
    }

    private Loaded ReadFile()
    {
        var file = _read();
        _length = SoundReader.Measure(file);
        return IsStreamed ? new Loaded(null, file) : new Loaded(Decode(file), null);
    }

    private DecodedSound Decode(byte[] file)
    {
        using var reader = SoundReader.Open(file);
        if (reader is DecodedSound done)
            return done;
        var samples = new List<short>((int)(Length * reader.Rate * 2) + 2);
        var part = new float[8192];
        while (reader.Read(part) is > 0 and var read)
            foreach (var sample in part.AsSpan(0, read))
                samples.Add(DecodedSound.ToSample(sample));
        return new DecodedSound([.. samples], 2, reader.Rate);
    }

    /// <summary>Has the samples of a short sound, or the file of a long one.</summary>
    private readonly record struct Loaded(DecodedSound? Sound, byte[]? File);
}
