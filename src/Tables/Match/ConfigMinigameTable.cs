namespace Kiv.Tables.Match;

public sealed class ConfigMinigameTable()
    : ListTable<ConfigMinigameTable, ConfigMinigameTable.ConfigMinigameData>("ConfigMinigame", "vk_config_minigame.json")
{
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
