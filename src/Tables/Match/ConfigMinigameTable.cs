namespace Kiv.Tables.Match;

public sealed class ConfigMinigameTable()
    : ListTable<ConfigMinigameTable, ConfigMinigameTable.ConfigMinigameData>("ConfigMinigame", "vk_config_minigame.json")
{
    /// <summary>
    /// Returns the values of a setting. The row with the highest difficulty that the player has reached counts. If they haven't reached
    /// any, the one with the highest difficulty of all counts.
    /// </summary>
    public int[]? GetSetting(string minigameType, string key, int difficulty) => Rows
        .Where(row => row.MinigameType == minigameType && row.ConfigKey == key)
        .OrderByDescending(row => row.Difficulty <= difficulty)
        .ThenByDescending(row => row.Difficulty)
        .FirstOrDefault()?.Value;

    public sealed class ConfigMinigameData
    {
        [ValueOf("Minigame.EMinigameType")] public string MinigameType { get; init; } = "";
        public string ConfigKey { get; init; } = "";
        /// <summary>The difficulty from which on the row counts.</summary>
        public int Difficulty { get; init; }
        /// <summary>A setting with a single number has it as the first entry. A switch is on if this entry isn't 0.</summary>
        public int[] Value { get; init; } = [];
    }
}
