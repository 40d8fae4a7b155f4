/*
 * Turns the answers to placement requests into bubbles on tiles. Events fill the queues, and
 * Update empties them: a positive answer replaces the preview with the real bubble, which goes
 * through PerformPlaceBubble at once or waits in the delayed list, while a refusal only removes
 * the preview. About once a second, a clean-up drops old requests and reports overdue bubbles as
 * destroyed. DestroyedObjectsEventData takes bubbles off the watch list again.
 */
namespace Kiv.Simulation.Bubbles;

/// <summary>
/// Places the bubbles that the judge has allowed, at once or after a delay. Requests that are never answered are dropped.
/// </summary>
public class PlacedBubbleSystem(GameCore core) : GameSystem(core)
{
    private const float CleanUpInterval = 1;
    private const uint PendingLifeInMs = 3000;
    private const uint MissedExplosionInMs = 1000;

    private readonly Queue<PlacedBubbleEventData> _placed = [];
    private readonly Queue<PlacedBubbleFailureEventData> _failures = [];
    private readonly List<DelayedBubble> _delayed = [];
    /// <summary>
    /// Bubbles under watch for a missed explosion. Only this class's own PerformPlaceBubble fills
    /// it, so an override that doesn't call the base version leaves it empty.
    /// </summary>
    private readonly List<Bubble> _controlled = [];
    private float _sinceCleanUp;

    public override ESystemOrder Order => ESystemOrder.kPlacedBubbleSystem;

    public override void Initailize()
    {
        Listen<PlacedBubbleEventData>(_placed.Enqueue);
        Listen<PlacedBubbleFailureEventData>(_failures.Enqueue);
        Listen<DestroyedObjectsEventData>(OnDestroyedObjects);
    }

    public override void Update(float timeDelta)
    {
        // This has to be read before the loop below empties the queue. A delayed bubble counts
        // even if it isn't due yet.
        bool hasNews = _placed.Count > 0 || _delayed.Count > 0;
        while (_placed.TryDequeue(out var placed))
            Place(placed);
        PlaceDelayedBubbles();
        if (hasNews)
            Core.EndAllPlacedBubble();
        while (_failures.TryDequeue(out var failure))
            RemoveShadowBubble(failure.PlayerWhoPlacedBubbleUID, failure.ShadowId);

        _sinceCleanUp += timeDelta;
        if (_sinceCleanUp < CleanUpInterval)
            return;
        _sinceCleanUp = 0;
        DropUnansweredRequests();
        RemoveMissedBubbles();
    }

    /// <summary>
    /// Puts a bubble on its tile. In an online match, this version also watches the bubble until the server reports that it has burst.
    /// </summary>
    protected virtual void PerformPlaceBubble(Tile tile, Bubble bubble, uint timestamp, EDirectionType placedDirection)
    {
        _controlled.Add(bubble);
        Core.PerformPlaceBubble(tile, bubble, timestamp);
    }

    private void Place(PlacedBubbleEventData placed)
    {
        if (Core.TileAt(placed.Coord) is not { } tile)
            return;
        var owner = Core.GetPlayerByUID(placed.PlayerWhoPlacedBubbleUID);
        // The preview gives its place in the player's stock back before the real bubble takes one.
        // With 2 used, the count goes to 1 and back to 2. A computer player has no preview, so
        // only the second step changes their count.
        RemoveShadowBubble(placed.PlayerWhoPlacedBubbleUID, placed.ShadowId);
        var bubble = CreateBubble(placed, owner);
        if (!bubble.IsRemote)
            owner?.BubbleDeployed();

        // With a timestamp of 10000 and a delay of 500, the bubble is due at 10500. If now is
        // 10200, it is delayed, and a spout is told to fire over 0.3 seconds.
        uint publishAt = unchecked(placed.Timestamp + placed.DelayMs);
        uint now = Core.CurrentTimestamp;
        if (now >= publishAt)
        {
            PerformPlaceBubble(tile, bubble, placed.Timestamp, placed.PlacedDir);
            return;
        }
        // The UID can belong to a spout of the map instead of a player, because SpitBubbleSystem
        // sends the spout's UID as the one who places.
        if (Core.GetTileObject<TileObject>(placed.PlayerWhoPlacedBubbleUID)?.Specialty.IsBubbleSpitter() == true)
        {
            Core.Events.SendEvent(new FireSpitBubbleEventData(
                placed.PlayerWhoPlacedBubbleUID,
                placed.BubbleItemId,
                placed.Coord,
                (publishAt - now) * 0.001f,
                placed.Timestamp));
        }
        _delayed.Add(new DelayedBubble(bubble, publishAt, placed.PlacedDir));
    }

    private Bubble CreateBubble(PlacedBubbleEventData placed, Player? owner)
    {
        // The fuse counts from the planned time of placing, not from now, so an answer that
        // arrives late doesn't make it longer. Without an owner, the bubble gets the invalid team.
        var bubble = Bubble.Create(Core, new()
        {
            Coordinate = placed.Coord,
            BubbleItemId = placed.BubbleItemId,
            Power = placed.Power,
            RemoteUID = placed.BubbleUID,
            CreatedTimestamp = placed.Timestamp,
            OwnerUID = placed.PlayerWhoPlacedBubbleUID,
            ExpireGameTime = (placed.Timestamp + placed.DelayMs) * 0.001f + Core.GetBubbleExplodeTime(),
            Team = owner?.Team ?? GameCore.INVALID_TEAM_ID,
        });
        if (bubble.IsRemote)
            bubble.ExpireAfterInSec(Core, GameCore.RemoteFuse);
        if (owner != null && bubble.BuffActivatorList != null && SkillTable.GetTableRow(placed.BubbleItemId) is { } skill)
        {
            var area = new ScopeAreaData(Core);
            area.Add(placed.Coord);
            bubble.BuffActivatorList.Add(BuffActivator.Create(Core, owner, skill, new(owner.UID, skill.ID, 1, placed.Coord, area), EBuffGroupType.kGroup1));
        }
        return bubble;
    }

    private void PlaceDelayedBubbles()
    {
        uint now = Core.CurrentTimestamp;
        // The later of the two clocks decides. A bubble due at 10500 is placed when the local
        // clock shows 10400 but the last message was stamped 10520.
        uint reached = Math.Max(now, Core.LastReceiveMessageTimestamp);
        for (int i = 0; i < _delayed.Count;)
        {
            var delayed = _delayed[i];
            if (delayed.PublishAt > reached)
            {
                i++;
                continue;
            }
            // The index stays as it is, because the next entry moves into this place.
            _delayed.RemoveAt(i);
            if (Core.TileAt(delayed.Bubble.Coordinate) is { } tile)
                PerformPlaceBubble(tile, delayed.Bubble, now, delayed.PlacedDirection);
        }
    }

    private void RemoveShadowBubble(uint playerUID, uint shadowID)
    {
        // The entry is taken out first, so a second call for the same shadow finds nothing and
        // can't give the stock back twice.
        if (!Core.TryGetAndRemovePendingBubble(shadowID, playerUID, out var pending))
            return;
        if (pending.BubbleContext is not { } preview || Core.GetPlayerByUID(playerUID) is not { } player)
            return;
        player.BubbleDone();
        Core.InvokeTileObjectChange(preview, ETileObjectChange.kDestroyed, Core.CurrentTimestamp);
    }

    private void DropUnansweredRequests()
    {
        uint now = Core.CurrentTimestamp;
        var pending = Core.GetPendingBubbles();
        // Goes backwards, because RemoveShadowBubble takes entries out of the pending bubbles
        // during the loop.
        for (int i = pending.Count - 1; i >= 0; i--)
        {
            if (pending[i].CreatedTimestamp + PendingLifeInMs < now)
                RemoveShadowBubble(pending[i].PlayerUID, pending[i].ShadowID);
        }
    }

    private void RemoveMissedBubbles()
    {
        if (_controlled.Count == 0)
            return;
        uint now = Core.CurrentTimestamp;
        uint last = Core.LastReceiveMessageTimestamp;
        // Measures against the last message, not the local clock, so a pause in the messages alone
        // makes no bubble overdue. A bubble due at 20000 is missed once a message is stamped later
        // than 21000. ToArray ends the walk before the event below leads OnDestroyedObjects to
        // shrink this list.
        var missed = _controlled
            .Where(bubble => !bubble.IsRemote && !bubble.BeingThrownState && !bubble.CheckKicked(Core)
                && bubble.ExplodeTimestamp + MissedExplosionInMs < last)
            .Select(bubble => new DestroyedObjectsEventData.DestroyedObject(bubble.UID, 0, null, now))
            .ToArray();
        if (missed.Length > 0)
            Core.Events.SendEventAndBroadCast(new DestroyedObjectsEventData(missed, now));
    }

    private void OnDestroyedObjects(DestroyedObjectsEventData destroyed)
    {
        if (_controlled.Count > 0)
            _controlled.RemoveAll(bubble => destroyed.DestroyedObjectList.Any(entry => entry.UID == bubble.UID));
    }

    private readonly record struct DelayedBubble(Bubble Bubble, uint PublishAt, EDirectionType PlacedDirection);
}
