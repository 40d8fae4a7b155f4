using System.Text.Json;

namespace Kiv.Tables.Match;

public static class GameModesConfigExtension
{
    /// <summary>
    /// The settings for one match: the row with what the map file's "content"."override" changes.
    /// An override of the wrong type is an error of the map and throws a <see cref="JsonException"/>.
    /// </summary>
    public static GameModesConfigTable.DataData OverrideFromMapData(this GameModesConfigTable.DataData row, JsonElement mapData)
    {
        if (!mapData.TryGetProperty("content", out var content) || !content.TryGetProperty("override", out var changes))
            return row;
        if (changes.ValueKind != JsonValueKind.Object)
            throw new JsonException("\"override\" must be an object");
        return TableJson.CopyWith(row, changes);
    }
}
