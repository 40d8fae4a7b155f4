namespace Kiv.Tables.Characters;

public sealed class PetAnimationStatePresetsTable()
    : KeyedTable<PetAnimationStatePresetsTable, int,
        PetAnimationStatePresetsTable.PetAnimationStatePresetsData>("PetAnimationStatePresets", "vk_pet_animation_state_presets.json", row => row.ID)
{
    public sealed class PetAnimationStatePresetsData
    {
        public int ID { get; init; }
        /// <summary>An animation state that the lobby prepares, as in the presets of characters.</summary>
        public string Lobby { get; init; } = "";
        public string MatchingRoom { get; init; } = "";
        public string Ingame { get; init; } = "";
        public string Result { get; init; } = "";
        public string Loading { get; init; } = "";
    }
}
