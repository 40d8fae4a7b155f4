namespace Kiv.Simulation.Events;

public sealed record TileObjectChangeEventData(
    TileObjectBase TileObj, ETileObjectChange ChangeType, uint EventTimestamp, EDirectionType DirectionType, int Param)
    : ITimeBaseEvent;

public sealed record TileObjectExpiredEventData(ETileUpdateResultType ResultType, TileObjectBase ObjectInstance)
    : IKivEventData;

public sealed record TileTriggerEventData(
    Tile TargetTile, ETriggerSet TriggerType, Player? TargetPlayer, TileObjectBase? TileObj) : IKivEventData;

/// <summary>Tile objects that have lost hit points. The world update takes the hit points off.</summary>
public sealed record DestroyedObjectsEventData(
    IReadOnlyList<DestroyedObjectsEventData.DestroyedObject> DestroyedObjectList, uint EventTimestamp) : ITimeBaseEvent
{
    public DestroyedObjectsEventData(uint uid, uint timestamp)
        : this([new DestroyedObject(uid, 0, null, timestamp)], timestamp)
    {
    }

    /// <param name="Hp">The hit points that are left; 0 means destroyed.</param>
    /// <param name="DestroyerUIDList">The players whose water reached the object.</param>
    public readonly record struct DestroyedObject(
        uint UID, uint Hp, IReadOnlyList<uint>? DestroyerUIDList, uint EventTimestamp);
}

public sealed record DiscardItemEventData(uint ItemUID, uint EventTimestamp) : ITimeBaseEvent;

/// <summary>Items that will appear later. The record announces their UIDs.</summary>
public sealed record PreLoadItemEventData(IReadOnlyList<PreLoadItemEventData.StLoadItem> ItemList) : IKivEventData
{
    public readonly record struct StLoadItem(int ItemID, uint ItemUID);
}

public enum EItemDropReason
{
    kUndefined = 0,
    kUnboxed = 1,
    kAirplane = 2,
    kDead = 3,
    kSpitout = 4,
    kMonster = 5,
    kFlagRegen = 6,
}

/// <summary>Items that will appear on the board, each at its own time.</summary>
public sealed record PublishItemEventData(IReadOnlyList<PublishItemEventData.StReservation> PublishItemList)
    : IKivEventData
{
    public PublishItemEventData(StReservation reservation)
        : this([reservation])
    {
    }

    /// <param name="TimeToPublish">When the item appears, as match time in seconds.</param>
    /// <param name="SourcePosition">Where the item flies in from. If it is null, the item appears in place.</param>
    public readonly record struct StReservation(
        StCellCoord Coordinate,
        int ItemID,
        uint ItemUID,
        float TimeToPublish,
        EItemDropReason PublishedReason,
        Vector2? SourcePosition = null);
}

public sealed record ReqPlayerTakeItemEventData(Player TargetPlayer, ItemObject TakeItemObject, uint Timestamp)
    : IKivEventData;

public sealed record ResPlayerTakeItemEventData(
    Player TargetPlayer, uint ItemUID, int ItemID, bool IsSuccess, uint EventTimestamp, uint FieldItemAmount)
    : ITimeBaseEvent;

public sealed record AcquiredItemEventdata(uint UID, int ItemID, uint Count) : IKivEventData;

/// <summary>An airplane crosses the board and drops items.</summary>
public sealed record AirPlaneStartEventData(
    IReadOnlyList<AirPlaneStartEventData.StItemDrop> DropItemList, uint EventTimestamp) : ITimeBaseEvent
{
    /// <param name="TimeToShoot">When the item drops, as match time in seconds.</param>
    public readonly record struct StItemDrop(int ItemID, StCellCoord Coord, float TimeToShoot);
}

public sealed record SpawnMonsterEventData(Monster TargetMonster) : IKivEventData;

public sealed record ReqTouchMonsterEventData(Player Player, Monster Monster) : IKivEventData;

public sealed record RemoveMonsterEventData(Monster TargetMonster) : IKivEventData;

public sealed record PlayerEnterToTileObjectEventData(Player TargetPlayer, TileObjectBase TileObject, uint Timestamp)
    : IKivEventData;

public sealed record RemoveInstalledTileObjectEventData(uint OwnerUID, int FromSkillId) : IKivEventData;

public sealed record ProjectileStateChangeEventData(
    ProjectileData InvokeProjectileData, ProjectileStateChangeEventData.ProjectileState ToState, uint EventTimestamp)
    : ITimeBaseEvent
{
    public enum ProjectileState
    {
        kNone = 0,
        kCreated = 1,
        kDestroy = 2,
    }
}
