using Kiv.Common;

namespace Kiv.Tables.Characters;

public sealed class PlayerAnimStateTable()
    : KeyedTable<PlayerAnimStateTable, int, PlayerAnimStateTable.PlayerAnimStateData>("PlayerAnimState", "vk_player_anim_state.json", row => row.AnimState)
{
    public sealed class PlayerAnimStateData
    {
        public int AnimState { get; init; }
        [ValueOf("JOVMeshCharacter.EState")] public int CharacterAnimation { get; init; }
        /// <summary>The direction into which the player is turned first; 0 for none.</summary>
        [ValueOf<EDirectionType>] public int Direction { get; init; }
        /// <summary>Whether the player changes to the default animation below afterwards. Otherwise they just stand.</summary>
        public bool UseDefaultAnimation { get; init; }
        [ValueOf("JOVMeshCharacter.EState")] public int DefaultAnimation { get; init; }
        /// <summary>The animation for a player who rides a vehicle, is a bomb or is a rain cloud.</summary>
        [ValueOf("JOVMeshCharacter.EState")] public int RidingCharacterAnimation { get; init; }
        [ValueOf("JOVMeshVehicle.EState")] public int VehicleAnimation { get; init; }
        /// <summary>Whether the state ends together with the animation of the vehicle.</summary>
        public bool MainIsVehicleState { get; init; }
        /// <summary>Whether the animation is faster when the player moves faster.</summary>
        public bool IsChangeAnimSpeedByMoveSpeed { get; init; }
    }
}
