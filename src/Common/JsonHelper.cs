/*
 * Reads JSON text into objects without throwing on malformed text, and shrinks JSON by dropping
 * members and array elements that hold nothing. The shrinking recurses through the tree and tests
 * each value only after its own children are cleaned.
 */
using System.Globalization;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Kiv.Common;

public static class JsonHelper
{
    /// <summary>Returns null if the text is missing or isn't an object of this type.</summary>
    public static T? ReadOrDefault<T>(string? json) where T : class
    {
        try
        {
            // Deserialize throws ArgumentNullException for null, which the catch below doesn't
            // cover, so missing text is handled first.
            return string.IsNullOrEmpty(json) ? null : JsonSerializer.Deserialize<T>(json);
        }
        catch (JsonException)
        {
            return null;
        }
    }

    /// <summary>Removes all members from the JSON that are empty, false or 0.</summary>
    public static string MinifyJSON(string body, bool indented = false) =>
        RemoveEmptyChildren(JsonNode.Parse(body))?.ToJsonString(new JsonSerializerOptions { WriteIndented = indented }) ?? "null";

    /// <summary>
    /// Children go first, so {"a":{"b":0}} becomes {}: "a" is empty once "b" is gone. Arrays lose
    /// elements too, so indexes shift: [0,5] becomes [5]. Leaves are cloned because a JsonNode can
    /// have only one parent.
    /// </summary>
    public static JsonNode? RemoveEmptyChildren(JsonNode? token) => token switch
    {
        JsonObject members => new JsonObject(
            from member in members
            let value = RemoveEmptyChildren(member.Value)
            where !IsEmptyOrDefault(value)
            select KeyValuePair.Create(member.Key, value)),
        JsonArray elements => new JsonArray([.. elements.Select(RemoveEmptyChildren).Where(value => !IsEmptyOrDefault(value))]),
        _ => token?.DeepClone(),
    };

    /// <summary>
    /// Numbers are compared by value, so 0.0 counts as empty too.
    /// </summary>
    public static bool IsEmptyOrDefault(JsonNode? token) => token switch
    {
        null => true,
        JsonObject members => members.Count == 0,
        JsonArray elements => elements.Count == 0,
        _ => token.GetValueKind() switch
        {
            JsonValueKind.String => token.GetValue<string>().Length == 0,
            JsonValueKind.Number => double.Parse(token.ToJsonString(), CultureInfo.InvariantCulture) == 0,
            JsonValueKind.False => true,
            _ => false,
        },
    };
}
