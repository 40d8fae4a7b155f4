/*
 * Collects successful take answers and discards in two queues as their events arrive, and works
 * them off in PostUpdate, where Remove takes the item off the board, applies a taken item's effect
 * and reports the change.
 */
namespace Kiv.Simulation.Items;

/// <summary>Takes items off the board, and gives their effects to the players who took them.</summary>
public sealed class ItemTakenSystem(GameCore core) : GameSystem(core)
{
    private readonly Queue<ResPlayerTakeItemEventData> _taken = new();
    private readonly Queue<DiscardItemEventData> _discarded = new();

    public override ESystemOrder Order => ESystemOrder.kTakenItemSystem;

    public override void Initailize()
    {
        Listen<ResPlayerTakeItemEventData>(answer =>
        {
            if (answer.IsSuccess)
                _taken.Enqueue(answer);
        });
        Listen<DiscardItemEventData>(_discarded.Enqueue);
    }

    public override void PostUpdate(float timeDelta)
    {
        // Taken items go first, so an item that is both taken and discarded in one tick still
        // gives its effect, and its discard then finds nothing to remove.
        while (_taken.TryDequeue(out var taken))
        {
            Remove(taken.ItemUID, ETileObjectChange.kItemTaken, taken.EventTimestamp,
                item => item.Apply(taken.TargetPlayer, taken.FieldItemAmount));
            // The view may have marked the item, and removes the mark when it gets this record.
            Core.Events.SendEvent(new DiscardItemEventData(taken.ItemUID, Core.CurrentTimestamp));
        }
        while (_discarded.TryDequeue(out var discarded))
            Remove(discarded.ItemUID, ETileObjectChange.kDestroyed, discarded.EventTimestamp);
    }

    private void Remove(uint uid, ETileObjectChange change, uint timestamp, Action<ItemObject>? apply = null)
    {
        // An item that is gone, or that the board won't release, gets no effect and no change
        // record, so a repeated answer can't apply it twice.
        if (Core.GetTileObject<ItemObject>(uid) is not { } item
            || !Core.RemoveObjectFromTile(Core.TileAt(item.Coordinate), item, isRemoveInMatch: true))
            return;
        apply?.Invoke(item);
        Core.InvokeTileObjectChange(item, change, timestamp);
    }
}
