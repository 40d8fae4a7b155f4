using Kiv.Common;

namespace Kiv.Tables.Config;

/// <summary>Single numbers, each with a name.</summary>
public sealed class ConfigGlobalTable()
    : KeyedTable<ConfigGlobalTable, string, ConfigGlobalTable.ConfigGlobalData>("ConfigGlobal", "vk_config_global.json", row => row.ID)
{
    /// <summary>The day on which the server's week begins. If the number isn't a weekday, it is Tuesday.</summary>
    public static DayOfWeek WeeklyResetDay => EnumUtility.CastEnumOrDefault(GetInt("Time:ResetWeekday", 2), DayOfWeek.Tuesday);

    /// <summary>Returns the value of the key. If the row is missing, returns the fallback.</summary>
    public static int GetInt(string key, int fallback = 0) => GetTableRow(key)?.IntValue ?? fallback;

    public sealed class ConfigGlobalData
    {
        /// <summary>A category and a name, such as "Lobby:RandomShuffleInterval".</summary>
        public string ID { get; init; } = "";
        /// <summary>In milliseconds, unless the name says otherwise.</summary>
        public int IntValue { get; init; }
    }
}
