namespace Kiv.Engine.Sound;

/// <summary>Adds up what its sources play: for a device, or into a buffer for a test.</summary>
public sealed class Mixer
{
    /// <summary>Samples a second for each side.</summary>
    public const int Rate = Platform.SoundOutput.Rate;

    /// <summary>Sounds change their volume over this many samples at most, which is about five milliseconds.</summary>
    private const int Part = 512;

    private readonly Lock _access = new();
    private readonly List<Voice> _voices = [];
    private long _frames;

    public float Volume { get; set; } = 1;

    /// <summary>Seconds mixed so far.</summary>
    public double Time => Interlocked.Read(ref _frames) / (double)Rate;

    internal void Add(Voice voice)
    {
        lock (_access)
            _voices.Add(voice);
    }

    /// <summary>What can be heard now, for tools that watch the sound.</summary>
    public IReadOnlyList<PlayingSound> Playing
    {
        get
        {
            lock (_access)
                return [.. _voices.Select(static voice => voice.Playing).OfType<PlayingSound>()];
        }
    }

    /// <summary>Whether a sound still waits for its file. Tools that run faster than time wait for it, too.</summary>
    public bool IsLoading
    {
        get
        {
            lock (_access)
                return _voices.Exists(static voice => voice.IsLoading);
        }
    }

    /// <summary>Writes the next part of the sound, left and right in turn. Any thread may ask for it.</summary>
    public void Mix(Span<float> output)
    {
        output.Clear();
        lock (_access)
            for (var start = 0; start < output.Length; start += Part)
            {
                var part = output.Slice(start, Math.Min(Part, output.Length - start));
                foreach (var voice in _voices)
                    voice.Mix(part, Volume, Time);
                _voices.RemoveAll(static voice => voice.IsSilent);
                Interlocked.Add(ref _frames, part.Length / 2);
            }
        foreach (ref var sample in output)
            sample = Soften(sample);
    }

    /// <summary>
    /// Many loud sounds at once press against the ceiling instead of breaking through it. It lies a little lower than the device's,
    /// since a loudspeaker swings beyond the samples.
    /// </summary>
    private static float Soften(float sample)
    {
        const float Knee = 0.7f, Rest = 0.13f;
        var loudness = MathF.Abs(sample);
        return loudness <= Knee ? sample : MathF.CopySign(Knee + Rest * MathF.Tanh((loudness - Knee) / Rest), sample);
    }
}

/// <param name="Started">The mixer's time of its first sample.</param>
/// <param name="Volume">The louder side's.</param>
public sealed record PlayingSound(AudioClip Clip, double Started, float Volume);
