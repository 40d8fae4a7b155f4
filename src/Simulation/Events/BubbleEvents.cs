namespace Kiv.Simulation.Events;

/// <summary>A player wants to place a bubble on their cell.</summary>
public sealed record PlaceBubbleEventData(Player PlayerWhoPlaceBubble, StCellCoord PlaceCoord) : IKivEventData;

/// <summary>Asks the judge whether the player may place a bubble.</summary>
public sealed record ReqPlaceBubbleEventData(
    Player PlayerWhoPlaceBubble, int BubbleItemId, uint BubbleShadowId, StCellCoord PlaceCoord, uint Timestamp)
    : IKivEventData;

/// <summary>The judge has allowed the bubble, which is now on the board.</summary>
public sealed record PlacedBubbleEventData(
    uint PlayerWhoPlacedBubbleUID,
    uint BubbleUID,
    int BubbleItemId,
    uint ShadowId,
    StCellCoord Coord,
    int Power,
    uint DelayMs,
    uint Timestamp,
    EDirectionType PlacedDir) : ITimeBaseEvent
{
    uint ITimeBaseEvent.EventTimestamp => Timestamp;
}

public sealed record PlacedBubbleFailureEventData(uint PlayerWhoPlacedBubbleUID, uint ShadowId) : IKivEventData;

/// <summary>The cells that a placed bubble will reach. They are shown for a moment.</summary>
public sealed record BubbleRangeEventData(
    IReadOnlyList<StCellCoord> BubbleRangeList, uint BubbleUID, float ShowDuration, uint EventTimestamp)
    : ITimeBaseEvent;

public sealed record ReqKickBubbleEventData(
    IReadOnlyList<ReqKickBubbleEventData.StKickBubbleData> KickBubbleDataList) : IKivEventData
{
    public ReqKickBubbleEventData(Player kicker, Bubble targetBubble, EDirectionType toDir, uint beginTimestamp)
        : this([new StKickBubbleData(kicker, targetBubble, toDir, beginTimestamp)])
    {
    }

    public readonly record struct StKickBubbleData(
        Player Kicker, Bubble TargetBubble, EDirectionType ToDir, uint BeginTimestamp);
}

public sealed record ResKickBubbleEventData(
    IReadOnlyList<ResKickBubbleEventData.KickedBubble> KickedBubbleList, uint EventTimestamp) : ITimeBaseEvent
{
    public readonly record struct KickedBubble(
        uint KickerUID, uint KickedBubbleUID, StCellCoord DestCoord, EDirectionType ToDir, uint EventTimestamp);
}

public sealed record KickBubbleFailEventData(
    IReadOnlyList<KickBubbleFailEventData.StFailedBubbleData> FailedBubbleDataList) : IKivEventData
{
    public KickBubbleFailEventData(uint kickerUID, uint bubbleUID)
        : this([new StFailedBubbleData(kickerUID, bubbleUID)])
    {
    }

    public readonly record struct StFailedBubbleData(uint KickerUID, uint FailedBubbleUID);
}

/// <summary>A bubble flies up, because a player has thrown it or because it has landed on something and bounces on.</summary>
public sealed record ThrowBubbleEventData(ThrowBubbleEventData.ThrownBubble ThrownBubbleData) : IKivEventData
{
    public ThrowBubbleEventData(Bubble bubble, Player thrower, EStatus status, uint timestamp)
        : this(new ThrownBubble(bubble.UID, thrower, status, 0, thrower.Facing, timestamp, 0))
    {
    }

    public ThrowBubbleEventData(Bubble bubble, EDirectionType direction, EStatus status, uint timestamp)
        : this(new ThrownBubble(bubble.UID, null, status, 0, direction, timestamp, 0))
    {
    }

    public enum EStatus
    {
        kQueued = 0,
        kBouncing = 1,
        kThrown = 2,
    }

    /// <param name="Timestamp">When the present hop ends, as match time in seconds.</param>
    /// <param name="CirculationCount">How often the bubble has flown round the board.</param>
    public readonly record struct ThrownBubble(
        uint UID,
        Player? Thrower,
        EStatus Status,
        float Timestamp,
        EDirectionType Direction,
        uint BeginTimestamp,
        short CirculationCount);
}

public sealed record ChangeThrownBubbleStateEventData(
    IReadOnlyList<ChangeThrownBubbleStateEventData.ThrownBubbleState> ThrownBubbleStateList, uint EventTimestamp)
    : ITimeBaseEvent
{
    /// <param name="ToCoord">The cell where the bubble lands, or where it is removed.</param>
    /// <param name="IsForceRemove">Whether the bubble leaves the board without landing.</param>
    public readonly record struct ThrownBubbleState(
        uint ThrowerUID,
        bool IsValidThrower,
        uint UID,
        StCellCoord ToCoord,
        EDirectionType DirectionType,
        bool IsLanded,
        bool IsForceRemove,
        ThrowBubbleEventData.EStatus Status,
        uint EventTimestamp);
}

/// <summary>Objects of the map will spit bubbles after the delay.</summary>
public sealed record ReadySpitBubbleEventData(IReadOnlyList<uint> TargetUID, float Delay, uint EventTimestamp)
    : ITimeBaseEvent;

public sealed record FireSpitBubbleEventData(
    uint TargetUID, int BubbleItemId, StCellCoord TargetCoord, float Duration, uint EventTimestamp) : ITimeBaseEvent;

public sealed record CancelSpitBubbleEventData(uint TargetUID) : IKivEventData;

public sealed record ResetSpoutWaveEventData(IReadOnlyList<GameCore.StSpoutWaveData> ResetSpoutWaveDataList)
    : IKivEventData;

/// <summary>All the water that flows in one tick.</summary>
public sealed record InvokeBurstEventData(IReadOnlyList<StBurst> BurstList) : IKivEventData;

/// <summary>Explosions that a skill or the server adds, as objects or by their UIDs.</summary>
public sealed record AdditionalExplosivesEventData(
    IReadOnlyList<IExplosive>? ExplosiveList, IReadOnlyList<uint>? ExplosiveUIDList, uint EventTimestamp)
    : ITimeBaseEvent
{
    public AdditionalExplosivesEventData(IExplosive explosive, uint timestamp)
        : this([explosive], null, timestamp)
    {
        explosive.ExplodeTimestamp = timestamp;
    }

    public AdditionalExplosivesEventData(IEnumerable<uint> explosiveUIDs, uint timestamp)
        : this(null, explosiveUIDs.ToArray(), timestamp)
    {
    }
}

public sealed record BurstWarningEventData(BurstPublication BurstPublicationInfo, uint EventTimestamp) : ITimeBaseEvent;

/// <summary>The cells that the bubbles on the board will reach. The set is not a copy, so it changes with the board.</summary>
public sealed record BurstReservationsUpdatedEventData(IReadOnlySet<StCellCoord> BurstReservedCoords) : IKivEventData;
