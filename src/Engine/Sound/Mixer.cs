namespace Kiv.Engine.Sound;

/// <summary>Adds up the sounds of its sources, either for a sound device or into a buffer for a test.</summary>
public sealed class Mixer
{
    /// <summary>The number of samples per second, for each side.</summary>
    public const int Rate = Platform.SoundOutput.Rate;

    /// <summary>
    /// The largest number of samples in one step. Changes of volume are spread over a step, which takes about five milliseconds.
    /// </summary>
    private const int Part = 512;

    private readonly Lock _access = new();
    private readonly List<Voice> _voices = [];
    private long _frames;

    public float Volume { get; set; } = 1;

    /// <summary>The number of seconds that have been mixed so far.</summary>
    public double Time => Interlocked.Read(ref _frames) / (double)Rate;

    internal void Add(Voice voice)
    {
        lock (_access)
            _voices.Add(voice);
    }

    /// <summary>The sounds that can be heard now, for tools that check the sound.</summary>
    public IReadOnlyList<PlayingSound> Playing
    {
        get
        {
            lock (_access)
                return [.. _voices.Select(static voice => voice.Playing).OfType<PlayingSound>()];
        }
    }

    /// <summary>Whether a sound is still waiting for its file. Tools that run faster than real time have to wait for it too.</summary>
    public bool IsLoading
    {
        get
        {
            lock (_access)
                return _voices.Exists(static voice => voice.IsLoading);
        }
    }

    /// <summary>Writes the next part of the sound, in which left and right samples alternate. Can be called on any thread.</summary>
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
    /// Compresses loud samples, so that many sounds at once aren't cut off. The limit is slightly below that of the device, because the
    /// curve between two samples can be higher than the samples themselves.
    /// </summary>
    private static float Soften(float sample)
    {
        const float Knee = 0.7f, Rest = 0.13f;
        var loudness = MathF.Abs(sample);
        return loudness <= Knee ? sample : MathF.CopySign(Knee + Rest * MathF.Tanh((loudness - Knee) / Rest), sample);
    }
}

/// <param name="Started">The mixer's time at the sound's first sample.</param>
/// <param name="Volume">The volume of the louder side.</param>
public sealed record PlayingSound(AudioClip Clip, double Started, float Volume);
