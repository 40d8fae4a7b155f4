using Kiv.Engine.Content;

namespace Kiv.Engine.Sound;

/// <summary>
/// A sound file. Short ones are read and decoded once, off the main thread; long ones, that is music, while they play.
/// </summary>
public sealed class AudioClip
{
    private const float LongestDecoded = 15;
    private const int SilenceRate = 200;

    private readonly Lazy<byte[]> _file;
    private readonly Lazy<float> _length;
    private readonly Lock _access = new();
    private Task<DecodedSound?>? _decoded;

    /// <param name="read">Runs once, on the thread that first needs the file.</param>
    public AudioClip(string name, Func<byte[]> read)
    {
        Name = name;
        _file = new(read);
        _length = new(() => SoundReader.Measure(_file.Value));
    }

    /// <summary>A short sound that is decoded already, left and right in turn. It can't be unloaded.</summary>
    internal AudioClip(string name, float[] samples, int rate)
    {
        Name = name;
        _file = new([]);
        _length = new(samples.Length / 2f / rate);
        _decoded = Task.FromResult<DecodedSound?>(new(samples, rate));
    }

    public string Name { get; }

    /// <summary>Another take, with which a loop goes on where this one ends.</summary>
    public AudioClip? Next { get; set; }

    /// <summary>In seconds.</summary>
    public float Length => _length.Value;

    public bool IsStreamed => Length > LongestDecoded;

    /// <summary>Nobody can hear it: it plays as silence of its length, and is never decoded.</summary>
    internal bool IsMute { get; init; }

    /// <summary>Plays without waiting.</summary>
    public bool IsLoaded => IsMute || _decoded is { IsCompletedSuccessfully: true };

    /// <summary>It could not be decoded and will never sound.</summary>
    internal bool IsBroken => _decoded is { IsFaulted: true };

    /// <summary>Whether a sound lies under the path, not just any file.</summary>
    public static bool Exists(Resources resources, string path) => resources.Exists(path, ".ogg") || resources.Exists(path, ".wav");

    /// <summary>Begins to read and decode. Playing does it too.</summary>
    public void Load()
    {
        lock (_access)
            if (!IsLoaded)
                _decoded ??= Task.Run(Decode);
    }

    /// <summary>Frees the decoded sound; sources that play it go on.</summary>
    public void Unload()
    {
        lock (_access)
            _decoded = null;
    }

    /// <summary>A reader of its own for each who plays it; null while it is being decoded.</summary>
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
            // This is the sound card's thread, which nothing may end.
            _decoded = Task.FromException<DecodedSound?>(error);
            return null;
        }
    }

    /// <summary>Null for a stream.</summary>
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
