namespace Kiv.Simulation.Referee;

/// <summary>
/// Answers what players on other machines ask for, each request with yes or no. What a fair client can't ask is refused;
/// what is granted happens in the next tick and shows on the bus. Where a request carries a move, ask for that first.
/// Warps, traps and goals need no request: they follow from the moves.
/// </summary>
public sealed class RequestJudge
{
    /// <summary>Cells by which a player may be off, since its moves come late.</summary>
    private const float Leeway = 0.6f;

    private readonly SingleGameCore _core;
    private readonly MoveCheck _moves;
    private readonly PlaceBubbleLogicSystem _bubbles;
    private readonly ObtainItemSystem _items;
    private readonly KickBubbleSystem _kicks;
    private readonly Dictionary<uint, float> _pushedAt = [];

    // What has been touched or kicked since the last tick: it doesn't show on the board yet.
    private readonly HashSet<UIDHolder> _spokenFor = [];

    internal RequestJudge(SingleGameCore core)
    {
        _core = core;
        _moves = new(core);
        _bubbles = core.Systems.OfType<PlaceBubbleLogicSystem>().Single();
        _items = core.Systems.OfType<ObtainItemSystem>().Single();
        _kicks = core.Systems.OfType<KickBubbleSystem>().Single();
    }

    /// <summary>After a refusal the player stays where it was, and its client must be corrected.</summary>
    public bool Move(uint uid, Vector2 position, StFacingAngle angle, bool isStanding)
    {
        if (Find(uid) is not { Role: SinglePlayerRole { FollowsReports: true } } player || !_moves.TryAllow(player, position))
            return false;
        var last = player.TargetCoord;
        player.Position = position;
        if (!player.IsForceMovement)
            player.SetFacingAngle(angle, isStanding);
        player.PostAdvance(last, force: false);
        return true;
    }

    /// <param name="shadowId">The client's id for the predicted bubble that it already shows; the verdict echoes it.</param>
    public bool PlaceBubble(uint uid, StCellCoord cell, uint shadowId)
    {
        if (Find(uid) is { } player && IsNear(player, cell, 0.5f) && _core.CanPlaceBubbleAt(cell) == PlayerResultType.kSuccess && !_bubbles.IsGranted(cell))
            return _bubbles.TryGrant(new(player, Bubble.PlainBubble, shadowId, cell, _core.CurrentTimestamp));
        _core.Events.SendEvent(new PlacedBubbleFailureEventData(uid, shadowId));
        return false;
    }

    public bool ThrowBubble(uint uid, EDirectionType direction)
    {
        if (FindFree(uid) is not { HasDisableBubble: false } player || !IsDirection(direction))
            return false;
        Face(player, direction);
        return _core.CheckThrowBubble(player, out var bubble) == PlayerResultType.kSuccess && _spokenFor.Add(bubble!)
            && _core.ThrowBubble(player) == PlayerResultType.kSuccess;
    }

    public bool KickBubble(uint uid, uint bubbleUID, EDirectionType direction)
    {
        if (FindWalker(uid) is { } player && Player.CanKickInGame(player) && _core.GetTileObject<Bubble>(bubbleUID) is { } bubble
            && !bubble.BeingThrownState && !bubble.CheckKicked(_core) && IsBehind(player, bubble, direction)
            && _kicks.FindKickBubbleDestTile(player, bubble, direction) != null && _spokenFor.Add(bubble))
        {
            _core.PerformKickBubble(player, bubble, direction);
            return true;
        }
        _core.Events.SendEvent(new KickBubbleFailEventData(uid, bubbleUID));
        return false;
    }

    public bool PushBlock(uint uid, uint blockUID, EDirectionType direction)
    {
        if (FindWalker(uid) is not { } player || _core.GetTileObject<TileObject>(blockUID) is not { CanMove: true } block
            || !IsBehind(player, block, direction) || _core.TileAt(block.Coordinate.Offset(direction)) is not { } to || !to.CanPushInto(direction)
            || _core.IsOtherPlayerAt(player, to.Coordinate, block.CanPassAir)
            // Require only half the push time: network jitter can deliver two requests closer together than they were sent.
            || _pushedAt.TryGetValue(uid, out var last) && _core.CurrentTime - last < GameCore.PUSH_MOVE_DURATION / 2)
            return false;
        _pushedAt[uid] = _core.CurrentTime;
        _core.PerformTileObjectPush(block, _core.TileAt(block.Coordinate)!, to, direction, _core.CurrentTimestamp);
        return true;
    }

    public bool TakeItem(uint uid, uint itemUID) =>
        Find(uid) is { CanTakeItem: true } player && _core.GetTileObject<ItemObject>(itemUID) is { } item && IsNear(player, item.Coordinate, 0.5f)
        && !(player.HasFlag && item is FlagItemObject) && _items.TryGrant(new(player, item, _core.CurrentTimestamp));

    public bool Touch(uint uid, uint otherUID)
    {
        if (Find(uid) is not { CanTouch: true, Role.HasNextState: false } player || Find(otherUID) is not { Role.HasNextState: false } other || other == player
            || !(other.CanBeTouched || player.CanTouchZombieMode && other.CanBeTouchedZombieMode && other.State is not Player.PlayerDeadState)
            || Vector2.Distance(player.Position, other.Position) > player.TouchColliderRadius + other.TouchColliderRadius + Leeway || !_spokenFor.Add(other))
            return false;
        _core.TouchPlayer(player, other, isByBody: true);
        return true;
    }

    /// <summary>The judge sees most touches by itself; this is for a player who walked on before its last moves were here.</summary>
    public bool TouchMonster(uint uid, uint monsterUID)
    {
        if (FindFree(uid) is not { CanInteraction: true } player
            || _core.Monsters.FirstOrDefault(monster => monster.UID == monsterUID) is not { CanBeTouched: true } monster
            || Vector2.Distance(player.Position, monster.Position) > player.TouchColliderRadius + Monster.TouchColliderRadius + Leeway)
            return false;
        monster.TriggerTouch();
        _core.TouchMonster(player, monster);
        return true;
    }

    /// <summary>Begins to charge a skill. How long it was charged the judge measures itself.</summary>
    public bool PrepareSkill(uint uid, int skillId) =>
        FindHolder(uid, skillId) is { } player && IsCharged(player, skillId) && !player.IsCharging(skillId)
        && player.TryCastSkill(skillId) == PlayerResultType.kSuccess;

    /// <param name="target">Counts for charged skills only; the others find their own.</param>
    public bool UseSkill(uint uid, int skillId, StCellCoord target, EDirectionType direction)
    {
        if (FindHolder(uid, skillId) is not { } player)
            return false;
        if (IsCharged(player, skillId))
        {
            return _core.InBounds(target) && player.CastSkillIfWaitForSelectedCell(skillId, target) == PlayerResultType.kSuccess
                && player.HasActivateSkill(skillId);
        }
        if (IsDirection(direction) && player.CanHandleControl && direction != player.Facing)
            Face(player, direction);
        return player.TryCastSkill(skillId) == PlayerResultType.kSuccess;
    }

    /// <summary>Gives up charging.</summary>
    public bool CancelSkill(uint uid, int skillId)
    {
        if (Find(uid) is not { } player || !player.IsCharging(skillId))
            return false;
        player.TryCancelSkillCharges();
        return true;
    }

    /// <summary>Goes on to the next step of a running skill at once.</summary>
    public bool ProceedSkill(uint uid, int skillId) => Find(uid)?.TryForceInvokeNextSkill(skillId) == true;

    internal void OnTicked() => _spokenFor.Clear();

    private static bool IsDirection(EDirectionType direction) => direction is >= EDirectionType.kLeft and <= EDirectionType.kDown;

    private static bool IsCharged(Player player, int skillId) => SkillTable.GetTableRow(player.GetApplySkillId(skillId)).IsChargingSkill();

    private static void Face(Player player, EDirectionType direction) => player.SetFacingAngleForce(StFacingAngle.FromDirectionType(direction));

    private static bool IsNear(Player player, StCellCoord cell, float reach) =>
        Vector2.Abs(player.Position - cell.Center) is var way && Math.Max(way.X, way.Y) <= reach + Leeway;

    /// <summary>Whether the player stands where it could push the object in that direction.</summary>
    private static bool IsBehind(Player player, TileObjectBase thing, EDirectionType direction) =>
        IsDirection(direction) && IsNear(player, thing.Coordinate.Offset(direction.Opposite()), 0.2f);

    private Player? Find(uint uid) => _core is { HasStarted: true, IsFinished: false } ? _core.GetPlayerByUID(uid) : null;

    /// <summary>Trapped players push and kick as well, slowly.</summary>
    private Player? FindWalker(uint uid) => Find(uid) is { CanMove: true, State.CanProcessMove: true } player ? player : null;

    private Player? FindFree(uint uid) => Find(uid) is { State: Player.PlayerNeutralState } player ? player : null;

    /// <summary>Only skills on buttons are asked for: follow-ups and passive ones the judge casts itself.</summary>
    private Player? FindHolder(uint uid, int skillId) =>
        Find(uid) is { } player && player.PlayerSkillStatusInfos.GetValueOrDefault(skillId)?.InputType is not (null or EInputType.kNone
            or EInputType.kPassiveSkill)
            ? player
            : null;
}
