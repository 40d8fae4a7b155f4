using Concentus;
using Concentus.Enums;

namespace Kiv.Engine.Sound;

/// <summary>
/// Stores speech in small files. They contain Opus packets of 20 ms, and a byte with the length before each packet. Ten seconds need about
/// 30 kB.
/// </summary>
public static class SpeechCodec
{
    /// <summary>The number of samples per second. There is a single channel.</summary>
    public const int Rate = 16000;

    private const int Frame = Rate / 50;
    private const int MostFrames = 11 * 50;

    // The files come from other players, so they must never reach a native library that is installed on the computer.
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

    /// <summary>Throws if the file is damaged. Decodes at most eleven seconds.</summary>
    public static AudioClip Decode(ReadOnlySpan<byte> file)
    {
        using var decoder = OpusCodecFactory.CreateDecoder(Rate, 1);
        var (samples, frame) = (new List<short>(), new short[Frame]);
        for (var count = 0; file.Length > 0 && count < MostFrames; count++, file = file[(1 + file[0])..])
            samples.AddRange(frame.AsSpan(0, decoder.Decode(file.Slice(1, file[0]), frame, Frame)));
        return new AudioClip("speech", new DecodedSound([.. samples], 1, Rate));
    }
}
