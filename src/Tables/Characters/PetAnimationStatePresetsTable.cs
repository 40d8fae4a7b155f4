/*
 * Lists, for each preset ID, the animation states of a pet in five places, from the lobby to the
 * loading screen. States are given by name and not by number, so a renamed state needs the same
 * change in the JSON file.
 */
namespace Kiv.Tables.Characters;

public sealed class PetAnimationStatePresetsTable()
    : KeyedTable<PetAnimationStatePresetsTable, int,
        PetAnimationStatePresetsTable.PetAnimationStatePresetsData>("PetAnimationStatePresets", "vk_pet_animation_state_presets.json", row => row.ID)
{
    public sealed class PetAnimationStatePresetsData
    {
        public int ID { get; init; }
        /// <summary>An animation state that the lobby prepares, as in the presets of characters.</summary>
        [ValueOf("JOVMeshPet.EState")] public string Lobby { get; init; } = "";
        /// <summary>
        /// Empty if the row has no such column, as for the other places.
        /// </summary>
        [ValueOf("JOVMeshPet.EState")] public string MatchingRoom { get; init; } = "";
        [ValueOf("JOVMeshPet.EState")] public string Ingame { get; init; } = "";
        [ValueOf("JOVMeshPet.EState")] public string Result { get; init; } = "";
        [ValueOf("JOVMeshPet.EState")] public string Loading { get; init; } = "";
    }
}
