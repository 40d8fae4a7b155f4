/*
 * Packs a message with its session fields into protobuf bytes and reads them back. To send, Of
 * encodes the message into Body and keeps its type in BodyType, and ToBytes then writes the fields
 * that are set. To receive, Read splits the bytes into fields but leaves Body encoded until
 * ReadMessage or ReadBody decodes it. Cipher calls ToBytes before it encrypts and Read after it
 * has decrypted.
 */
using System.Buffers;
using System.Text;

namespace Kiv.Wire;

/// <summary>The names of the messages that the session itself needs.</summary>
public static class SessionMessages
{
    /// <summary>
    /// The underscore at the start matters: Type returns null for such a name, so ReadMessage does
    /// too. Only Multicast is matched before that rule.
    /// </summary>
    public const string PublicKey = "_pub_key";
    public const string Empty = "_empty";
    public const string Opened = "_session_opened";
    public const string Closed = "_session_closed";
    public const string Ack = "_ack";
    public const string ClientPing = "_ping_c";
    public const string ServerPing = "_ping_s";
    public const string Redirect = "_sc_redirect";
    public const string RedirectConnect = "_cs_redirect_connect";
    public const string Multicast = "_multicast";
}

/// <summary>The record in which every message is sent, in the format of protobuf. A message of type N is in field N.</summary>
public sealed record SessionEnvelope
{
    private const int Varint = 0, Fixed64 = 1, Delimited = 2, Fixed32 = 5;

    public byte[]? sid { get; init; }
    public string? msgtype { get; init; }
    public uint? seq { get; init; }

    /// <summary>The number of the next message that this side expects.</summary>
    public uint? ack { get; init; }

    public int? msgtype2 { get; init; }

    /// <summary>The number of the field with the <see cref="Body"/>; 0 if there is none.</summary>
    public MessageType BodyType { get; init; }

    /// <summary>The message, which isn't decoded yet.</summary>
    public ReadOnlyMemory<byte> Body { get; init; }

    /// <summary>
    /// The name wins over the number. An envelope with neither counts as a bare acknowledgement if
    /// it has ack.
    /// </summary>
    public string Name => msgtype ?? (msgtype2 is { } number ? MessageTable.Lookup((MessageType)number) : ack != null ? SessionMessages.Ack : "");

    /// <summary>Null for the messages of the session itself.</summary>
    public MessageType? Type => msgtype switch
    {
        null => (MessageType?)msgtype2,
        SessionMessages.Multicast => MessageType.multicast,
        ['_', ..] => null,
        _ => MessageTable.Find(msgtype),
    };

    public static SessionEnvelope Of(object message) => Of(MessageTable.TypeOf(message.GetType()), message);

    /// <summary>
    /// Multicast is sent by its name, other types by their number in msgtype2. BodyType is set
    /// either way, because ReadMessage compares it with Type.
    /// </summary>
    public static SessionEnvelope Of(MessageType type, object message) => type == MessageType.multicast
        ? Of(SessionMessages.Multicast, type, message)
        : new SessionEnvelope { msgtype2 = (int)type, BodyType = type, Body = MessageFormat.Write(message) };

    internal static SessionEnvelope Of(string name, MessageType field, object message) =>
        new() { msgtype = name, BodyType = field, Body = MessageFormat.Write(message) };

    /// <summary>
    /// Returns the message. If its type is unknown or its field is missing, returns null. If it can't be decoded, throws.
    /// </summary>
    public object? ReadMessage() =>
        Type is { } type && type == BodyType && MessageTable.GetType(type) is { } messageClass ? MessageFormat.Read(messageClass, Body) : null;

    /// <summary>
    /// Doesn't compare Type with BodyType as ReadMessage does, so the caller must already know the
    /// class. Decoding errors become a WireException.
    /// </summary>
    internal T ReadBody<T>()
    {
        try
        {
            return MessageFormat.Read<T>(Body.Span);
        }
        catch (Exception error)
        {
            throw new WireException($"{Name} can't be read: {error.Message}");
        }
    }

    public byte[] ToBytes()
    {
        var output = new ArrayBufferWriter<byte>(Body.Length + 64);
        if (sid != null)
            WriteBytes(output, 1, sid);
        if (msgtype != null)
            WriteBytes(output, 2, Encoding.UTF8.GetBytes(msgtype));
        WriteNumber(output, 3, seq);
        WriteNumber(output, 4, ack);
        WriteNumber(output, 6, (uint?)msgtype2);
        if (BodyType != 0)
            WriteBytes(output, (int)BodyType, Body.Span);
        // Cipher.Seal encrypts this array in place, so it must be a separate copy.
        return output.WrittenSpan.ToArray();
    }

    public static SessionEnvelope Read(ReadOnlyMemory<byte> bytes)
    {
        var envelope = new SessionEnvelope();
        while (!bytes.IsEmpty)
        {
            var tag = ReadVarint(ref bytes);
            // The low three bits of a tag are the wire type, the rest is the field number. The
            // bytes 18 05 in hexadecimal give tag 24, so field 3 as a varint, and seq becomes 5.
            var number = (tag & 7) == Varint ? ReadVarint(ref bytes) : 0;
            // Take gets bytes by reference, so it starts after the length that is read here. A
            // varint is already consumed and takes 0.
            var content = Take(ref bytes, (tag & 7) switch
            {
                Varint => 0,
                Fixed64 => 8,
                Delimited => ReadVarint(ref bytes),
                Fixed32 => 4,
                _ => throw new WireException("The envelope is no protobuf message."),
            });
            // Unknown fields and unexpected wire types are skipped, and the last of repeated
            // fields wins. Body is a slice of the input, which must therefore stay unchanged while
            // the envelope is in use.
            envelope = (tag >> 3, tag & 7) switch
            {
                (1, Delimited) => envelope with { sid = content.ToArray() },
                (2, Delimited) => envelope with { msgtype = Encoding.UTF8.GetString(content.Span) },
                (3, Varint) => envelope with { seq = (uint)number },
                (4, Varint) => envelope with { ack = (uint)number },
                (6, Varint) => envelope with { msgtype2 = (int)number },
                ( >= 8, Delimited) => envelope with { BodyType = (MessageType)(tag >> 3), Body = content },
                _ => envelope,
            };
        }
        return envelope;
    }

    /// <summary>Writes a session id in the form 8-4-4-4-12. The id has 16 bytes, or already is such a text with 36 characters.</summary>
    public static string StringifySessionID(byte[] id) => id.Length switch
    {
        16 => new Guid(id, bigEndian: true).ToString(),
        36 => Encoding.UTF8.GetString(id),
        _ => throw new InvalidOperationException("unacceptable obj length"),
    };

    private static ReadOnlyMemory<byte> Take(ref ReadOnlyMemory<byte> bytes, ulong length)
    {
        // Compared as ulong, so a huge length fails before the cast to int could cut it.
        if (length > (ulong)bytes.Length)
            throw new WireException("The envelope is cut short.");
        var taken = bytes[..(int)length];
        bytes = bytes[(int)length..];
        return taken;
    }

    /// <summary>
    /// Each byte adds seven bits, lowest first: AC 02 gives 44 + 2 * 128 = 300.
    /// </summary>
    private static ulong ReadVarint(ref ReadOnlyMemory<byte> bytes)
    {
        ulong value = 0;
        for (var shift = 0; shift < 64; shift += 7)
        {
            var next = Take(ref bytes, 1).Span[0];
            value |= (ulong)(next & 0x7F) << shift;
            if (next < 0x80)
                return value;
        }
        throw new WireException("A number in the envelope has no end.");
    }

    private static void WriteNumber(ArrayBufferWriter<byte> output, int field, uint? value)
    {
        // Null leaves the field out, but 0 is written, so Read can tell them apart.
        if (value == null)
            return;
        WriteVarint(output, (uint)(field << 3 | Varint));
        WriteVarint(output, value.Value);
    }

    private static void WriteBytes(ArrayBufferWriter<byte> output, int field, ReadOnlySpan<byte> bytes)
    {
        WriteVarint(output, (uint)(field << 3 | Delimited));
        WriteVarint(output, (uint)bytes.Length);
        output.Write(bytes);
    }

    private static void WriteVarint(ArrayBufferWriter<byte> output, uint value)
    {
        // The top bit announces another byte: 300 goes out as AC, then 300 / 128 = 2 as 02.
        for (; value >= 0x80; value >>= 7)
            output.Write([(byte)(value | 0x80)]);
        output.Write([(byte)value]);
    }
}
