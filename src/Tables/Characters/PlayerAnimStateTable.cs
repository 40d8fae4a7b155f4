namespace Kiv.Tables.Characters;

public sealed class PlayerAnimStateTable()
    : KeyedTable<PlayerAnimStateTable, int, PlayerAnimStateTable.PlayerAnimStateData>("PlayerAnimState", "vk_player_anim_state.json", row => row.AnimState)
{
    public sealed class PlayerAnimStateData
    {
        public int AnimState { get; init; }
        /// <summary>A state of the character's mesh; likewise for all animations here but the vehicle's.</summary>
        public int CharacterAnimation { get; init; }
        /// <summary>The way the player is turned first: 1 left, 2 right, 3 up, 4 down.</summary>
        public int Direction { get; init; }
        /// <summary>Whether the player stays in the default animation below afterwards, instead of standing.</summary>
        public bool UseDefaultAnimation { get; init; }
        public int DefaultAnimation { get; init; }
        /// <summary>Played instead on a vehicle, as a bomb or in a cloud.</summary>
        public int RidingCharacterAnimation { get; init; }
        public int VehicleAnimation { get; init; }
        /// <summary>Whether the state ends with the vehicle's animation.</summary>
        public bool MainIsVehicleState { get; init; }
        /// <summary>Whether the animation quickens with the player.</summary>
        public bool IsChangeAnimSpeedByMoveSpeed { get; init; }
    }
}
