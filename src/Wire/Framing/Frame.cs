using System.Globalization;
using System.Text;

namespace Kiv.Wire;

/// <summary>Thrown when the other side has broken the rules of the protocol. Only its connection ends.</summary>
public sealed class WireException(string message) : IOException(message);

/// <summary>One message as it is sent: header lines in the form "NAME:value", an empty line, and LEN bytes of content.</summary>
/// <param name="Encryption">The value of the line ENC: the number of the cipher, "-", and the data that the cipher needs.</param>
public sealed record Frame(string? Encryption, byte[] Body)
{
    public const int MaxHeaderLength = 64 << 10;
    public const int MaxBodyLength = 32 << 20;
    public const int MaxDatagramLength = 65479;

    private const int MaxHeaderFields = 32;
    private const string Version = "1";
    private const string LibraryVersion = "302";

    /// <summary>Whether this is the client's first message. It contains the version of the client's network library.</summary>
    public bool IsFirst { get; init; }

    /// <summary>In the server's greeting: random bytes for the keys of the connection.</summary>
    public string? Salt { get; init; }

    /// <summary>In the client's first message: the name that the client has used for the server.</summary>
    public string? Host { get; init; }

    public byte[] ToBytes()
    {
        var header = $"VER:{Version}\n{Line("PVER", IsFirst ? LibraryVersion : null)}LEN:{Body.Length}\n"
            + $"{Line("ENC", Encryption)}{Line("SALT", Salt)}{Line("HOST", Host)}\n";
        return [.. Encoding.ASCII.GetBytes(header), .. Body];

        static string Line(string name, string? value) => value == null ? "" : $"{name}:{value}\n";
    }

    /// <summary>Reads the frame at the start of the bytes. Returns null if it isn't complete.</summary>
    /// <param name="length">The length of the frame. If the header isn't complete, the smallest length that is still possible.</param>
    public static Frame? Read(ReadOnlySpan<byte> bytes, int maxBodyLength, out int length)
    {
        length = bytes.Length + 1;
        var headerEnd = bytes[..Math.Min(bytes.Length, MaxHeaderLength)].IndexOf("\n\n"u8);
        if (headerEnd < 0)
            return bytes.Length < MaxHeaderLength ? null : throw new WireException("The header is too long.");
        var header = ReadHeader(bytes[..headerEnd]);
        if (!int.TryParse(Required(header, "LEN"), NumberStyles.None, CultureInfo.InvariantCulture, out var bodyLength) || bodyLength > maxBodyLength)
            throw new WireException($"The length is not between 0 and {maxBodyLength}.");
        if (Required(header, "VER") != Version)
            throw new WireException($"The protocol version doesn't match. client:{Version} server:{header["VER"]}");
        if (header.ContainsKey("C"))
            throw new WireException("The message is compressed, which no session here agrees to.");
        length = headerEnd + 2 + bodyLength;
        if (bytes.Length < length)
            return null;
        return new Frame(header.GetValueOrDefault("ENC"), bytes.Slice(headerEnd + 2, bodyLength).ToArray())
        {
            IsFirst = header.ContainsKey("PVER"),
            Salt = header.GetValueOrDefault("SALT"),
            Host = header.GetValueOrDefault("HOST"),
        };
    }

    private static Dictionary<string, string> ReadHeader(ReadOnlySpan<byte> bytes)
    {
        // Reading thousands of fields takes milliseconds, and anybody can send them in a datagram.
        if (bytes.Count((byte)'\n') >= MaxHeaderFields || bytes.Count((byte)':') > 8 * MaxHeaderFields)
            throw new WireException("The header has too many fields.");
        var header = new Dictionary<string, string>(StringComparer.OrdinalIgnoreCase);
        foreach (var line in Encoding.ASCII.GetString(bytes).Split('\n'))
            if (line.Split(':') is [var name, var value])
                header[name] = value;
        return header;
    }

    private static string Required(Dictionary<string, string> header, string name) =>
        header.GetValueOrDefault(name) ?? throw new WireException($"Message header is invalid. It doesn't have '{name}' field");
}
