using System.Buffers.Binary;
using System.IO.Compression;
using System.Text;

namespace Kiv.Common;

/// <summary>Packs and unpacks tables and maps, which the server sends packed.</summary>
public static class GZip
{
    /// <summary>This limit is needed because a few packed bytes can unpack to any size.</summary>
    public const int MaxLength = 64 << 20;

    public static byte[] Compress(ReadOnlySpan<byte> bytes)
    {
        using var packed = new MemoryStream();
        using (var stream = new GZipStream(packed, CompressionLevel.Fastest))
            stream.Write(bytes);
        return packed.ToArray();
    }

    /// <summary>
    /// Returns null if the content is empty. Throws <see cref="InvalidDataException"/> if the data is damaged, incomplete or too large.
    /// </summary>
    public static byte[]? ExtractBytes(byte[] packed)
    {
        using var stream = new GZipStream(new MemoryStream(packed), CompressionMode.Decompress);
        using var plain = new MemoryStream();
        Span<byte> step = stackalloc byte[4096];
        for (int count; (count = stream.Read(step)) > 0;)
        {
            if (plain.Length + count > MaxLength)
                throw new InvalidDataException($"The data unpacks to more than {MaxLength} bytes.");
            plain.Write(step[..count]);
        }
        // The stream doesn't notice if the end is missing. Complete data ends with the unpacked length.
        if (packed.Length < 18 || BinaryPrimitives.ReadUInt32LittleEndian(packed.AsSpan(^4)) != plain.Length)
            throw new InvalidDataException("The packed data is cut short.");
        return plain.Length == 0 ? null : plain.ToArray();
    }

    public static string ExtractString(byte[] packed) => Encoding.UTF8.GetString(ExtractBytes(packed) ?? []);
}
