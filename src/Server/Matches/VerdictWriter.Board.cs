/*
 * Turns the judge's board events into messages for the clients and appends them to _messages.
 * ListenToBoard subscribes the handlers. A burst opens _explosion, later events of the same tick
 * fill it, and CloseExplosion must then end it, or later block moves would be added to it too.
 * What a burst message has already reported is kept in _toldGone, so that the later removal from
 * the board isn't told twice.
 */
using Kiv.Simulation.Board;
using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Events;
using Kiv.Simulation.Monsters;
using Kiv.Simulation.Projectiles;
using Kiv.Simulation.World;
using Kiv.Tables.Match;

namespace Kiv.Server;

// The messages about bubbles, water, blocks and items.
internal sealed partial class VerdictWriter
{
    /// <summary>Objects whose destruction was sent with a burst, but which are still on the judge's board.</summary>
    private readonly HashSet<uint> _toldGone = [];

    /// <summary>
    /// Maps a block's UID to the player who pushed it. The entry is used up when the block's move
    /// is told as a push.
    /// </summary>
    private readonly Dictionary<uint, uint> _pushers = [];
    /// <summary>
    /// Monsters that have become locked since the last burst. The next burst's message takes them
    /// over and empties the list.
    /// </summary>
    private readonly List<uint> _trappedMonsters = [];
    /// <summary>
    /// May still hold landed bubbles, since it is only pruned when another is added. Readers must
    /// therefore filter with IsFlying.
    /// </summary>
    private readonly List<SCMatchPutBubble> _spat = [];

    /// <summary>The message about this tick's burst. Later events of the tick add what the burst breaks and pushes.</summary>
    private SCMatchExplodeBubble? _explosion;

    /// <summary>Bubbles that a spout has thrown and that haven't landed yet.</summary>
    public IEnumerable<SCMatchPutBubble> FlyingBubbles => _spat.Where(IsFlying);

    public static MapItemInfo DescribeItem(uint uid, int itemId, StCellCoord cell) => new() { id = uid, item_id = (uint)itemId, position = cell.ToServer() };

    public static SCMatchItemSpawn DescribeSpawn(IEnumerable<PublishItemEventData.StReservation> items, uint now) =>
        Fill(new SCMatchItemSpawn { ts = now }, news => news.items, items.Select(DescribeDrop));

    /// <summary>
    /// Has the same message type as a placed bubble, but fills only failed_bubbles. The shadow ID
    /// lets the client tell which of its requests was refused.
    /// </summary>
    public static SCMatchPutBubble DescribeRefusedBubble(uint uid, uint shadowId) =>
        new() { failed_bubbles = { new() { user_id = uid, shadow_id = shadowId, result = EC_GAME_USER_CANNOT_CONTROL } } };

    /// <summary>
    /// Must be called before the judge reports the block's move, or the push is sent without a
    /// pusher.
    /// </summary>
    public void NotePusher(uint blockUID, uint playerUID) => _pushers[blockUID] = playerUID;

    /// <summary>
    /// TimeToPublish is in seconds and ts in milliseconds, so 12.5 is sent as 12500.
    /// </summary>
    private static PbItemDrop DescribeDrop(PublishItemEventData.StReservation item) =>
        new() { object_id = item.ItemUID, item_id = (uint)item.ItemID, position = item.Coordinate.ToServer(), ts = item.TimeToPublish.SecToMs() };

    private void ListenToBoard()
    {
        On<PlacedBubbleEventData>(OnPlaced);
        On<PlacedSkillBubbleEventData>(skill => OnPlaced(skill.Placed));
        On<PlacedBubbleFailureEventData>(failure => _messages.Add(DescribeRefusedBubble(failure.PlayerWhoPlacedBubbleUID, failure.ShadowId)));
        On<ResKickBubbleEventData>(kicks => _messages.AddRange(kicks.KickedBubbleList.Select(kick => new SCMatchPushBubble
        {
            ts = kick.EventTimestamp, user_id = kick.KickerUID, bubble_id = kick.KickedBubbleUID, destination = kick.DestCoord.ToServer(),
            direction = kick.ToDir.ToServer(),
        })));
        On<KickBubbleFailEventData>(kicks => _messages.AddRange(kicks.FailedBubbleDataList.Select(kick => new SCMatchPushBubbleFailure
        {
            result = EC_GAME_USER_CANNOT_CONTROL, ts = Now, user_id = kick.KickerUID, bubble_id = kick.FailedBubbleUID,
        })));
        // The same message tells of the throw and of the landing, and landed tells them apart.
        // Forced removals aren't sent as throws.
        On<ChangeThrownBubbleStateEventData>(change => _messages.AddRange(change.ThrownBubbleStateList.Where(state => !state.IsForceRemove)
            .Select(state => new SCMatchThrowBubble
            {
                ts = state.EventTimestamp, user_id = state.ThrowerUID, bubble_id = state.UID, destination = state.ToCoord.ToServer(),
                direction = state.DirectionType.ToServer(), landed = state.IsLanded,
            })));
        // Subscribes to each monster as it spawns. The lock is only noted here, because clients
        // learn of it from the burst's message.
        On<SpawnMonsterEventData>(spawn => spawn.TargetMonster.OnMonsterStateChanged += state =>
        {
            if (state == Monster.EMonsterState.kLock)
                _trappedMonsters.Add(spawn.TargetMonster.UID);
        });
        On<InvokeBurstEventData>(OnBurst);
        On<DestroyedObjectsEventData>(OnHit);
        On<TileObjectChangeEventData>(OnObjectChange);
        On<PublishItemEventData>(OnItemsComing);
    }

    /// <summary>
    /// A bubble placed at 5000 with a delay of 800 flies while Now is below 5800, and has landed at
    /// 5800 exactly. Index 0 is enough, since OnPlaced puts one bubble into each message.
    /// </summary>
    private bool IsFlying(SCMatchPutBubble spat) => spat.placed_bubbles[0].ts + spat.placed_bubbles[0].spawn_delay > Now;

    private void OnPlaced(PlacedBubbleEventData placed)
    {
        // An item ID below zero is sent as 0, since the cast to uint would turn it into a huge
        // number.
        var bubble = new MatchPlacedBubble
        {
            owner_id = (int)placed.PlayerWhoPlacedBubbleUID, bubble_id = placed.BubbleUID, ts = placed.Timestamp, position = placed.Coord.ToServer(),
            bubble = (uint)Math.Max(0, placed.BubbleItemId), power = (uint)placed.Power, shadow_id = placed.ShadowId,
        };
        var news = new SCMatchPutBubble { placed_bubbles = { bubble } };
        _messages.Add(news);
        if (placed.DelayMs == 0)
            return;
        // The message in the list holds this same object, so the delay still reaches it.
        bubble.spawn_delay = placed.DelayMs;
        _spat.RemoveAll(spat => !IsFlying(spat));
        _spat.Add(news);
    }

    /// <summary>The water of skills has no UID on the board, since clients draw it with the skill's effect.</summary>
    private void OnBurst(InvokeBurstEventData water)
    {
        // The message is added while still empty, which fixes its place among the tick's messages.
        // Later events fill it through _explosion.
        _messages.Add(_explosion = new() { ts = Now });
        foreach (var burst in water.BurstList)
        {
            // Add returns false for a bubble that has already been told, so each is listed once.
            // Explosives that aren't bubbles are left out.
            if (burst.Explosive is Bubble bubble && _toldGone.Add(bubble.UID))
                _explosion.explosions.Add(bubble.UID);
        }
        _explosion.bubbled_monsters.AddRange(_trappedMonsters);
        _trappedMonsters.Clear();
    }

    private void CloseExplosion()
    {
        // Drops a message that would tell nothing, such as that of skill water which hit nothing.
        // The items needn't be checked, since one is only added along with a destructed entry.
        // Without a burst, the pattern fails on null and nothing is removed.
        if (_explosion is { explosions: [], destructed: [], moved: [], bubbled_monsters: [] })
            _messages.Remove(_explosion);
        _explosion = null;
    }

    private void OnHit(DestroyedObjectsEventData hits)
    {
        foreach (var hit in hits.DestroyedObjectList)
        {
            // Skips hits outside a burst, hits without a known destroyer, and objects that were
            // already told or have left the board.
            if (_explosion == null || hit.DestroyerUIDList == null || _toldGone.Contains(hit.UID) || !_core.TryGetTileObject(hit.UID, out var thing))
                continue;
            _explosion.destructed.Add(
                Fill(new SCMatchExplodeBubble.Destructed { object_id = hit.UID, current_hp = hit.Hp }, entry => entry.users, hit.DestroyerUIDList));
            // A damaged object is listed with its remaining hit points but stays on the board.
            // Only at 0 is it noted as gone and its item revealed.
            if (hit.Hp > 0)
                continue;
            _toldGone.Add(hit.UID);
            if (thing is TileObject { HasItem: true } box)
                _explosion.items.Add(DescribeItem(box.ItemUID, box.Item, box.Coordinate));
        }
    }

    private void OnObjectChange(TileObjectChangeEventData change)
    {
        switch (change.ChangeType, change.TileObj)
        {
            // Remove both tests and clears the note. If a burst has already told of the object,
            // the case fails, no other case takes kDestroyed, and nothing is sent.
            case (ETileObjectChange.kDestroyed, var gone) when !_toldGone.Remove(gone.UID):
                _messages.Add(DescribeRemoval(gone));
                break;
            case (ETileObjectChange.kItemTaken, ItemObject item):
                IngameItemTable.GetTableRow(item.ItemID).TryGetItemEffect(out _, out var amount);
                _messages.Add(new SCMatchItemEffect
                {
                    ts = Now, user_id = item.TakenBy, object_id = item.UID, item_id = (uint)item.ItemID, is_enabled = true,
                    position = item.Coordinate.ToServer(), field_money_item_amount = (uint)amount,
                });
                break;
            // Must stand before the general kMoved case, so that a block moved during a burst goes
            // into the burst's message and isn't sent as a player's push.
            case (ETileObjectChange.kMoved, TileObject block) when _explosion != null:
                _explosion.moved.Add(new() { object_id = block.UID, direction = change.DirectionType.ToServer() });
                break;
            case (ETileObjectChange.kMoved, TileObject block):
                // Without a noted pusher, NoSlot is sent in place of a player.
                var pusher = _pushers.Remove(block.UID, out var uid) ? uid : NetworkUtil.NoSlot;
                _messages.Add(new SCMatchPushBlock { ts = Now, user = pusher, object_id = block.UID, direction = change.DirectionType.ToServer() });
                break;
            case (ETileObjectChange.kCreated, SkillTileObject thing):
                TellSkillObject(thing.Owner, thing.InvokedSkillId, new() { object_id = thing.UID, position = thing.Coordinate.ToServer() });
                break;
        }
    }

    /// <summary>
    /// A trap that goes without having been triggered falls through to the plain removal, so
    /// clients don't take it for sprung.
    /// </summary>
    private object DescribeRemoval(TileObjectBase gone) => gone switch
    {
        ItemObject item => new SCMatchDiscardItem { items = { DescribeItem(item.UID, item.ItemID, item.Coordinate) } },
        SkillWallObject => new SCMatchExpireSkillWall { ts = Now, walls = { new() { object_id = gone.UID } } },
        SkillTrapObject { IsTriggered: true } trap => new SCMatchTriggerTrap { ts = Now, trap_id = trap.UID, user_id = trap.Owner.UID },
        _ => new SCMatchRemoveObject { ts = Now, objects = { new() { object_id = gone.UID, position = gone.Coordinate.ToServer() } } },
    };

    /// <summary>Items that a popped player or a worm drops are left out here. They are sent with the message about the death.</summary>
    private void OnItemsComing(PublishItemEventData coming)
    {
        var items = coming.PublishItemList;
        // The first item decides for the whole list. Airplane items get their own message only
        // while the first one is still to come. Once its time is reached, they are sent as an
        // ordinary spawn.
        switch (items)
        {
            case [] or [{ PublishedReason: EItemDropReason.kDead }, ..]:
                break;
            case [{ PublishedReason: EItemDropReason.kAirplane } first, ..] when first.TimeToPublish > _core.CurrentTime:
                _messages.Add(Fill(new SCMatchAirplane { ts = Now }, news => news.items, items.Select(DescribeDrop)));
                break;
            case [{ PublishedReason: EItemDropReason.kFlagRegen }, ..]:
                _messages.Add(Fill(new SCMatchNotifyFlagDrop { ts = Now }, news => news.flags, items.Select(DescribeDrop)));
                break;
            default:
                var spawn = DescribeSpawn(items, Now);
                // Only the first item's source is sent, as a cell, and null if it has none.
                spawn.src_pos = items[0].SourcePosition is { } source ? new StCellCoord(source).ToServer() : null;
                _messages.Add(spawn);
                break;
        }
    }
}
