/*
 * Lists the animation states by name, with one column for each scene. GetStateList reads a chosen
 * column down through all rows, so the cells of one row need not belong together, and the ID plays
 * no part in it. The names are compared with their case, and a misspelled one drops out without an
 * error.
 */
namespace Kiv.Tables.Characters;

public sealed class CharacterStatePresetsTable()
    : KeyedTable<CharacterStatePresetsTable, int,
        CharacterStatePresetsTable.CharacterStatePresetsData>("CharacterStatePresets", "vk_character_state_presets.json", row => row.ID)
{
    public sealed class CharacterStatePresetsData
    {
        public int ID { get; init; }
        /// <summary>An animation state that the lobby prepares. Each column is the list for one scene.</summary>
        [ValueOf("JOVMeshCharacter.EState")] public string Lobby { get; init; } = "";
        [ValueOf("JOVMeshCharacter.EState")] public string GettingCharacter { get; init; } = "";
        [ValueOf("JOVMeshCharacter.EState")] public string MatchingRoom { get; init; } = "";
        [ValueOf("JOVMeshCharacter.EState")] public string Ingame { get; init; } = "";
        [ValueOf("JOVMeshCharacter.EState")] public string Result { get; init; } = "";
        [ValueOf("JOVMeshCharacter.EState")] public string Emotion { get; init; } = "";
        [ValueOf("JOVMeshCharacter.EState")] public string Loading { get; init; } = "";
    }
}
