namespace Kiv.Tables.Characters;

public sealed class CharacterAnimationStatesTable()
    : KeyedTable<CharacterAnimationStatesTable, int, CharacterAnimationStatesTable.CharacterAnimationStatesData>("CharacterAnimationStates", "vk_character_animation_states.json", row => row.ID)
{
    public sealed class CharacterAnimationStatesData
    {
        public int ID { get; init; }
        /// <summary>Priority of the state in the mesh animator; a state without a row gets 1.</summary>
        public int Priority { get; init; }
        /// <summary>EDirectionType that the state turns a player to: kLeft 1, kRight 2, kUp 3, kDown 4; any other value turns nothing.</summary>
        public int Direction { get; init; }
    }
}
