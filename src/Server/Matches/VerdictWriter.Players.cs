using Kiv.Simulation.Board;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Kiv.Tables.Match;

namespace Kiv.Server;

// The messages about the players: traps, deaths, revivals, vehicles and warps.
internal sealed partial class VerdictWriter
{
    private readonly Dictionary<uint, Told> _told = [];

    /// <summary>Raised when a player is trapped, before the clients are sent the position.</summary>
    public event Action<Player>? Trapping;

    /// <summary>Raised when a message has put a player at the judge's position.</summary>
    public event Action<Player>? Placed;

    private void ListenToPlayers()
    {
        foreach (var player in _core.Players)
        {
            _told[player.UID] = new(player);
            // The length of a trap is known only after the state has begun.
            player.OnPlayerStateChanged += state =>
            {
                if (state is Player.PlayerInBalloonState)
                    OnTrapped(player);
            };
        }
        On<PlayerDeathEventData>(OnDeath);
        On<PlayerEscapedEventData>(OnEscaped);
        On<PlayerReviveEventData>(revive => _messages.Add(new SCMatchReviveUser
        {
            ts = revive.TimeStamp, user_id = revive.RevivePlayer.UID, position = revive.RevivePlayer.TargetCoord.ToServer(),
            mseq = BeginSequence(revive.RevivePlayer),
            superman_expire = Math.Max(revive.RevivePlayer.SpawnBarrierExpireTimestamp, revive.TimeStamp) - revive.TimeStamp,
        }));
        On<RideOnVehicleEventData>(ride => _messages.Add(
            new SCMatchVehicleUpdate { ts = Now, user_id = ride.TargetPlayer.UID, vehicle_id = (uint)ride.TargetPlayer.Riding.ItemObjectID }));
        On<RideOffVehicleEventData>(OnRideOff);
        On<ResWarpEventData>(OnWarp);
        On<PlayerLeftEventData>(left => _messages.AddRange(
            new SCMatchDead { ts = Now, object_id = left.UID, life_count = 0, alive_user_count = CountAlive() }, new SCQuitMatch { id = left.UID }));
    }

    /// <summary>
    /// Starts a new number for the player's moves after a revival or a change of place. Datagrams with moves may arrive before the message
    /// about the change, and clients ignore those with a number that they don't know yet.
    /// </summary>
    private static uint BeginSequence(Player player) => (player.MoveSequence = player.MoveSequence.GetValueOrDefault() + 1).Value;

    private uint CountAlive() => (uint)_core.Players.Count(static player => player.State is not Player.PlayerDeadState);

    private void OnTrapped(Player player)
    {
        Trapping?.Invoke(player);
        _messages.Add(new SCMatchInBubble
        {
            ts = Now, object_id = player.UID, x = player.Position.X, y = player.Position.Y, bubble_expire = (long)player.CapturedTimeInfo.ExpireTimeInGameTS,
            mseq = BeginSequence(player),
        });
        Placed?.Invoke(player);
    }

    private void OnEscaped(PlayerEscapedEventData escape)
    {
        var news = new SCMatchEscapeBubble { ts = escape.TimeStamp, object_id = escape.EscapedPlayer.UID, current_hp = (uint)escape.EscapedPlayer.HP };
        if (escape.Saviour != null)
            news.toucher_id = escape.Saviour.UID;
        _messages.Add(news);
    }

    private void OnDeath(PlayerDeathEventData death)
    {
        var dead = death.DeadPlayer;
        var news = new SCMatchDead { ts = death.TimeStamp, object_id = dead.UID, alive_user_count = death.AliveUsers, mseq = BeginSequence(dead) };
        if (death.PlayerWhoKilled != null)
            news.toucher_id = death.PlayerWhoKilled.UID;
        if (death.RespawnDelaySec >= 0)
        {
            news.respawn_position = dead.TargetCoord.ToServer();
            news.respawn_delay = death.RespawnDelaySec.SecToMs();
        }
        if ((death.IsPermanentDeathEvent ? 0 : dead.Life) is { } lives)
            news.life_count = (uint)lives;
        news.items.AddRange(death.DropItemList.Select(drop => DescribeDrop(
            new(drop.Coordinate, drop.ItemID, drop.ItemUID, death.TimeStamp.MsToSec() + ItemObject.FlightSeconds, EItemDropReason.kDead))));
        _messages.Add(news);
    }

    /// <summary>
    /// Sends where a player leaves a vehicle. A flying one clears the cell below it, and the player must land on exactly that cell.
    /// </summary>
    private void OnRideOff(RideOffVehicleEventData ride)
    {
        var player = ride.TargetPlayer;
        // Clients by themselves take a popped player off the vehicle.
        if (player.State is Player.PlayerDeadState)
            return;
        var news = new SCMatchVehicleUpdate { ts = Now, user_id = player.UID };
        _messages.Add(news);
        if (!ride.FromVehicle.IsFlyingVehicle)
            return;
        (news.posX, news.posY) = (player.Position.X, player.Position.Y);
        Placed?.Invoke(player);
    }

    private void OnWarp(ResWarpEventData answer)
    {
        if (_core.GetPlayerByUID(answer.UID) is not { } player)
            return;
        var target = player.WarpTarget.Center;
        var place = new CharacterMove { posX = target.X, posY = target.Y, dir = Direction.NONE, angle = player.FacingAngle.Value };
        var move = new SCMatchMove { id = player.UID, ts = player.WarpTs, reason = MoveReason.MR_WARP_TILE, move = place };
        if (answer.IsSuccess)
            move.mseq = BeginSequence(player);
        _messages.Add(new SCMatchUseWarp
        {
            result = answer.IsSuccess ? EC_OK : EC_GAME_USER_CANNOT_CONTROL, user_id = player.UID, ts = player.WarpTs,
            old_position = player.TargetCoord.ToServer(), move = move,
        });
    }

    /// <summary>
    /// Sends changes of hit points, buttons and cooldowns. Many rules change these, so they are compared with what the clients know.
    /// </summary>
    private void TellChanges(Player player)
    {
        var told = _told[player.UID];
        // The messages about traps, escapes and revivals already say when hit points fall to zero or rise again.
        if (player.HP != told.HP && player.HP > 0 && told.HP > 0)
        {
            _messages.Add(new SCMatchUpdateHP
            {
                ts = Now, object_id = player.UID, x = player.Position.X, y = player.Position.Y, current_hp = (uint)player.HP,
                reason = player.HP < told.HP ? MatchUpdateHPReason.UHR_WATER_HIT : MatchUpdateHPReason.UHR_SKILL, mseq = BeginSequence(player),
            });
            Placed?.Invoke(player);
        }
        told.HP = player.HP;
        TellButtons(player, told);
    }

    /// <summary>What the clients know of a player so far.</summary>
    private sealed class Told(Player player)
    {
        public int HP { get; set; } = player.HP;

        /// <summary>The skill on each of the <see cref="Buttons"/>.</summary>
        public (int SkillId, float ReadyAt)[] Skills { get; } = Array.ConvertAll(Buttons, button => SkillOn(player, button));
    }
}
