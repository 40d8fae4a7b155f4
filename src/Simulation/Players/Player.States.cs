namespace Kiv.Simulation.Players;

/// <summary>
/// What a player is doing. The states hold nothing themselves, so all players share one instance of each.
/// </summary>
public sealed partial class Player
{
    private const uint SpawnMs = 500;
    private const uint WarpReadyMs = 500;

    public abstract class PlayerState
    {
        public virtual bool CanProcessMove => false;

        public static T Get<T>()
            where T : PlayerState, new() => Shared<T>.Instance;

        /// <summary>Milliseconds until the neutral state follows; null when something else ends the state.</summary>
        internal virtual int? GetDuration(PlayerRole role) => null;

        internal virtual void Start(PlayerRole role)
        {
        }

        internal virtual void Update(float timeDelta, PlayerRole role)
        {
        }

        internal virtual void Finish(PlayerRole role)
        {
        }

        private static class Shared<T>
            where T : PlayerState, new()
        {
            public static readonly T Instance = new();
        }
    }

    public sealed class PlayerInitialState : PlayerState
    {
        internal override void Update(float timeDelta, PlayerRole role) => role.ProceedNext<PlayerSpawnState>();
    }

    public sealed class PlayerSpawnState : PlayerState
    {
        internal override int? GetDuration(PlayerRole role) => (int)SpawnMs;
    }

    /// <summary>Free to walk, to place and throw bubbles, and to be hit.</summary>
    public sealed class PlayerNeutralState : PlayerState
    {
        public override bool CanProcessMove => true;

        internal override void Update(float timeDelta, PlayerRole role) => role.UpdateNeutralState(timeDelta);
    }

    /// <summary>Trapped: a friend's touch frees the player, an opponent's pops it.</summary>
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

    /// <summary>On a warp cell, waiting to go.</summary>
    public sealed class PlayerWarpReadyState : PlayerState
    {
        internal override void Update(float timeDelta, PlayerRole role)
        {
            if (role.CoreLogic.CurrentTimestamp > role.Self.WarpTs + WarpReadyMs && (role.IsServerDriven || role.IsReceiveResponseWarp))
                role.ProceedNext<PlayerWarpHideState>();
        }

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
            // The destination is blocked. Mark this warp as used, so that the player can walk off before it triggers again.
            role.Self.PrevWarpCoordHash = role.Self.TargetCoord.GetHashCode();
            role.Self.IsWarpRefused = true;
            role.ProceedNext<PlayerNeutralState>();
        }
    }

    public sealed class PlayerWarpShowState : PlayerState
    {
        internal override void Update(float timeDelta, PlayerRole role)
        {
            var player = role.Self;
            role.CoreLogic.StartWarp(player, player.WarpTarget.Center, role.CoreLogic.CurrentTimestamp, setPosition: !role.IsServerDriven);
            player.PrevWarpCoordHash = player.WarpTarget.GetHashCode();
            role.OnWarpShown();
            role.ProceedNext<PlayerNeutralState>();
        }
    }
}
