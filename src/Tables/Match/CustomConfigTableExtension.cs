using Kiv.Tables.Texts;

namespace Kiv.Tables.Match;

/// <summary>
/// The settings that a custom match offers: modes, maps, play times, and the speeds of two kinds of skills. Each choice has an id. The
/// buttons for the next and the previous choice go round in a circle.
/// </summary>
public static class CustomConfigTableExtension
{
    public enum EConfigType
    {
        kGamePlayTime = 0,
        kSuperSkillCoolTimeRatio = 1,
        kSkillCoolTimeRatio = 2,
    }

    public const int CONST_RANDOMMAP_ID = 0;

    /// <summary>This choice counts if the chosen one doesn't exist.</summary>
    public const int DefaultBepChargeLevelId = 1;

    /// <inheritdoc cref="DefaultBepChargeLevelId"/>
    public const int DefaultBasicSkillCooltimeId = 1;

    private static readonly MapsTable.MapsData RandomMap = new()
    {
        ID = CONST_RANDOMMAP_ID,
        JsonPath = "random_map",
        Name = "CUSTOMMATCH:MAP_RANDOM",
        ThumbnailPath = "UI/JOVScenes/MatchingRoom/CustomMap/image/slice/custom_map_01",
    };

    /// <summary>Returns the modes that the server's version of the game already has.</summary>
    public static IReadOnlyList<int> AvailableGameModeIdentifiers(int contentVersion) =>
        CustomMatchConfigTable.Get() is { } table
            ? [.. table.CustommatchConfig.GameModes.Where(mode => GameModesTable.GetTableRow(mode)?.ContentsVersion <= contentVersion)]
            : [];

    /// <summary>
    /// Returns the maps of a mode, in the order of the table. If there are at least two, the choice "random map" follows them.
    /// </summary>
    public static IReadOnlyList<MapsTable.MapsData> GetEnableMaps(int mode)
    {
        if (MapsTable.Get() is not { Rows.Count: >= 2 } table)
            return [];
        var maps = table.Rows.Where(row => row.EnableGameMode.Contains(mode)).ToList();
        if (maps.Count >= 2)
            maps.Add(RandomMap);
        return maps;
    }

    public static IReadOnlyList<ConfigElement> GetEnablePlayTime(int mode) =>
        [.. (GameModesTable.GetTableRow(mode)?.CustomMatchDurations ?? []).Select((ms, id) => new PlayTimeConfig(id, ms))];

    public static MapsTable.MapsData? GetData(int mode, int mapId) => GetEnableMaps(mode).FirstOrDefault(map => map.ID == mapId);

    public static ConfigElement? GetPlayTimeData(int mode, int id) => GetEnablePlayTime(mode).ElementAtOrDefault(id);

    public static ConfigElement? GetData(EConfigType type, int id) => GetElements(type).ElementAtOrDefault(id);

    /// <summary>Returns the choice "random map" if the mode has it, or else the only map. Returns 0 if there are no maps.</summary>
    public static int InitMapId(int mode) => GetEnableMaps(mode) is [var only] ? only.ID : CONST_RANDOMMAP_ID;

    /// <summary>Returns the same play time for another mode, if that mode also has it.</summary>
    public static int InitPlayTimeId(int mode, int id) => id >= 0 && id < GetEnablePlayTime(mode).Count ? id : 0;

    public static int PrevMapId(int mode, int id) => Previous(GetEnableMaps(mode).Select(map => map.ID), id);

    public static int NextMapId(int mode, int id) => Next(GetEnableMaps(mode).Select(map => map.ID), id);

    public static int PrevModeId(int contentVersion, int id) => Previous(AvailableGameModeIdentifiers(contentVersion), id);

    public static int NextModeId(int contentVersion, int id) => Next(AvailableGameModeIdentifiers(contentVersion), id);

    public static int PrevPlayTimeId(int mode, int id) => Previous(GetEnablePlayTime(mode).Select(time => time.Id), id);

    public static int NextPlayTimeId(int mode, int id) => Next(GetEnablePlayTime(mode).Select(time => time.Id), id);

    public static int PrevId(EConfigType type, int id) => Previous(GetElements(type).Select(element => element.Id), id);

    public static int NextId(EConfigType type, int id) => Next(GetElements(type).Select(element => element.Id), id);

    private static IEnumerable<ConfigElement> GetElements(EConfigType type)
    {
        var config = CustomMatchConfigTable.Get()?.CustommatchConfig;
        var ratios = type switch
        {
            EConfigType.kSuperSkillCoolTimeRatio => config?.SuperSkillCoolTimeRatio,
            EConfigType.kSkillCoolTimeRatio => config?.SkillCoolTimeRatio,
            _ => null,
        };
        return (ratios ?? []).Select((perMille, id) => new SkillCoolTimeConfig(id, perMille));
    }

    private static int Next(IEnumerable<int> ids, int id)
    {
        var sorted = ids.Order().ToList();
        var index = sorted.FindIndex(other => other > id);
        return sorted.Count == 0 ? id : index >= 0 ? sorted[index] : sorted[0];
    }

    private static int Previous(IEnumerable<int> ids, int id)
    {
        var sorted = ids.Order().ToList();
        var index = sorted.FindLastIndex(other => other < id);
        return sorted.Count == 0 ? id : index >= 0 ? sorted[index] : sorted[^1];
    }

    /// <summary>One choice of a setting. The id is its index in the list.</summary>
    public abstract record ConfigElement(int Id, int Value)
    {
        public abstract string DisplayName { get; }
    }

    private sealed record PlayTimeConfig(int Id, int Value) : ConfigElement(Id, Value)
    {
        public override string DisplayName => I18N.GetFormatted("COMMON:WORD_SECOND", Value / 1000);
    }

    private sealed record SkillCoolTimeConfig(int Id, int Value) : ConfigElement(Id, Value)
    {
        public override string DisplayName => Id switch
        {
            0 => I18N.Get("CUSTOMMATCH:OPTION_OFF") ?? "",
            1 => I18N.Get("CUSTOMMATCH:OPTION_NORMAL") ?? "",
            2 => I18N.Get("CUSTOMMATCH:OPTION_QUICK") ?? "",
            3 => I18N.Get("CUSTOMMATCH:OPTION_QUICK_ULTRA") ?? "",
            _ => "",
        };
    }
}
