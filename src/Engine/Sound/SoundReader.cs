/*
 * Gives playback one way to read samples, whatever format the sound has. The first four bytes of a
 * file choose the path: Ogg data gets a streaming reader that decodes during playback, while WAV
 * data is decoded at once into 16-bit samples that a reader in memory serves. Playback calls Read
 * repeatedly until it returns 0, then either rewinds or disposes the reader. Measuring takes a
 * separate path that finds the length from headers and sizes without decoding samples.
 */
using System.Buffers.Binary;

namespace Kiv.Engine.Sound;

/// <summary>Reads a sound from its start to its end. Each source needs a reader of its own, and uses it on a single thread.</summary>
internal abstract class SoundReader : IDisposable
{
    public abstract int Rate { get; }

    /// <summary>Fills the array with alternating left and right samples. Returns fewer than requested only at the end.</summary>
    public abstract int Read(Span<float> samples);

    public abstract void Rewind();

    public virtual void Dispose() { }

    public static SoundReader Open(byte[] file) =>
        file.AsSpan().StartsWith("OggS"u8) ? new VorbisSound(file)
        : file.AsSpan().StartsWith("RIFF"u8) ? WavFile.Read(file)
        : throw new InvalidDataException("Sounds are Ogg Vorbis or WAV files.");

    /// <summary>Returns the length in seconds. Only the headers of the file are read.</summary>
    public static float Measure(ReadOnlySpan<byte> file) =>
        file.StartsWith("OggS"u8) ? MeasureOgg(file)
        : file.StartsWith("RIFF"u8) ? WavFile.Measure(file)
        : throw new InvalidDataException("Sounds are Ogg Vorbis or WAV files.");

    /// <summary>The first packet contains the sample rate. Each page contains the number of samples up to its end.</summary>
    private static float MeasureOgg(ReadOnlySpan<byte> file)
    {
        // The last of the 27 fixed header bytes counts the segments, whose sizes follow it. The
        // rate comes after 7 bytes of packet type and name, 4 of version and 1 of channels, so at
        // 12.
        const int PageHead = 27, SamplesAt = 6, RateAt = 12;
        var (rate, samples) = (0, 0L);
        for (var page = file; page.Length >= PageHead && page.StartsWith("OggS"u8) && page.Length >= PageHead + page[PageHead - 1];)
        {
            var body = page[(PageHead + page[PageHead - 1])..];
            if (rate == 0 && body.StartsWith("\u0001vorbis"u8) && body.Length >= RateAt + sizeof(int))
                rate = BinaryPrimitives.ReadInt32LittleEndian(body[RateAt..]);
            // A page on which no packet ends stores -1 here, so the largest value is kept instead
            // of the last one.
            samples = Math.Max(samples, BinaryPrimitives.ReadInt64LittleEndian(page[SamplesAt..]));
            var size = 0;
            foreach (var segment in page.Slice(PageHead, page[PageHead - 1]))
                size += segment;
            // The sizes add up to the length of the body: 255, 255 and 10 give 520. If the file is
            // cut off, the rest is empty and the loop ends.
            page = body[Math.Min(size, body.Length)..];
        }
        return rate > 0 ? (float)samples / rate : throw new InvalidDataException("The Ogg file holds no sound.");
    }
}

/// <summary>A sound in memory. It has 16 bits for each sample, and needs a single channel if both sides are the same.</summary>
internal sealed class DecodedSound(short[] samples, int channels, int rate) : SoundReader
{
    /// <summary>
    /// Counts frames, not array items. Readers made by Open share the array, but each has its own
    /// position.
    /// </summary>
    private int _next;

    public override int Rate => rate;

    public float Length => (float)(samples.Length / channels) / rate;

    /// <summary>
    /// Returns the number of floats written, which is twice the frames, and 0 at the end. With one
    /// channel, both indexes are the same, so both sides get the same sample.
    /// </summary>
    public override int Read(Span<float> target)
    {
        var frames = Math.Min(target.Length / 2, samples.Length / channels - _next);
        for (var i = 0; i < frames; i++)
        {
            var at = (_next + i) * channels;
            (target[2 * i], target[2 * i + 1]) = (samples[at] / 32768f, samples[at + channels - 1] / 32768f);
        }
        _next += frames;
        return 2 * frames;
    }

    public override void Rewind() => _next = 0;

    /// <summary>Returns a new reader for the same samples, which starts at the beginning.</summary>
    public DecodedSound Open() => new(samples, channels, rate);

    /// <summary>
    /// Full volume needs the clamp: 1 becomes 32768, which is one too many for a short, and is
    /// stored as 32767.
    /// </summary>
    public static short ToSample(float value) => (short)Math.Clamp(MathF.Round(value * 32768), short.MinValue, short.MaxValue);
}

internal static class WavFile
{
    public static DecodedSound Read(ReadOnlySpan<byte> file)
    {
        var data = FindData(file, out var layout);
        return new DecodedSound(Decode(data, layout), Math.Min(layout.Channels, 2), layout.Rate);
    }

    public static float Measure(ReadOnlySpan<byte> file) => (float)(FindData(file, out var layout).Length / layout.FrameSize) / layout.Rate;

    /// <summary>
    /// The format must come before the data, because a data chunk without known channels and rate
    /// is skipped. Only 16 or 32 bits get through, so the frame size that callers divide by is
    /// never zero.
    /// </summary>
    private static ReadOnlySpan<byte> FindData(ReadOnlySpan<byte> file, out Layout layout)
    {
        var format = 0;
        var channels = 0;
        var rate = 0;
        var bits = 0;
        // The first 12 bytes are the RIFF header. Each chunk then has a name of 4 bytes and a size
        // of 4 bytes.
        for (var at = 12; at + 8 <= file.Length;)
        {
            var size = BinaryPrimitives.ReadInt32LittleEndian(file[(at + 4)..]);
            // A size that is negative or goes beyond the file is cut to what is there.
            var chunk = file.Slice(at + 8, Math.Clamp(size, 0, file.Length - at - 8));
            if (file.Slice(at, 4).SequenceEqual("fmt "u8) && chunk.Length >= 16)
            {
                format = BinaryPrimitives.ReadInt16LittleEndian(chunk);
                channels = BinaryPrimitives.ReadInt16LittleEndian(chunk[2..]);
                rate = BinaryPrimitives.ReadInt32LittleEndian(chunk[4..]);
                bits = BinaryPrimitives.ReadInt16LittleEndian(chunk[14..]);
            }
            else if (file.Slice(at, 4).SequenceEqual("data"u8) && channels > 0 && rate > 0)
            {
                layout = new Layout(IsFloat: format == 3 && bits == 32, channels, rate, bits);
                return layout.IsFloat || bits == 16 ? chunk : throw new InvalidDataException("WAV files have 16 bits a sample, or 32 as floating point.");
            }
            // Chunks start at even offsets, so one of 5 bytes takes 8 + 5 + 1 = 14.
            at += 8 + chunk.Length + (chunk.Length & 1);
        }
        throw new InvalidDataException("The WAV file holds no sound.");
    }

    private static short[] Decode(ReadOnlySpan<byte> data, Layout layout)
    {
        var ((isFloat, channels, _, bits), size) = (layout, layout.FrameSize);
        var kept = Math.Min(channels, 2);
        var samples = new short[data.Length / size * kept];
        for (var i = 0; i < samples.Length; i++)
        {
            // Only the first two channels are kept. With six channels of 16 bits, a frame has 12
            // bytes, and sample 3 is read at 1 * 12 + 1 * 2 = 14, the right side of the second
            // frame.
            var sample = data[(i / kept * size + i % kept * bits / 8)..];
            samples[i] = isFloat
                ? DecodedSound.ToSample(BinaryPrimitives.ReadSingleLittleEndian(sample))
                : BinaryPrimitives.ReadInt16LittleEndian(sample);
        }
        return samples;
    }

    private readonly record struct Layout(bool IsFloat, int Channels, int Rate, int Bits)
    {
        public int FrameSize => Bits / 8 * Channels;
    }
}
