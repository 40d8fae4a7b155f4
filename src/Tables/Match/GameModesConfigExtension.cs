using System.Text.Json;

namespace Kiv.Tables.Match;

public static class GameModesConfigExtension
{
    /// <summary>
    /// Returns the settings for a match on this map. In the map file, "content"."override" can change the settings of the row. If a value
    /// there has the wrong type, this throws a <see cref="JsonException"/>.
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
