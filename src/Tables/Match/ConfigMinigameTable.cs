namespace Kiv.Tables.Match;

public sealed class ConfigMinigameTable()
    : ListTable<ConfigMinigameTable, ConfigMinigameTable.ConfigMinigameData>("ConfigMinigame", "vk_config_minigame.json")
{
    /// <summary>
    /// The values of a setting: those for the highest difficulty that is reached, or the highest of all when none is.
    /// </summary>
    public int[]? GetSetting(string minigameType, string key, int difficulty) => Rows
        .Where(row => row.MinigameType == minigameType && row.ConfigKey == key)
        .OrderByDescending(row => row.Difficulty <= difficulty)
        .ThenByDescending(row => row.Difficulty)
        .FirstOrDefault()?.Value;

    public sealed class ConfigMinigameData
    {
        /// <summary>The name of the minigame's type, such as "kSaveBox".</summary>
        public string MinigameType { get; init; } = "";
        public string ConfigKey { get; init; } = "";
        /// <summary>The row counts from this difficulty on.</summary>
        public int Difficulty { get; init; }
        /// <summary>One number stands first in the list; a switch is on when that is not 0.</summary>
        public int[] Value { get; init; } = [];
    }
}
