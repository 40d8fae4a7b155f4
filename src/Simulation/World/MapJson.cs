using System.Text.Json;

namespace Kiv.Simulation.World;

/// <summary>Reads values from map files. Values can be missing.</summary>
internal static class MapJson
{
    public static JsonElement? Find(this JsonElement node, string key) =>
        node.ValueKind == JsonValueKind.Object && node.TryGetProperty(key, out var value)
            && value.ValueKind != JsonValueKind.Null
            ? value
            : null;

    public static int Int(this JsonElement node, string key, int fallback = 0) =>
        node.Find(key)?.GetInt32() ?? fallback;

    public static bool Bool(this JsonElement node, string key) => node.Find(key)?.GetBoolean() ?? false;

    public static string? Text(this JsonElement node, string key) => node.Find(key)?.GetString();

    public static StCellCoord Cell(this JsonElement node) => new(node.Int("col"), node.Int("row"));

    /// <summary>Returns the entries of a list. If there is no such list, returns none.</summary>
    public static IEnumerable<JsonElement> List(this JsonElement node, string key) =>
        node.Find(key) is { ValueKind: JsonValueKind.Array } list ? list.EnumerateArray() : [];
}
