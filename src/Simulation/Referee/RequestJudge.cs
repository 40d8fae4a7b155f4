namespace Kiv.Simulation.Referee;

/// <summary>
/// Judges the requests of players on other devices, and answers each with yes or no. It refuses what an unchanged client would never ask.
/// What it allows happens in the next tick, and is reported on the event bus. If a request comes with a move, call <see cref="Move"/>
/// first. Warps, traps and goals need no request, because they follow from the moves.
/// </summary>
public sealed class RequestJudge
{
    /// <summary>How many cells a player can be away from their true place, because their moves arrive late.</summary>
    private const float Leeway = 0.6f;

    private readonly SingleGameCore _core;
    private readonly MoveCheck _moves;
    private readonly PlaceBubbleLogicSystem _bubbles;
    private readonly ObtainItemSystem _items;
    private readonly KickBubbleSystem _kicks;
    private readonly Dictionary<uint, float> _pushedAt = [];

    // What players have touched or kicked since the last tick. The board doesn't show it yet.
    private readonly HashSet<UIDHolder> _spokenFor = [];

    internal RequestJudge(SingleGameCore core)
    {
        _core = core;
        _moves = new(core);
        _bubbles = core.Systems.OfType<PlaceBubbleLogicSystem>().Single();
        _items = core.Systems.OfType<ObtainItemSystem>().Single();
        _kicks = core.Systems.OfType<KickBubbleSystem>().Single();
    }

    /// <summary>If the move is refused, the player stays where they were. The server then has to correct their client.</summary>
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

    /// <param name="shadowId">The number that the client has given to the bubble that it already shows. The answer repeats it.</param>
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
            // Half the usual time is enough, because two requests can arrive closer together than they were sent.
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

    /// <summary>
    /// The judge finds most touches by itself. This method is for a player who walked on before their last moves arrived.
    /// </summary>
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

    /// <summary>Starts to charge a skill. The judge itself measures how long the player charges it.</summary>
    public bool PrepareSkill(uint uid, int skillId) =>
        FindHolder(uid, skillId) is { } player && IsCharged(player, skillId) && !player.IsCharging(skillId)
        && player.TryCastSkill(skillId) == PlayerResultType.kSuccess;

    /// <param name="target">Only skills that are charged use it. All others find their own target.</param>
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

    /// <summary>Stops charging a skill.</summary>
    public bool CancelSkill(uint uid, int skillId)
    {
        if (Find(uid) is not { } player || !player.IsCharging(skillId))
            return false;
        player.TryCancelSkillCharges();
        return true;
    }

    /// <summary>Starts the next step of a skill in use at once.</summary>
    public bool ProceedSkill(uint uid, int skillId) => Find(uid)?.TryForceInvokeNextSkill(skillId) == true;

    internal void OnTicked() => _spokenFor.Clear();

    private static bool IsDirection(EDirectionType direction) => direction is >= EDirectionType.kLeft and <= EDirectionType.kDown;

    private static bool IsCharged(Player player, int skillId) => SkillTable.GetTableRow(player.GetApplySkillId(skillId)).IsChargingSkill();

    private static void Face(Player player, EDirectionType direction) => player.SetFacingAngleForce(StFacingAngle.FromDirectionType(direction));

    private static bool IsNear(Player player, StCellCoord cell, float reach) =>
        Vector2.Abs(player.Position - cell.Center) is var way && Math.Max(way.X, way.Y) <= reach + Leeway;

    /// <summary>Whether the player stands where they could push the object in this direction.</summary>
    private static bool IsBehind(Player player, TileObjectBase thing, EDirectionType direction) =>
        IsDirection(direction) && IsNear(player, thing.Coordinate.Offset(direction.Opposite()), 0.2f);

    private Player? Find(uint uid) => _core is { HasStarted: true, IsFinished: false } ? _core.GetPlayerByUID(uid) : null;

    /// <summary>This includes trapped players, who can also push and kick, but slowly.</summary>
    private Player? FindWalker(uint uid) => Find(uid) is { CanMove: true, State.CanProcessMove: true } player ? player : null;

    private Player? FindFree(uint uid) => Find(uid) is { State: Player.PlayerNeutralState } player ? player : null;

    /// <summary>
    /// Players can only ask for skills that are on a button. The judge itself casts the skills that follow others or work by themselves.
    /// </summary>
    private Player? FindHolder(uint uid, int skillId) =>
        Find(uid) is { } player && player.PlayerSkillStatusInfos.GetValueOrDefault(skillId)?.InputType is not (null or EInputType.kNone
            or EInputType.kPassiveSkill)
            ? player
            : null;
}
