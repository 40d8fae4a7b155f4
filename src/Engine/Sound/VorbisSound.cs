using NVorbis;

namespace Kiv.Engine.Sound;

/// <summary>Decodes music while it plays, and can repeat it without a gap.</summary>
internal sealed class VorbisSound : SoundReader
{
    private readonly byte[] _file;
    private VorbisReader _reader;
    private Task<VorbisReader>? _next;
    private long _left;
    private float[] _single = [];

    public VorbisSound(byte[] file)
    {
        _file = file;
        _reader = Open();
        _left = _reader.TotalSamples;
    }

    public override int Rate => _reader.SampleRate;

    public override int Read(Span<float> samples)
    {
        // The music may soon start again. A new reader is prepared for that, because going back to the start misses the first sounds of
        // some files.
        if (_left < Rate)
            _next ??= Task.Run(Open);
        if (_reader.Channels == 2)
            return ReadFully(samples);
        var needed = samples.Length / 2 * _reader.Channels;
        if (_single.Length < needed)
            _single = new float[needed];
        var read = ReadFully(_single.AsSpan(0, needed)) / _reader.Channels;
        for (var i = 0; i < read; i++)
            samples[2 * i] = samples[2 * i + 1] = _single[i * _reader.Channels];
        return read * 2;
    }

    public override void Rewind()
    {
        _reader.Dispose();
        _reader = _next?.GetAwaiter().GetResult() ?? Open();
        _next = null;
        _left = _reader.TotalSamples;
    }

    public override void Dispose()
    {
        _reader.Dispose();
        _next?.ContinueWith(static opened => opened.Result.Dispose(), TaskContinuationOptions.OnlyOnRanToCompletion);
    }

    private VorbisReader Open() => new(new MemoryStream(_file));

    private int ReadFully(Span<float> samples)
    {
        // The reader returns slightly more samples than the file should contain.
        samples = samples[..(int)Math.Min(samples.Length, _left * _reader.Channels)];
        var total = 0;
        while (total < samples.Length && _reader.ReadSamples(samples[total..]) is > 0 and var read)
            total += read;
        _left -= total / _reader.Channels;
        return total;
    }
}
