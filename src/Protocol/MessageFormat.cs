using System.Buffers;
using System.Collections;
using System.Collections.Concurrent;
using System.Reflection;
using ProtoBuf;
using ProtoBuf.Meta;

namespace Kiv.Protocol;

/// <summary>
/// Writes and reads the content of messages. Fields and enum values that this version of the program doesn't have are kept.
/// </summary>
public static class MessageFormat
{
    private static readonly ConcurrentDictionary<Type, PropertyInfo[]> Inner = [];
    [ThreadStatic] private static FixedBuffer? _writer;
    private static readonly RuntimeTypeModel Model = RuntimeTypeModel.Default;

    // PERF: without compiled code, a message takes a few microseconds longer. Compiling it takes milliseconds, most of them during the start.
    static MessageFormat() => Model.AutoCompile = false;

    public static byte[] Write(object message)
    {
        using var stream = new MemoryStream();
        Model.Serialize(stream, message);
        return stream.ToArray();
    }

    /// <summary>Writes into a buffer that can be used again. Returns the length.</summary>
    public static int Write<T>(T message, byte[] buffer)
    {
        // PERF: messages are written many times a second, so the writer is kept.
        var writer = _writer ??= new FixedBuffer();
        writer.Begin(buffer);
        Model.Serialize(writer, message);
        return writer.Length;
    }

    public static T Read<T>(ReadOnlySpan<byte> body) => Model.Deserialize<T>(body);

    public static object Read(Type type, ReadOnlyMemory<byte> body) => Model.Deserialize(type, body);

    /// <summary>
    /// Removes all fields that this version doesn't have, from the message and from all records in it. They can contain anything, and the
    /// server must not send the data of one client to others.
    /// </summary>
    /// <exception cref="InvalidDataException">A list in the message has more entries than <paramref name="longestList"/>.</exception>
    public static void DropUnknown(object message, int longestList)
    {
        (((IExtensible)message).GetExtensionObject(false) as IExtensionResettable)?.Reset();
        foreach (var field in Inner.GetOrAdd(message.GetType(), FindInner))
        {
            var value = field.GetValue(message);
            if (value is IList list)
            {
                if (list.Count > longestList)
                    throw new InvalidDataException($"{message.GetType().Name}.{field.Name} has {list.Count} entries.");
                if (value is IEnumerable<IExtensible> records)
                    foreach (var record in records)
                        DropUnknown(record, longestList);
            }
            else if (value != null)
            {
                DropUnknown(value, longestList);
            }
        }

        static PropertyInfo[] FindInner(Type type) => [.. type.GetProperties().Where(static field =>
            field.PropertyType.IsAssignableTo(typeof(IExtensible)) || (field.PropertyType.IsGenericType && field.PropertyType.IsAssignableTo(typeof(IList))))];
    }

    /// <summary>
    /// Prepares requests and their replies on another thread, because the first use of a message takes some milliseconds.
    /// </summary>
    public static Task Prepare(IReadOnlyList<MessageType> requests) => Task.Run(() =>
    {
        foreach (var type in requests.Concat(requests.Select(MessageTable.GetReply).OfType<MessageType>()))
            if (MessageTable.GetType(type) is { } messageClass)
                Prepare(messageClass);
    });

    public static void Prepare(Type messageClass) => Read(messageClass, Write(CreateSample(messageClass)));

    /// <summary>Creates a message that has every possible record in it, and one entry in each list.</summary>
    public static object CreateSample(Type messageClass)
    {
        var message = Activator.CreateInstance(messageClass)!;
        foreach (var field in messageClass.GetProperties())
        {
            if (field.GetValue(message) is IList list && field.PropertyType.GenericTypeArguments is [var element])
                list.Add(element == typeof(string) ? "" : CreateSample(element));
            else if (field.PropertyType.IsDefined(typeof(ProtoContractAttribute), false) && !field.PropertyType.IsEnum)
                field.SetValue(message, CreateSample(field.PropertyType));
        }
        return message;
    }

    private sealed class FixedBuffer : IBufferWriter<byte>
    {
        private byte[] _buffer = [];

        public int Length { get; private set; }

        public void Begin(byte[] buffer) => (_buffer, Length) = (buffer, 0);

        public void Advance(int count) => Length += count;

        public Memory<byte> GetMemory(int sizeHint = 0) => _buffer.AsMemory(Length);

        public Span<byte> GetSpan(int sizeHint = 0) => _buffer.AsSpan(Length);
    }
}
