namespace Kiv.Tables.Characters;

public sealed class PetAnimationStatePresetsTable()
    : KeyedTable<PetAnimationStatePresetsTable, int, PetAnimationStatePresetsTable.PetAnimationStatePresetsData>("PetAnimationStatePresets", "vk_pet_animation_state_presets.json", row => row.ID)
{
    public sealed class PetAnimationStatePresetsData
    {
        public int ID { get; init; }
        /// <summary>Pet animation state name for the lobby preset.</summary>
        public string Lobby { get; init; } = "";
        /// <summary>State name for the matching-room preset.</summary>
        public string MatchingRoom { get; init; } = "";
        /// <summary>State name for the in-match preset.</summary>
        public string Ingame { get; init; } = "";
        /// <summary>State name for the result preset.</summary>
        public string Result { get; init; } = "";
        /// <summary>State name for the loading preset.</summary>
        public string Loading { get; init; } = "";
    }
}
