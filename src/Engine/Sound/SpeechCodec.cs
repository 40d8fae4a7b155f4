using Concentus;
using Concentus.Enums;

namespace Kiv.Engine.Sound;

/// <summary>Speech as a small file: Opus packets of 20 ms, each behind a byte with its length. Ten seconds take about 30 kB.</summary>
public static class SpeechCodec
{
    /// <summary>Samples a second, of one channel.</summary>
    public const int Rate = 16000;

    private const int Frame = Rate / 50;
    private const int MostFrames = 11 * 50;

    // Untrusted files must never reach a native library that the system happens to have.
    static SpeechCodec() => OpusCodecFactory.AttemptToUseNativeLibrary = false;

    public static byte[] Encode(ReadOnlySpan<float> samples)
    {
        using var encoder = OpusCodecFactory.CreateEncoder(Rate, 1, OpusApplication.OPUS_APPLICATION_VOIP);
        (encoder.Bitrate, encoder.Complexity) = (24000, 3);
        var (file, packet) = (new List<byte>(), new byte[byte.MaxValue]);
        for (; samples.Length >= Frame; samples = samples[Frame..])
        {
            var length = encoder.Encode(samples[..Frame], Frame, packet, packet.Length);
            file.Add((byte)length);
            file.AddRange(packet.AsSpan(0, length));
        }
        return [.. file];
    }

    /// <summary>Throws for a damaged file, and stops after eleven seconds.</summary>
    public static AudioClip Decode(ReadOnlySpan<byte> file)
    {
        using var decoder = OpusCodecFactory.CreateDecoder(Rate, 2);
        var (samples, frame) = (new List<float>(), new float[2 * Frame]);
        for (var count = 0; file.Length > 0 && count < MostFrames; count++, file = file[(1 + file[0])..])
            samples.AddRange(frame.AsSpan(0, 2 * decoder.Decode(file.Slice(1, file[0]), frame, Frame)));
        return new AudioClip("speech", [.. samples], Rate);
    }
}
