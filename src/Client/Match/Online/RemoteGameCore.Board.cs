using System.Numerics;
using Kiv.Simulation.Events;
using Kiv.Simulation.Projectiles;
using Kiv.Simulation.World;
using Kiv.Tables.Match;

namespace Kiv.Client.Match;

using DestroyedObject = DestroyedObjectsEventData.DestroyedObject;
using StReservation = PublishItemEventData.StReservation;

// Handles the server's messages about bubbles, blocks and items.
public sealed partial class RemoteGameCore
{
    /// <summary>The bubbles that have been placed already. The server may send the same bubble over both TCP and UDP.</summary>
    private readonly HashSet<uint> _usedBubbleUIDs = [];

    internal void NotifyPublishItems(List<PbItemDrop> drops, EItemDropReason reason, Vector2? source = null)
    {
        var items = drops.Where(static drop => IsKnown(drop.item_id))
            .Select(drop => new StReservation(drop.position.ToClient(), (int)drop.item_id, drop.object_id, drop.ts.MsToSec(), reason, source)).ToArray();
        if (items.Length == 0)
            return;
        if (reason == EItemDropReason.kAirplane)
            Events.SendEvent(new PreLoadItemEventData([.. items.Select(item => new PreLoadItemEventData.StLoadItem(item.ItemID, item.ItemUID))]));
        Events.SendEvent(new PublishItemEventData(items));
    }

    private static bool IsKnown(uint itemId) => IngameItemTable.GetTableRow((int)itemId) != null;

    private void PublishNow(List<MapItemInfo> items, EItemDropReason reason) => Events.SendEvent(new PublishItemEventData(
        [.. items.Where(static item => IsKnown(item.item_id))
            .Select(item => new StReservation(item.position.ToClient(), (int)item.item_id, item.id, CurrentTime, reason))]));

    private void HandlePutBubble(SCMatchMove? move, List<MatchPlacedBubble> placedBubbles, List<MatchFailedBubble> failedBubbles)
    {
        if (move != null)
            HandleMatchMove(move);
        foreach (var placed in placedBubbles)
        {
            if (_usedBubbleUIDs.Add(placed.bubble_id))
            {
                Events.SendEvent(new PlacedBubbleEventData((uint)placed.owner_id, placed.bubble_id, (int)placed.bubble, placed.shadow_id,
                    placed.position.ToClient(), (int)placed.power, placed.spawn_delay, placed.ts, EDirectionType.kNone));
            }
            TryUpdateShadowBubbleID((uint)placed.owner_id, placed.shadow_id);
        }
        foreach (var failed in failedBubbles)
        {
            Events.SendEvent(new PlacedBubbleFailureEventData(failed.user_id, failed.shadow_id));
            TryUpdateShadowBubbleID(failed.user_id, failed.shadow_id);
        }
    }

    private void HandleMatchExplodeBubble(SCMatchExplodeBubble burst)
    {
        Events.SendEvent(new AdditionalExplosivesEventData(burst.explosions, burst.ts));
        Events.SendEvent(new DestroyedObjectsEventData(
            [.. burst.destructed.Select(hit => new DestroyedObject(hit.object_id, hit.current_hp, hit.users, burst.ts))], burst.ts));
        foreach (var moved in burst.moved)
            Push(moved.object_id, moved.direction.ToClient(), burst.ts);
        PublishNow(burst.items, EItemDropReason.kUnboxed);
        burst.bubbled_monsters.ForEach(BubbledMonster);
    }

    private void HandleThrownBubble(SCMatchThrowBubble thrown) => Events.SendEvent(new ChangeThrownBubbleStateEventData(
        [new(thrown.user_id, false, thrown.bubble_id, thrown.destination.ToClient(), thrown.direction.ToClient(), thrown.landed, false, default, thrown.ts)],
        thrown.ts));

    private void OnMatchPushBubble(SCMatchPushBubble kick) => Events.SendEvent(
        new ResKickBubbleEventData([new(kick.user_id, kick.bubble_id, kick.destination.ToClient(), kick.direction.ToClient(), kick.ts)], kick.ts));

    protected override bool PushesCrushItems => false;

    private void HandlePushBlock(SCMatchPushBlock push)
    {
        if (push.result == ErrorCode.EC_OK)
            Push(push.object_id, push.direction.ToClient(), push.ts);
        (RoleOf(push.user) as LocalPlayerRole)?.DonePushObject(push.object_id);
    }

    private void Push(uint uid, EDirectionType direction, uint timestamp)
    {
        if (TryGetTileObject(uid, out var thing) && TileAt(thing.Coordinate) is { } from && TileAt(thing.Coordinate.Offset(direction)) is { } to)
            PerformTileObjectPush(thing, from, to, direction, timestamp);
    }

    private void HandleAirplane(SCMatchAirplane airplane)
    {
        NotifyPublishItems(airplane.items, EItemDropReason.kAirplane);
        var drops = airplane.items.Where(static drop => IsKnown(drop.item_id)).Select(drop => new AirPlaneStartEventData.StItemDrop(
            (int)drop.item_id, drop.position.ToClient(), ((long)drop.ts - InGame.AirplaneItemDropDurationInMs).MsToSec())).ToArray();
        if (drops.Length > 0)
            Events.SendEvent(new AirPlaneStartEventData(drops, airplane.ts));
    }

    private void OnMatchItemSpawn(SCMatchItemSpawn spawn) =>
        NotifyPublishItems(spawn.items, spawn.src_pos == null ? EItemDropReason.kUnboxed : EItemDropReason.kSpitout, spawn.src_pos?.ToClient().Center);

    private void RemoveObjects(IEnumerable<uint> uids, uint timestamp) =>
        Events.SendEvent(new DestroyedObjectsEventData([.. uids.Select(uid => new DestroyedObject(uid, 0, null, timestamp))], timestamp));

    private void OnMatchTriggerTrap(SCMatchTriggerTrap answer)
    {
        var trap = GetTileObject<SkillTrapObject>(answer.trap_id);
        if (answer.result != ErrorCode.EC_OK)
        {
            trap?.ResetTriggerd();
            return;
        }
        trap?.Trigger();
        RemoveObjects([answer.trap_id], answer.ts);
    }
}
