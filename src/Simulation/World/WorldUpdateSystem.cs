/*
 * Events only fill the collections here, and PostUpdate works them off in a fixed order: it
 * creates preloaded items, publishes the reservations that are due and then applies the
 * destruction. The discarded UIDs act as a veto that PreLoad, Publish and WaitingItems check. A
 * destroyed block feeds its item back into the reservations. A destroyed UID without an object is
 * announced as discarded, an event to which this system listens itself.
 */
namespace Kiv.Simulation.World;

using DestroyedObject = DestroyedObjectsEventData.DestroyedObject;
using StReservation = PublishItemEventData.StReservation;

/// <summary>
/// Carries out what the other systems or the server have announced for the board: items appear, and objects are hit or destroyed. Destroyed
/// objects leave their tiles only here.
/// </summary>
public sealed class WorldUpdateSystem(GameCore core) : GameSystem(core)
{
    private readonly HashSet<uint> _discardedItems = [];
    private readonly Queue<PreLoadItemEventData.StLoadItem> _loadedItems = [];
    private readonly List<StReservation> _reservations = [];
    /// <summary>
    /// A later record for the same UID replaces the earlier one but keeps its place in the order.
    /// With records of 2 and then 0 HP before one PostUpdate, only the 0 is applied.
    /// </summary>
    private readonly OrderedDictionary<uint, DestroyedObject> _destroyed = [];

    public override ESystemOrder Order => ESystemOrder.kWorldUpdateSystem;

    /// <summary>The items that will appear later.</summary>
    public IEnumerable<StReservation> WaitingItems => _reservations.Where(reservation => !_discardedItems.Contains(reservation.ItemUID));

    public override void Initailize()
    {
        Listen<DestroyedObjectsEventData>(OnDestroyedObjects);
        Listen<PreLoadItemEventData>(OnPreLoadItem);
        Listen<PublishItemEventData>(OnPublishItem);
        Listen<DiscardItemEventData>(discarded => _discardedItems.Add(discarded.ItemUID));
    }

    public override void PostUpdate(float timeDelta)
    {
        // Preloading comes first, so that Publish finds an item by its UID even if it was
        // announced and is due in the same tick.
        while (_loadedItems.TryDequeue(out var item))
            PreLoad(item);
        // The list is sorted by time, so if the first entry isn't due, none is.
        while (_reservations.Count > 0 && _reservations[0].TimeToPublish <= Core.CurrentTime)
        {
            var reservation = _reservations[0];
            _reservations.RemoveAt(0);
            Publish(reservation);
        }
        if (_destroyed.Count == 0)
            return;
        foreach (var destroyed in _destroyed.Values)
            Apply(destroyed);
        _destroyed.Clear();
    }

    /// <summary>Creates an item that isn't on a tile yet, so that its UID is already known.</summary>
    private void PreLoad(PreLoadItemEventData.StLoadItem item)
    {
        if (_discardedItems.Contains(item.ItemUID))
            return;
        var itemObject = ItemObject.Create(Core, item.ItemID, item.ItemUID);
        itemObject.Coordinate = StCellCoord.InvalidCoord;
        Core.CacheUIDToTileObject(itemObject);
    }

    private void Publish(StReservation reservation)
    {
        // The reservation has already left the list, so an item that is discarded or has no tile
        // at its coordinate isn't tried again.
        if (Core.TileAt(reservation.Coordinate) is not { } tile || _discardedItems.Contains(reservation.ItemUID))
            return;
        var item = Core.GetTileObject<ItemObject>(reservation.ItemUID)
            ?? ItemObject.Create(Core, reservation.ItemID, reservation.ItemUID);
        Core.AddObjectIntoTile(tile, item);
        // Reports the planned time, which may lie before the current one.
        Core.InvokeTileObjectChange(
            item, ETileObjectChange.kCreated, InGameConfigExtension.SecToMs(reservation.TimeToPublish));
    }

    private void Apply(DestroyedObject destroyed)
    {
        if (!Core.TryGetTileObject(destroyed.UID, out var tileObject))
        {
            // This may be an item that hasn't appeared yet. With this record, it never will.
            Core.Events.SendEvent(new DiscardItemEventData(destroyed.UID, Core.CurrentTimestamp));
            return;
        }
        // The record holds the HP that are left, so the difference is the damage: an object with 3
        // HP and a record of 1 gets OnBurst(2).
        tileObject.OnBurst(tileObject.HP - (int)destroyed.Hp);
        // The object survives only if both its own HP and the recorded HP are above 0.
        if (tileObject.HP > 0 && destroyed.Hp > 0)
        {
            Core.InvokeTileObjectChange(tileObject, ETileObjectChange.kBurst, destroyed.EventTimestamp);
            return;
        }
        if (tileObject is TileObject { HasItem: true } block)
            DropItem(block);
        if (tileObject is Bubble bubble)
            EndBubble(bubble);
        Core.RemoveObjectFromTile(Core.TileAt(tileObject.Coordinate), tileObject, isRemoveInMatch: true);
        Core.InvokeTileObjectChange(tileObject, ETileObjectChange.kDestroyed, destroyed.EventTimestamp);
    }

    /// <summary>
    /// The loop over the reservations has already run in this PostUpdate, so the item appears in
    /// the next one at the earliest.
    /// </summary>
    private void DropItem(TileObject block) =>
        Reserve(new StReservation(
            block.Coordinate, block.Item, block.ItemUID, Core.CurrentTime, EItemDropReason.kUnboxed));

    private void EndBubble(Bubble bubble)
    {
        bubble.HP = 0;
        if (Core.InBounds(bubble.Coordinate))
            Core.RefundBubbleToOwner(bubble);
        bubble.SetExploded(Core);
        Core.PushViewTask(new RemoveTileWarningTask(bubble));
    }

    /// <summary>Sorts an item into the list by its time. Items with the same time keep their order.</summary>
    private void Reserve(StReservation reservation)
    {
        int index = _reservations.Count;
        // Searches from the end and stops at an equal time. With the times 5, 8 and 8, a new 6
        // goes to index 1 and a new 8 to index 3.
        while (index > 0 && _reservations[index - 1].TimeToPublish > reservation.TimeToPublish)
            index--;
        _reservations.Insert(index, reservation);
    }

    private void OnDestroyedObjects(DestroyedObjectsEventData data)
    {
        foreach (var destroyed in data.DestroyedObjectList)
            _destroyed[destroyed.UID] = destroyed;
    }

    private void OnPreLoadItem(PreLoadItemEventData data)
    {
        foreach (var item in data.ItemList)
            _loadedItems.Enqueue(item);
    }

    private void OnPublishItem(PublishItemEventData data)
    {
        foreach (var reservation in data.PublishItemList)
            Reserve(reservation);
    }
}
