namespace Kiv.Tables.Characters;

public sealed class PlayerAnimStateTable()
    : KeyedTable<PlayerAnimStateTable, int, PlayerAnimStateTable.PlayerAnimStateData>("PlayerAnimState", "vk_player_anim_state.json", row => row.AnimState)
{
    public sealed class PlayerAnimStateData
    {
        public int AnimState { get; init; }
        /// <summary>Character mesh state played for this player state.</summary>
        public int CharacterAnimation { get; init; }
        /// <summary>Facing forced before playing: 0 keeps the current facing; 1 left, 2 right, 3 up, 4 down.</summary>
        public int Direction { get; init; }
        /// <summary>When true, DefaultAnimation becomes the character's default state after this state plays; when false the default state is kStand (33).</summary>
        public bool UseDefaultAnimation { get; init; }
        /// <summary>Character mesh state used as the default (idle) state, see UseDefaultAnimation.</summary>
        public int DefaultAnimation { get; init; }
        /// <summary>Character mesh state played instead of CharacterAnimation while the player rides an active vehicle, is turned into a bomb, or is shown in a cloud.</summary>
        public int RidingCharacterAnimation { get; init; }
        /// <summary>Vehicle mesh state played on the ridden vehicle, and on the bomb-transform mesh, together with the character state.</summary>
        public int VehicleAnimation { get; init; }
        /// <summary>While riding, the end of this state is signalled by the vehicle's animation instead of the character's.</summary>
        public bool MainIsVehicleState { get; init; }
        /// <summary>The character animation plays at the player's current speed divided by the speed of the player's lowest speed level, instead of at speed 1.</summary>
        public bool IsChangeAnimSpeedByMoveSpeed { get; init; }
    }
}
