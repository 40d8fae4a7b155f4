using System.Reflection;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Kiv.Server;

/// <summary>
/// The stored objects as one transaction sees them. Change them in place: at the end, either all changes are written or none. Each
/// transaction reads the objects again, so don't keep any of them afterwards.
/// </summary>
public sealed class Documents
{
    private static readonly JsonSerializerOptions Json = new()
    {
        IgnoreReadOnlyProperties = true,
        DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingNull,
        Converters = { new MessageConverter() },
    };

    private readonly Database _database;
    private readonly HashSet<(Type Type, string Key)> _newOwn = [];
    private readonly Dictionary<(Type Type, string Key), Entry> _entries = [];

    internal Documents(Database database) => _database = database;

    /// <summary>Serializes one object of every stored class, so that the first real use is fast. May run on any thread.</summary>
    internal static void Rehearse()
    {
        foreach (var type in typeof(Documents).Assembly.GetTypes())
            if (type.IsDefined(typeof(StoredAttribute)) && type.GetConstructor(Type.EmptyTypes) != null)
                Deserialize(type, Serialize(Activator.CreateInstance(type)!));
    }

    public T? Find<T>(string key) where T : class => (T?)Load<T>(key).Value;

    /// <summary>Returns the document. If there is none, this is a new one, which is stored only if you change it.</summary>
    public T Get<T>(string key = "") where T : class, new()
    {
        var entry = Load<T>(key);
        if (entry.Value == null)
        {
            entry.Value = new T();
            entry.Original ??= Serialize(entry.Value);
        }
        return (T)entry.Value;
    }

    public void Put<T>(string key, T document) where T : class
    {
        var entry = Load<T>(key);
        (entry.Value, entry.Original) = (document, []);
    }

    public void Remove<T>(string key) where T : class => Load<T>(key).Value = null;

    /// <summary>The keys of all documents of this class, in ordinal order.</summary>
    public List<string> Keys<T>() where T : class
    {
        var keys = new SortedSet<string>(_database.ListKeys(Place<T>.Value), StringComparer.Ordinal);
        foreach (var ((type, key), entry) in _entries)
            if (type == typeof(T))
                _ = entry.Value == null ? keys.Remove(key) : keys.Add(key);
        return [.. keys];
    }

    /// <summary>
    /// A part of the keys, in ordinal order, without this transaction's changes. Use this for work that must
    /// not take longer when there are more accounts.
    /// </summary>
    public List<string> Keys<T>(string from, int most) where T : class => _database.ListKeys(Place<T>.Value, from, most);

    /// <summary>Reads all documents of this class. This is fast enough for a few hundred.</summary>
    public IEnumerable<(string Key, T Document)> All<T>() where T : class => Keys<T>().Select(key => (key, Find<T>(key)!));

    /// <summary>
    /// The documents of this class that this call has used. Null stands for one that doesn't exist, or that the call has removed.
    /// </summary>
    internal IEnumerable<(string Key, T? Document)> Used<T>() where T : class =>
        _entries.Where(static entry => entry.Key.Type == typeof(T)).Select(static entry => (entry.Key.Key, (T?)entry.Value.Value));

    /// <summary>
    /// Reads a part of all documents of this class: the properties that <typeparamref name="TPart"/> has too. This is much faster than
    /// <see cref="All{T}"/>.
    /// </summary>
    internal IEnumerable<(string Key, TPart Part)> ReadParts<T, TPart>() where T : class =>
        _database.ReadAll(Place<T>.Value).Select(static row => (row.Key, (TPart)Deserialize(typeof(TPart), row.Json)!));

    /// <summary>Returns a number that this counter has never returned before.</summary>
    public long NextId(string counter, long first = 1)
    {
        var state = Get<Counter>(counter);
        return state.Last = Math.Max(state.Last + 1, first);
    }

    /// <inheritdoc cref="Database.GetRoom"/>
    public long GetRoom() => _database.GetRoom();

    /// <summary>Like <see cref="Get{T}"/>, but the document is deleted together with its account.</summary>
    internal T GetOwn<T>(string openId) where T : class, new()
    {
        if (Find<T>(openId) == null)
            _newOwn.Add((typeof(T), openId));
        return Get<T>(openId);
    }

    /// <summary>
    /// Deletes the documents that <see cref="GetOwn{T}"/> created for this account, and all transient ones with its id. Other stored ones may
    /// have the same key by chance, and stay.
    /// </summary>
    internal void RemoveOwn(string openId)
    {
        var (names, remove) = (Get<OwnKinds>(openId).Names, typeof(Documents).GetMethod(nameof(Remove))!);
        foreach (var type in typeof(Documents).Assembly.GetTypes())
        {
            if (_newOwn.Remove((type, openId))
                || (type.GetCustomAttribute<StoredAttribute>() is { } place && (place.IsTransient || names.Contains(place.Kind))))
                remove.MakeGenericMethod(type).Invoke(this, [openId]);
        }
        Remove<OwnKinds>(openId);
    }

    internal void Commit()
    {
        foreach (var own in _newOwn)
        {
            // On a full disk, a note about a document that isn't stored would stop the whole call.
            if (_entries[own] is { Place.IsTransient: false, Value: { } value } made && !Serialize(value).AsSpan().SequenceEqual(made.Original))
                Get<OwnKinds>(own.Key).Names.Add(made.Place.Kind);
        }
        var changes = new List<Change>();
        foreach (var ((_, key), entry) in _entries)
        {
            var json = entry.Value == null ? null : Serialize(entry.Value);
            if (json == null ? entry.Original != null : !json.AsSpan().SequenceEqual(entry.Original))
                changes.Add(new Change(entry.Place, key, json));
        }
        _database.Write(changes);
    }

    private static byte[] Serialize(object document) =>
        document is RawDocument raw ? raw.Bytes : JsonSerializer.SerializeToUtf8Bytes(document, document.GetType(), Json);

    private static object? Deserialize(Type type, byte[] text)
    {
        if (!type.IsAssignableTo(typeof(RawDocument)))
            return JsonSerializer.Deserialize(text, type, Json);
        var document = (RawDocument)Activator.CreateInstance(type)!;
        document.Bytes = text;
        return document;
    }

    private Entry Load<T>(string key)
    {
        if (_entries.TryGetValue((typeof(T), key), out var entry))
            return entry;
        var json = _database.Read(Place<T>.Value, key);
        var value = json == null ? null : Deserialize(typeof(T), json);
        return _entries[(typeof(T), key)] = new Entry(Place<T>.Value) { Original = json, Value = value };
    }

    private sealed class Entry(StoredAttribute place)
    {
        public StoredAttribute Place => place;
        public byte[]? Original { get; set; }
        public object? Value { get; set; }
    }

    private static class Place<T>
    {
        public static readonly StoredAttribute Value =
            typeof(T).GetCustomAttribute<StoredAttribute>() ?? throw new InvalidOperationException($"{typeof(T).Name} needs a [Stored] attribute.");
    }

    [Stored("own-kinds")]
    private sealed class OwnKinds
    {
        public HashSet<string> Names { get; set; } = [];
    }

    [Stored("counter")]
    private sealed class Counter
    {
        public long Last { get; set; }
    }

    /// <summary>Stores protocol records in their own format, since JSON can't distinguish absent fields from empty ones.</summary>
    private sealed class MessageConverter : JsonConverter<object>
    {
        public override bool CanConvert(Type type) => type.IsAssignableTo(typeof(ProtoBuf.IExtensible));

        public override object Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) =>
            MessageFormat.Read(type, reader.GetBytesFromBase64());

        public override void Write(Utf8JsonWriter writer, object value, JsonSerializerOptions options) =>
            writer.WriteBase64StringValue(MessageFormat.Write(value));
    }
}
