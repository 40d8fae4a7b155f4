using System.Text.Json;
using Kiv.Tables.Match;

namespace Kiv.Client.Match;

// The file format of replays. A file has four blocks in a fixed order, and each block begins with its tag. All numbers are little-endian
// with 32 bits.
public sealed partial class GameReplayContext
{
    private const int Version = (int)KivProtocolVersion.KIV_PROTOCOL_VERSION;
    private const int RecordHeaderLength = 12;

    private static readonly JsonSerializerOptions TableJson = new() { PropertyNamingPolicy = JsonNamingPolicy.SnakeCaseLower };

    private enum EChunk { kVersion = 4097, kMessages, kMetaJson, kEnd }

    /// <summary>
    /// Writes an empty replay to prepare the JSON serializer, which is slow when it is used for the first time. Call this on another thread
    /// before the first match.
    /// </summary>
    public static void Rehearse()
    {
        JsonSerializer.SerializeToNode(new InGameConfigTable.InGameData(), TableJson);
        new GameReplayContext().SerializeBinary();
    }

    /// <exception cref="FormatException">The data isn't a replay, has another version, is incomplete or damaged.</exception>
    public static GameReplayContext ParseProtobuf(byte[] src)
    {
        using var reader = new BinaryReader(new MemoryStream(src));
        try
        {
            Expect(reader, EChunk.kVersion);
            if (reader.ReadInt32() is not Version and var version)
                throw new FormatException($"version: {version} is invalid format to read");
            Expect(reader, EChunk.kMessages);
            var messages = new Queue<StMessage>();
            for (var count = reader.ReadInt32(); count > 0; count--)
                messages.Enqueue(ReadRecord(Take(reader, reader.ReadInt32())));
            Expect(reader, EChunk.kMetaJson);
            var meta = JsonSerializer.Deserialize<StMetaInfo>(Take(reader, reader.Read7BitEncodedInt()));
            Expect(reader, EChunk.kEnd);
            return new() { Messages = messages, MetaInfo = meta };
        }
        catch (Exception error) when (error is EndOfStreamException or JsonException)
        {
            throw new FormatException($"the replay is cut off or damaged: {error.Message}", error);
        }
    }

    public byte[] SerializeBinary()
    {
        var bytes = new MemoryStream();
        using var writer = new BinaryWriter(bytes);
        foreach (var number in (int[])[(int)EChunk.kVersion, Version, (int)EChunk.kMessages, Messages.Count])
            writer.Write(number);
        foreach (var record in Messages)
        {
            foreach (var number in (int[])[RecordHeaderLength + record.Body.Length, (int)record.Timestamp, record.Body.Length, (int)record.MessageType])
                writer.Write(number);
            writer.Write(record.Body);
        }
        writer.Write((int)EChunk.kMetaJson);
        writer.Write(JsonSerializer.Serialize(MetaInfo));
        writer.Write((int)EChunk.kEnd);
        return bytes.ToArray();
    }

    private static void Expect(BinaryReader reader, EChunk chunk)
    {
        if (reader.ReadInt32() != (int)chunk)
            throw new FormatException($"chunk: {chunk} read failure");
    }

    /// <summary>Reads the next bytes. Throws if the length is negative or larger than the rest of the file.</summary>
    private static byte[] Take(BinaryReader reader, int length) =>
        length >= 0 && length <= reader.BaseStream.Length - reader.BaseStream.Position ? reader.ReadBytes(length) : throw new EndOfStreamException();

    private static StMessage ReadRecord(byte[] record)
    {
        using var reader = new BinaryReader(new MemoryStream(record));
        var timestamp = reader.ReadUInt32();
        var length = reader.ReadInt32();
        var type = (MessageType)reader.ReadInt32();
        return new(timestamp, type, reader.ReadBytes(Math.Clamp(length, 0, record.Length - RecordHeaderLength)));
    }
}
