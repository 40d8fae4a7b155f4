using Kiv.Common;

namespace Kiv.Tables.Config;

/// <summary>Single numbers by name.</summary>
public sealed class ConfigGlobalTable()
    : KeyedTable<ConfigGlobalTable, string, ConfigGlobalTable.ConfigGlobalData>("ConfigGlobal", "vk_config_global.json", row => row.ID)
{
    /// <summary>On which the server's week begins. A number that is no weekday means Tuesday.</summary>
    public static DayOfWeek WeeklyResetDay => EnumUtility.CastEnumOrDefault(GetInt("Time:ResetWeekday", 2), DayOfWeek.Tuesday);

    /// <summary>The value of the key, or the fallback when the row is missing.</summary>
    public static int GetInt(string key, int fallback = 0) => GetTableRow(key)?.IntValue ?? fallback;

    public sealed class ConfigGlobalData
    {
        /// <summary>A category and a name, such as "Lobby:RandomShuffleInterval".</summary>
        public string ID { get; init; } = "";
        /// <summary>In milliseconds, unless the name says otherwise.</summary>
        public int IntValue { get; init; }
    }
}
