using Kiv.Engine.Content;

namespace Kiv.Engine.Sound;

/// <summary>
/// A sound file. Short sounds are decoded once, on another thread. Long ones, which are music, are decoded while they play.
/// </summary>
public sealed class AudioClip
{
    private const float LongestDecoded = 15;
    private const int SilenceRate = 200;

    private readonly Lazy<byte[]> _file;
    private readonly Lazy<float> _length;
    private readonly Lock _access = new();
    private Task<DecodedSound?>? _decoded;

    /// <param name="read">Runs once, on the thread that needs the file first.</param>
    public AudioClip(string name, Func<byte[]> read)
    {
        Name = name;
        _file = new(read);
        _length = new(() => SoundReader.Measure(_file.Value));
    }

    /// <summary>Creates a short sound from decoded samples, in which left and right alternate. It can't be unloaded.</summary>
    internal AudioClip(string name, float[] samples, int rate)
    {
        Name = name;
        _file = new([]);
        _length = new(samples.Length / 2f / rate);
        _decoded = Task.FromResult<DecodedSound?>(new(samples, rate));
    }

    public string Name { get; }

    /// <summary>The clip with which a repeating sound continues after the end of this one.</summary>
    public AudioClip? Next { get; set; }

    /// <summary>In seconds.</summary>
    public float Length => _length.Value;

    public bool IsStreamed => Length > LongestDecoded;

    /// <summary>Whether the clip is played as silence of the same length and never decoded, because nobody can hear it.</summary>
    internal bool IsMute { get; init; }

    /// <summary>Whether the clip can play without waiting.</summary>
    public bool IsLoaded => IsMute || _decoded is { IsCompletedSuccessfully: true };

    /// <summary>Whether decoding has failed, so that the clip can never play.</summary>
    internal bool IsBroken => _decoded is { IsFaulted: true };

    /// <summary>Returns whether there is a sound with this path. Other kinds of files don't count.</summary>
    public static bool Exists(Resources resources, string path) => resources.Exists(path, ".ogg") || resources.Exists(path, ".wav");

    /// <summary>Starts to read and decode the sound. Playing the clip does this too.</summary>
    public void Load()
    {
        lock (_access)
            if (!IsLoaded)
                _decoded ??= Task.Run(Decode);
    }

    /// <summary>Frees the decoded sound. Sources that are playing it continue.</summary>
    public void Unload()
    {
        lock (_access)
            _decoded = null;
    }

    /// <summary>Returns a new reader for each source, or null while the sound is being decoded.</summary>
    internal SoundReader? TryOpen()
    {
        if (IsMute)
            return new DecodedSound(new float[2 * (int)MathF.Ceiling(Length * SilenceRate)], SilenceRate);
        Load();
        if (_decoded is not { IsCompletedSuccessfully: true, Result: var sound })
            return null;
        return sound == null ? TryOpenStream() : new DecodedSound(sound.Samples, sound.Rate);
    }

    private SoundReader? TryOpenStream()
    {
        try
        {
            return SoundReader.Open(_file.Value);
        }
        catch (Exception error)
        {
            // This runs on the thread of the sound device, which an exception would end.
            _decoded = Task.FromException<DecodedSound?>(error);
            return null;
        }
    }

    /// <summary>Returns null if the sound is decoded while it plays.</summary>
    private DecodedSound? Decode()
    {
        if (IsStreamed)
            return null;
        using var reader = SoundReader.Open(_file.Value);
        if (reader is DecodedSound done)
            return done;
        var samples = new List<float>((int)(Length * reader.Rate * 2) + 2);
        var part = new float[8192];
        while (reader.Read(part) is > 0 and var read)
            samples.AddRange(part.AsSpan(0, read));
        return new DecodedSound([.. samples], reader.Rate);
    }
}
