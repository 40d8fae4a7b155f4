/*
 * Holds the animation states of characters by ID; a row's Direction turns a player only from 1 to
 * 4, because GetDirectionType maps all other numbers to kNone.
 */
using Kiv.Common;

namespace Kiv.Tables.Characters;

public sealed class CharacterAnimationStatesTable()
    : KeyedTable<CharacterAnimationStatesTable, int,
        CharacterAnimationStatesTable.CharacterAnimationStatesData>("CharacterAnimationStates", "vk_character_animation_states.json", row => row.ID)
{
    public sealed class CharacterAnimationStatesData
    {
        public int ID { get; init; }
        public int Priority { get; init; }
        /// <summary>The direction in which the state turns a player; 0 for none.</summary>
        [ValueOf<EDirectionType>] public int Direction { get; init; }
    }
}
