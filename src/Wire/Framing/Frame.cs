using System.Globalization;
using System.Text;

namespace Kiv.Wire;

/// <summary>The peer broke the rules of the wire. Its connection ends, and nothing else follows.</summary>
public sealed class WireException(string message) : IOException(message);

/// <summary>One message as it travels: header lines "NAME:value", an empty line, and a body of LEN bytes.</summary>
/// <param name="Encryption">The value of ENC: a cipher's number, "-", and what that cipher has to say.</param>
public sealed record Frame(string? Encryption, byte[] Body)
{
    public const int MaxHeaderLength = 64 << 10;
    public const int MaxBodyLength = 32 << 20;
    public const int MaxDatagramLength = 65479;

    private const int MaxHeaderFields = 32;
    private const string Version = "1";
    private const string LibraryVersion = "302";

    /// <summary>A client's first message names the version of its library.</summary>
    public bool IsFirst { get; init; }

    /// <summary>In the server's greeting: its share of the connection's keys.</summary>
    public string? Salt { get; init; }

    /// <summary>In the client's first message: the name by which it called the server.</summary>
    public string? Host { get; init; }

    public byte[] ToBytes()
    {
        var header = $"VER:{Version}\n{Line("PVER", IsFirst ? LibraryVersion : null)}LEN:{Body.Length}\n"
            + $"{Line("ENC", Encryption)}{Line("SALT", Salt)}{Line("HOST", Host)}\n";
        return [.. Encoding.ASCII.GetBytes(header), .. Body];

        static string Line(string name, string? value) => value == null ? "" : $"{name}:{value}\n";
    }

    /// <summary>The frame at the start of the bytes, or null while it isn't all there.</summary>
    /// <param name="length">The frame's length; the least that it can have while its header isn't all there.</param>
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
        // Taking thousands of fields apart costs milliseconds, and anybody can send them in a datagram.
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
