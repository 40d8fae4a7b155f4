namespace Kiv.Tables.Match;

public sealed class ConfigMinigameTable()
    : ListTable<ConfigMinigameTable, ConfigMinigameTable.ConfigMinigameData>("ConfigMinigame", "vk_config_minigame.json")
{
    public sealed class ConfigMinigameData
    {
        /// <summary>The minigame, as the name of a Minigame.EMinigameType member: "kSample", "kAvoidWaterCannon", "kCatchVop", "kCharacterMatching", "kSaveBox", "kAIBattleSample", "kAIBattleNinja", "kAIBattleIce", "kAIBattleSuperLumi" (values 0 to 8).</summary>
        public string MinigameType { get; init; } = "";
        /// <summary>The setting's key.</summary>
        public string ConfigKey { get; init; } = "";
        /// <summary>The difficulty the row applies from.</summary>
        public int Difficulty { get; init; }
        /// <summary>The setting's values; a single number is the first entry, a flag is nonzero for true.</summary>
        public int[] Value { get; init; } = [];
    }
}
