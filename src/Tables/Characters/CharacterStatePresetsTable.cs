namespace Kiv.Tables.Characters;

public sealed class CharacterStatePresetsTable()
    : KeyedTable<CharacterStatePresetsTable, int, CharacterStatePresetsTable.CharacterStatePresetsData>("CharacterStatePresets", "vk_character_state_presets.json", row => row.ID)
{
    public sealed class CharacterStatePresetsData
    {
        public int ID { get; init; }
        /// <summary>Name of a JOVMeshCharacter.EState member that the lobby preset needs, or empty.</summary>
        public string Lobby { get; init; } = "";
        /// <summary>The same for the preset of getting a character.</summary>
        public string GettingCharacter { get; init; } = "";
        /// <summary>The same for the matching-room preset.</summary>
        public string MatchingRoom { get; init; } = "";
        /// <summary>The same for the in-game preset.</summary>
        public string Ingame { get; init; } = "";
        /// <summary>The same for the result preset.</summary>
        public string Result { get; init; } = "";
        /// <summary>The same for the emotion preset.</summary>
        public string Emotion { get; init; } = "";
        /// <summary>The same for the loading preset.</summary>
        public string Loading { get; init; } = "";
    }
}
