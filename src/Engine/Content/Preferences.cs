using System.Text.Json;
using System.Text.Json.Nodes;
using Kiv.Common;

namespace Kiv.Engine.Content;

/// <summary>
/// Settings of this device, stored in one file. Call <see cref="Save"/> to write the file. Changes that aren't saved are lost when the
/// program ends.
/// </summary>
public sealed class Preferences
{
    private readonly string? _file;
    private readonly JsonObject _values;

    /// <summary>The values that this program has set or removed, and that aren't in the file yet.</summary>
    private readonly HashSet<string> _changed = [];

    /// <param name="file">Null keeps the settings only in memory.</param>
    public Preferences(string? file = null)
    {
        _file = file;
        _values = file == null ? [] : Read(file) ?? [];
    }

    public IEnumerable<string> Keys => _values.Select(entry => entry.Key);

    public bool Has(string key) => _values.ContainsKey(key);

    public string GetString(string key, string fallback = "") => Get(key, fallback);
    public int GetInt(string key, int fallback = 0) => Get(key, fallback);
    public float GetFloat(string key, float fallback = 0) => Get(key, fallback);

    public void Set(string key, string value) => Change(key, value);
    public void Set(string key, int value) => Change(key, value);
    public void Set(string key, float value) => Change(key, value);

    public void Remove(string key)
    {
        if (_values.Remove(key))
            _changed.Add(key);
    }

    /// <summary>
    /// Writes the changes. If the file can't be written, for example because the disk is full, they stay in memory until the next call.
    /// </summary>
    public void Save()
    {
        if (_file == null || _changed.Count == 0)
            return;
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(_file)!);
            // Writes to a new file and renames it, so that a crash leaves either the old or the new file, and never half of one.
            File.WriteAllText(_file + ".new", Merge(Read(_file)).ToJsonString(new JsonSerializerOptions { WriteIndented = true }));
            File.Move(_file + ".new", _file, overwrite: true);
            _changed.Clear();
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Console.Error.WriteLine($"{_file} can't be written: {error.Message}");
        }
    }

    /// <summary>Another running program may have stored other values since this one has read the file. They stay.</summary>
    private JsonObject Merge(JsonObject? stored)
    {
        if (stored == null)
            return _values;
        foreach (var key in _changed)
        {
            stored.Remove(key);
            if (_values[key] is { } value)
                stored[key] = value.DeepClone();
        }
        return stored;
    }

    private void Change(string key, JsonNode value)
    {
        _values[key] = value;
        _changed.Add(key);
    }

    private T Get<T>(string key, T fallback) => _values[key] is JsonValue value && value.TryGetValue<T>(out var found) ? found : fallback;

    // Reads every value once. JSON texts are only decoded at their first use, so damage would otherwise go unnoticed until then.
    private static void ReadAll(JsonNode? node)
    {
        if (node is JsonValue value)
            value.TryGetValue<string>(out _);
        else if (node != null)
            foreach (var inner in node is JsonObject members ? members.Select(static member => member.Value) : node.AsArray())
                ReadAll(inner);
    }

    /// <summary>Returns null if there is no file, or only a damaged one.</summary>
    private static JsonObject? Read(string file)
    {
        if (!File.Exists(file))
            return null;
        try
        {
            var values = JsonNode.Parse(ITextSource.WithoutMark(File.ReadAllBytes(file))) as JsonObject ?? throw new JsonException("No object at the top.");
            ReadAll(values);
            return values;
        }
        catch (Exception error) when (error is JsonException or ArgumentException or InvalidOperationException)
        {
            File.Move(file, file + ".damaged", overwrite: true);
            Console.Error.WriteLine($"{file} can't be read and was kept as '{Path.GetFileName(file)}.damaged': {error.Message}");
            return null;
        }
    }
}
