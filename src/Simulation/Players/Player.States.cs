/*
 * Tells what a player does on entering, during and on leaving each state, while PlayerRole holds
 * the current state and its expiry time. A state changes to another by queuing it with
 * ProceedNext, and the role makes the switch in its next update. A switch runs Finish on the old
 * state, stores the new one with its duration, then runs Start. When a duration has passed and
 * nothing is queued, the role queues the neutral state.
 */
namespace Kiv.Simulation.Players;

/// <summary>The states in which a player can be. A state has no data of its own, so all players share the same objects.</summary>
public sealed partial class Player
{
    private const uint SpawnMs = 500;
    private const uint WarpReadyMs = 500;

    public abstract class PlayerState
    {
        /// <summary>
        /// The role also checks every queued state, so a neutral player with a spawn state waiting
        /// already can't move.
        /// </summary>
        public virtual bool CanProcessMove => false;

        public static T Get<T>()
            where T : PlayerState, new() => Shared<T>.Instance;

        /// <summary>Returns after how many milliseconds the player is free again; null if something else ends the state.</summary>
        internal virtual int? GetDuration(PlayerRole role) => null;

        /// <summary>
        /// The role has read GetDuration before this runs, so changes made here don't alter the
        /// expiry. A state set by OnInitialize or TakeOverFrom doesn't get this call.
        /// </summary>
        internal virtual void Start(PlayerRole role)
        {
        }

        /// <summary>
        /// Skipped in a tick that begins with a queued state, because the role then only switches.
        /// </summary>
        internal virtual void Update(float timeDelta, PlayerRole role)
        {
        }

        internal virtual void Finish(PlayerRole role)
        {
        }

        /// <summary>
        /// Each T has its own static field, so each state type gets one instance. Anything that
        /// belongs to a player must be kept in the Player or the role.
        /// </summary>
        private static class Shared<T>
            where T : PlayerState, new()
        {
            public static readonly T Instance = new();
        }
    }

    public sealed class PlayerInitialState : PlayerState
    {
        /// <summary>
        /// OnInitialize sets this state without calling Start, so the step to the spawn state has
        /// to come from Update.
        /// </summary>
        internal override void Update(float timeDelta, PlayerRole role) => role.ProceedNext<PlayerSpawnState>();
    }

    public sealed class PlayerSpawnState : PlayerState
    {
        /// <summary>
        /// Entered at 1000, the state expires at 1500. The first tick after 1500 queues the neutral
        /// state, and the following update switches to it.
        /// </summary>
        internal override int? GetDuration(PlayerRole role) => (int)SpawnMs;
    }

    /// <summary>The player can walk, place bubbles and throw them. Water can hit them.</summary>
    public sealed class PlayerNeutralState : PlayerState
    {
        public override bool CanProcessMove => true;

        internal override void Update(float timeDelta, PlayerRole role) => role.UpdateNeutralState(timeDelta);
    }

    /// <summary>The player is trapped. A team-mate frees them by a touch, and a rival pops them.</summary>
    public sealed class PlayerInBalloonState : PlayerState
    {
        public override bool CanProcessMove => true;

        internal override void Start(PlayerRole role)
        {
            role.Self.ResetBuff(isDead: false);
            if (role.Self.HasFlag)
                role.Self.SetFlag(false);
        }

        internal override void Update(float timeDelta, PlayerRole role)
        {
            // Moves the player first, so the role's own step works with the new position.
            role.Advance(timeDelta);
            role.UpdateSingleInBalloonState(timeDelta);
        }
    }

    public sealed class PlayerOutBalloonState : PlayerState
    {
        internal override int? GetDuration(PlayerRole role) => role.CoreLogic.InGame.EscapeBubbleInvulExpireInMs;

        internal override void Start(PlayerRole role)
        {
            role.Self.ResetBuff(isDead: false);
            role.Self.InBallonCount++;
        }

        internal override void Finish(PlayerRole role)
        {
            // State is still this one while the event is sent, since the role replaces it only
            // after Finish.
            role.CoreLogic.Events.SendEvent(new OutBubbledEventData(role.Self));
            role.Self.CalcAllStats();
        }
    }

    public sealed class PlayerDeadState : PlayerState
    {
        internal override void Start(PlayerRole role)
        {
            role.Self.ResetBuff(isDead: true);
            role.Self.RideOff();
            role.Self.PendingVehicle = null;
        }
    }

    public sealed class PlayerRespawnState : PlayerState
    {
        public override bool CanProcessMove => true;

        internal override void Start(PlayerRole role)
        {
            var player = role.Self;
            player.ResetSuperSkillButton();
            role.CoreLogic.Events.SendEvent(new RespawnEventData(player, player.TargetCoord, player.LastRespawnTimestaemp));
        }

        internal override void Update(float timeDelta, PlayerRole role) => role.ProceedNext<PlayerNeutralState>();
    }

    public sealed class PlayerInVehicleState : PlayerState
    {
        internal override int? GetDuration(PlayerRole role) => role.CoreLogic.InGame.RideInvulExpireInMs;

        internal override void Start(PlayerRole role) => role.Self.ApplyVehicle();
    }

    public sealed class PlayerOutVehicleState : PlayerState
    {
        internal override int? GetDuration(PlayerRole role) => role.CoreLogic.InGame.RemoveRideInvulExpireInMs;

        internal override void Start(PlayerRole role) => role.Self.RideOff();
    }

    /// <summary>The player stands on a warp and waits.</summary>
    public sealed class PlayerWarpReadyState : PlayerState
    {
        internal override void Update(float timeDelta, PlayerRole role)
        {
            // With WarpTs 1000, a tick at 1500 still waits and one at 1501 can go on. A player
            // driven here also needs the answer to their request.
            if (role.CoreLogic.CurrentTimestamp > role.Self.WarpTs + WarpReadyMs && (role.IsServerDriven || role.IsReceiveResponseWarp))
                role.ProceedNext<PlayerWarpHideState>();
        }

        /// <summary>
        /// Cleared on every switch out of this state, so an old answer can't let the next warp
        /// through.
        /// </summary>
        internal override void Finish(PlayerRole role) => role.IsReceiveResponseWarp = false;
    }

    public sealed class PlayerWarpHideState : PlayerState
    {
        internal override void Update(float timeDelta, PlayerRole role)
        {
            if (role.IsServerDriven || role.Self.CanWarp)
            {
                role.ProceedNext<PlayerWarpShowState>();
                return;
            }
            // The target of the warp is blocked. This counts as a use of the warp, so that the player can walk away before it starts again.
            role.Self.PrevWarpCoordHash = role.Self.TargetCoord.GetHashCode();
            // Lets CheckEnterWarpTile accept this same cell again, but only while the player has
            // no direction.
            role.Self.IsWarpRefused = true;
            role.ProceedNext<PlayerNeutralState>();
        }
    }

    public sealed class PlayerWarpShowState : PlayerState
    {
        internal override void Update(float timeDelta, PlayerRole role)
        {
            var player = role.Self;
            // A server-driven player gets their position from the server, so it isn't set here.
            role.CoreLogic.StartWarp(player, player.WarpTarget.Center, role.CoreLogic.CurrentTimestamp, setPosition: !role.IsServerDriven);
            // Marks the arrival cell as used; otherwise, if it is a warp too, the player could be
            // sent off again at once.
            player.PrevWarpCoordHash = player.WarpTarget.GetHashCode();
            role.OnWarpShown();
            role.ProceedNext<PlayerNeutralState>();
        }
    }
}
