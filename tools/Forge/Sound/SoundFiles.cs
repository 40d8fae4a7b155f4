using OggVorbisEncoder;

namespace Kiv.Forge.Sound;

static class SoundFiles
{
    /// <summary>Writes an effect in mono, since the game places effects by their position.</summary>
    public static void WriteWav(Stream stream, Mix mix)
    {
        using var writer = new BinaryWriter(stream);
        int size = mix.Samples * 2;
        writer.Write("RIFF"u8);
        writer.Write(36 + size);
        writer.Write("WAVEfmt "u8);
        writer.Write(16);
        writer.Write((short)1);
        writer.Write((short)1);
        writer.Write(Mix.Rate);
        writer.Write(Mix.Rate * 2);
        writer.Write((short)2);
        writer.Write((short)16);
        writer.Write("data"u8);
        writer.Write(size);
        for (int i = 0; i < mix.Samples; i++)
            writer.Write((short)(Math.Clamp((mix.Left[i] + mix.Right[i]) / 2, -1, 1) * short.MaxValue));
    }

    /// <summary>Writes a sound with its exact length, so that loops have no audible seam.</summary>
    public static void WriteOgg(Stream stream, Mix mix)
    {
        const float quality = 0.5f;
        const int serial = 1, block = 1024;
        var info = VorbisInfo.InitVariableBitRate(2, Mix.Rate, quality);
        var ogg = new OggStream(serial);
        ogg.PacketIn(HeaderPacketBuilder.BuildInfoPacket(info));
        ogg.PacketIn(HeaderPacketBuilder.BuildCommentsPacket(new Comments()));
        ogg.PacketIn(HeaderPacketBuilder.BuildBooksPacket(info));
        WritePages(stream, ogg, all: true);

        var encoder = ProcessingState.Create(info);
        float[][] samples = [WithLead(mix.Left), WithLead(mix.Right)];
        int length = samples[0].Length;
        for (int start = 0; start < length; start += block)
        {
            encoder.WriteData(samples, Math.Min(block, length - start), start);
            if (start + block >= length)
                encoder.WriteEndOfStream();
            while (!ogg.Finished && encoder.PacketOut(out var packet))
            {
                ogg.PacketIn(packet);
                WritePages(stream, ogg, all: false);
            }
        }
        WritePages(stream, ogg, all: true);
    }

    /// <summary>
    /// Adds 1024 samples at the beginning, since decoders drop that many. They mirror the start, so that there is no jump.
    /// </summary>
    static float[] WithLead(float[] channel)
    {
        const int lost = 1024;
        return [.. channel.Take(lost).Reverse(), .. channel];
    }

    static void WritePages(Stream stream, OggStream ogg, bool all)
    {
        while (ogg.PageOut(out var page, all))
        {
            stream.Write(page.Header);
            stream.Write(page.Body);
        }
    }
}
