namespace Kiv.Simulation.Events;

public sealed record GameStartEventData(IGameWorld GameWorld) : IKivEventData;

public sealed record AliveUserCountEventData(uint AliveUserCount) : IKivEventData;

public sealed record PlayerCoordChangeEventData(uint PlayerUID, StCellCoord PrevCoord, StCellCoord CurrCoord)
    : IKivEventData;

/// <summary>A player wants to touch another player, or a skill makes them do so.</summary>
public sealed record ReqTouchPlayerEventData(
    Player TouchPlayer, Player BeTouchedPlayer, bool IsByBody, uint Timestamp) : IKivEventData;

public sealed record BeTouchedFromPlayerEventData(Player BeTouchedPlayer, Player FromPlayer, bool IsByBody)
    : IKivEventData;

/// <summary>Water of a skill hits a player.</summary>
public sealed record ReqPlayerHitBurstEventData(Player TargetPlayer, IReadOnlyList<StBurst> BurstList, uint Timestamp)
    : IKivEventData;

/// <summary>A player is trapped in a bubble.</summary>
public sealed record InBubbledEventData(
    IReadOnlyCollection<uint> BurstInvokePlayers, Player TargetPlayer, uint EventTimestamp) : ITimeBaseEvent
{
    public InBubbledEventData(IEnumerable<StBurst> bursts, Player targetPlayer, uint timestamp)
        : this(bursts.Select(burst => burst.Explosive.OwnerUID).Distinct().ToArray(), targetPlayer, timestamp)
    {
    }
}

public sealed record OutBubbledEventData(Player TargetPlayer) : IKivEventData;

public sealed record PlayerHitWaterAndNotBubbledEventData(Player TargetPlayer) : IKivEventData;

/// <summary>Asks for a trapped player to be let out of the bubble.</summary>
public sealed record PlayerEscapeEventData(Player EscapeTargetPlayer) : IKivEventData;

/// <summary>A trapped player has got out, alone or with the help of a team-mate.</summary>
public sealed record PlayerEscapedEventData(Player EscapedPlayer, Player? Saviour, uint TimeStamp) : ITimeBaseEvent
{
    uint ITimeBaseEvent.EventTimestamp => TimeStamp;
}

/// <summary>A player was popped. The constructor also adds one to the killer's count.</summary>
public sealed class PlayerDeathEventData : ITimeBaseEvent
{
    public PlayerDeathEventData(
        Player deadPlayer,
        Player? playerWhoKilled,
        IEnumerable<StItemDrop>? dropItemList,
        float respawnDelaySec,
        uint aliveUsers,
        uint timeStamp,
        bool isPermanentDeathEvent = false,
        bool isFinaleDeathEvent = false)
    {
        DeadPlayer = deadPlayer;
        PlayerWhoKilled = playerWhoKilled;
        DropItemList = dropItemList?.ToArray() ?? [];
        RespawnDelaySec = respawnDelaySec;
        AliveUsers = aliveUsers;
        TimeStamp = timeStamp;
        IsPermanentDeathEvent = isPermanentDeathEvent;
        IsFinaleDeathEvent = isFinaleDeathEvent;
        playerWhoKilled?.IncreaseKillCount();
    }

    public Player DeadPlayer { get; }

    public Player? PlayerWhoKilled { get; }

    public IReadOnlyList<StItemDrop> DropItemList { get; }

    public float RespawnDelaySec { get; }

    public uint AliveUsers { get; }

    public uint TimeStamp { get; }

    /// <summary>Whether the player has no life left.</summary>
    public bool IsPermanentDeathEvent { get; }

    /// <summary>Whether this death ends the match.</summary>
    public bool IsFinaleDeathEvent { get; }

    uint ITimeBaseEvent.EventTimestamp => TimeStamp;

    /// <summary>An item that a popped player leaves behind.</summary>
    public readonly record struct StItemDrop(int ItemID, uint ItemUID, StCellCoord Coordinate);
}

/// <summary>A player joins a running match in which they have already been popped.</summary>
public sealed record PlayerInitiallyDeadEventData(Player DeadPlayer, bool IsPermanentDeathEvent) : IKivEventData;

public sealed record PlayerReviveEventData(Player RevivePlayer, uint TimeStamp) : ITimeBaseEvent
{
    uint ITimeBaseEvent.EventTimestamp => TimeStamp;
}

/// <summary>A popped player will come back after the delay.</summary>
public sealed record RespawnReadyEventData(
    Player TargetPlayer, StCellCoord RespawnCoord, float RespawnDelay, uint EventTimestamp) : ITimeBaseEvent;

public sealed record RespawnEventData(Player TargetPlayer, StCellCoord RespawnCoord, uint EventTimestamp)
    : ITimeBaseEvent;

public sealed record ReqWarpEventData(
    Player TargetPlayer, StCellCoord TargetCoord, uint EventTimestamp, int WarpGroup) : ITimeBaseEvent;

public sealed record ResWarpEventData(uint UID, bool IsSuccess) : IKivEventData;

public sealed record WarpStartEventData(Player TargetPlayer, Vector2 FromPos, Vector2 ToPos, uint EventTimestamp)
    : ITimeBaseEvent;

public sealed record ZombieWarpPlayerEscapedEventData(Player Player) : IKivEventData;

public sealed record ZombieWarpStateChangedEventData(StCellCoord Coord, bool IsVisible) : IKivEventData;

public sealed record RideOnVehicleEventData(Player TargetPlayer) : IKivEventData;

public sealed record RideOffVehicleEventData(Player TargetPlayer, Vehicle FromVehicle) : IKivEventData;

/// <summary>The judge reports that a player has taken or lost a flag.</summary>
public sealed record PlayerFlagStateReqEventData(Player Player, bool HasFlag) : IKivEventData;

public sealed record PlayerFlagStateChangedEventData(Player Player, bool HasFlag) : IKivEventData;

public sealed record PlayerAirborneEventData(Player TargetPlayer, float Duration) : IKivEventData;

public sealed record PlayerCamouflageEndEventData(Player TargetPlayer) : IKivEventData;

public sealed record PlayerTurnedIntoPolymorphEventData(Player TargetPlayer, Player? Contributor, int PolymorphType)
    : IKivEventData
{
    /// <summary>Whether the player became a hunter in a game of tag. Skills give players other forms.</summary>
    public bool BecomesHunter => PolymorphType == (int)PolymorphBuffTask.EPolymorphType.kZombie;
}

public sealed record TargetNavigationChangedEventData(uint TargetUid, int NavigationType, bool Include) : IKivEventData;

public sealed record ChangePlayerToSpectateEventData(bool IsSpectateMode, uint UID) : IKivEventData;

public sealed record ChangeSpectatorEventData(uint UID) : IKivEventData;
