namespace Kiv.Tables.Characters;

public sealed class CharacterStatePresetsTable()
    : KeyedTable<CharacterStatePresetsTable, int,
        CharacterStatePresetsTable.CharacterStatePresetsData>("CharacterStatePresets", "vk_character_state_presets.json", row => row.ID)
{
    public sealed class CharacterStatePresetsData
    {
        public int ID { get; init; }
        /// <summary>An animation state that the lobby prepares. Each column is the list for one scene.</summary>
        public string Lobby { get; init; } = "";
        public string GettingCharacter { get; init; } = "";
        public string MatchingRoom { get; init; } = "";
        public string Ingame { get; init; } = "";
        public string Result { get; init; } = "";
        public string Emotion { get; init; } = "";
        public string Loading { get; init; } = "";
    }
}
