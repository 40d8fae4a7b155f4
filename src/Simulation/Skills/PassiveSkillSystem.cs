namespace Kiv.Simulation.Skills;

/// <summary>
/// Casts the skills that work by themselves, when their condition is met. It can be a number of bubbles placed, a team-mate freed, or the
/// start of the match. The count then starts again, even if the skill can't be cast.
/// </summary>
public sealed class PassiveSkillSystem(GameCore core) : GameSystem(core)
{
    private readonly List<PassiveSkillTrigger> _triggers = [];
    private readonly Queue<ChangePlayerSkillEventData> _changes = new();
    // The triggers that a player had before another passive skill replaced theirs.
    private readonly Dictionary<uint, List<PassiveSkillTrigger>> _replaced = [];

    public override ESystemOrder Order => ESystemOrder.kSkillSystem;

    public override int TieOrder => 1;

    public override void Initailize()
    {
        Listen<GameStartEventData>(_ =>
        {
            AddCharacterSkills();
            foreach (var player in Core.Players)
                Count(EPassiveSkillConditionType.kGameStart, player);
        });
        Listen<AdditionalPassiveSkillCheckerEventData>(added =>
            Add(added.TargetPlayer, added.PassiveSkillId, added.PassiveSkillConditionType, added.ConditionParam));
        Listen<RemovePassiveSkillCheckerEventData>(removed =>
            _triggers.RemoveAll(trigger => trigger.Owner == removed.TargetPlayer && trigger.SkillId == removed.PassiveSkillId));
        Listen<ResetAllPassiveSkillCheckerEventData>(_ =>
        {
            _triggers.Clear();
            AddCharacterSkills();
        });
        Listen<ChangePlayerSkillEventData>(change =>
        {
            if (change.SkillButtonType == EInputType.kPassiveSkill)
                _changes.Enqueue(change);
        });
        ListenToChances();
    }

    public override void PostUpdate(float timeDelta)
    {
        // A foreach would fail here, because a cast can add or remove triggers.
        for (var i = 0; i < _triggers.Count; i++)
        {
            var trigger = _triggers[i];
            if (!trigger.IsDue(Core))
                continue;
            trigger.Reset();
            if (trigger.Pet is { } pet && !(CanHelp(trigger.Owner, pet.SkillId) && trigger.Owner.PetSkills!.TryAct(Core, pet)))
                continue;
            trigger.Owner.TryCastSkill(new StSkillCastParam(trigger.SkillId), isFromPassiveSystem: true);
        }
        while (_changes.TryDequeue(out var change))
            Change(change);
    }

    private void AddCharacterSkills()
    {
        foreach (var player in Core.Players)
        {
            Add(player, CharacterTable.GetTableRow(player.CharacterType)?.CharacterSkillId ?? 0);
            // The judge decides for all pets, also for those of players on other devices.
            foreach (var pet in player.PetSkills?.All ?? [])
            {
                if (SkillTable.GetTableRow(pet.SkillId) is { } row)
                    _triggers.Add(new(player, pet.SkillId, row.GetPassiveSkillConditionType(), row.ConditionParam) { Pet = pet });
            }
        }
    }

    /// <summary>Adds a skill with the condition of its own row.</summary>
    private void Add(Player player, int skillId)
    {
        if (CreateOwnTrigger(player, skillId) is { } trigger)
            _triggers.Add(trigger);
    }

    /// <summary>Adds the skill of an item, with the item's condition. If the skill also has one of its own, both must be met.</summary>
    private void Add(Player player, int skillId, EPassiveSkillConditionType type, int param)
    {
        if (SkillTable.GetTableRow(skillId) is not { } row || type is <= EPassiveSkillConditionType.kNone or >= EPassiveSkillConditionType.kMax
            || (row.IsPassiveSkill() && player.Role?.CanInvokePassiveSkill != true))
            return;
        _triggers.Add(new(player, skillId, type, param) { Other = CreateOwnTrigger(player, skillId) });
    }

    private static PassiveSkillTrigger? CreateOwnTrigger(Player player, int skillId) =>
        player.Role?.CanInvokePassiveSkill == true && SkillTable.GetTableRow(skillId) is { } row
        && row.GetPassiveSkillConditionType() is not EPassiveSkillConditionType.kNone and var type
            ? new(player, skillId, type, row.ConditionParam)
            : null;

    /// <summary>Whether a pet's skill would help now. If it wouldn't, for example because nobody is in its reach, the pet saves it.</summary>
    private static bool CanHelp(Player owner, int skillId)
    {
        var (core, row) = (owner.CoreLogic!, SkillTable.GetTableRow(skillId)!);
        // A skill that looks for its target itself reaches all of the board.
        var area = row.GetTargetType() == ETargetType.kSelfPos ? SkillScopes.Calculate(core, row, owner.TargetCoord, owner.Facing, level: 1) : null;
        foreach (var player in core.Players)
        {
            if (BuffActivator.IsOfUseTo(owner, player, row) && (player == owner || area?.IsInArea(player.TargetCoord) != false))
                return true;
        }
        return false;
    }

    private void Change(ChangePlayerSkillEventData change)
    {
        var player = change.TargetPlayer;
        if (!_replaced.TryGetValue(player.UID, out var replaced))
            _replaced.Add(player.UID, replaced = []);
        if (change.IsReset)
        {
            _triggers.RemoveAll(trigger => trigger.Owner == player);
            _triggers.AddRange(replaced);
            replaced.Clear();
            Core.ResetPlayerSkill(player, EInputType.kPassiveSkill);
            return;
        }
        replaced.AddRange(_triggers.Where(trigger => trigger.Owner == player));
        _triggers.RemoveAll(trigger => trigger.Owner == player);
        Add(player, change.NewSkillId);
        if (SkillTable.GetTableRow(change.NewSkillId) is { } row)
            Core.ChangePlayerSkill(player, EInputType.kPassiveSkill, row.GetSkillClassType(), change.NewSkillId);
    }

    private void ListenToChances()
    {
        Listen<InBubbledEventData>(OnTrap);
        Listen<OutBubbledEventData>(free => Count(EPassiveSkillConditionType.kEscapeInBalloon, free.TargetPlayer));
        Listen<ResPlayerTakeItemEventData>(taken => Count(EPassiveSkillConditionType.kTakeItem, taken.IsSuccess ? taken.TargetPlayer : null));
        Listen<DestroyedObjectsEventData>(OnDestroyedObjects);
        Listen<PlacedBubbleEventData>(placed => Count(EPassiveSkillConditionType.kPutBubbleCount, Core.GetPlayerByUID(placed.PlayerWhoPlacedBubbleUID)));
        Listen<SkillStateChangeEventData>(OnSkillStateChange);
        Listen<ResKickBubbleEventData>(OnKick);
        Listen<ChangeThrownBubbleStateEventData>(OnThrow);
        Listen<RideOnVehicleEventData>(ride => Count(EPassiveSkillConditionType.kTakeVehicle, ride.TargetPlayer));
        Listen<RideOffVehicleEventData>(ride => Count(EPassiveSkillConditionType.kRemoveVehicle, ride.TargetPlayer));
        Listen<RespawnEventData>(back => Count(EPassiveSkillConditionType.kRevive, back.TargetPlayer));
        Listen<BeTouchedFromPlayerEventData>(OnTouch);
        Listen<PlayerHitWaterAndNotBubbledEventData>(hit => Count(EPassiveSkillConditionType.kHitWaterAndNotBubbled, hit.TargetPlayer));
    }

    private void OnTrap(InBubbledEventData trap)
    {
        Count(EPassiveSkillConditionType.kSelfBubbled, trap.TargetPlayer);
        foreach (var uid in trap.BurstInvokePlayers)
        {
            if (Core.GetPlayerByUID(uid) is { } trapper && trapper.Team != trap.TargetPlayer.Team)
                Count(EPassiveSkillConditionType.kEnemyBubbled, trapper);
        }
    }

    private void OnDestroyedObjects(DestroyedObjectsEventData destroyed)
    {
        if (_triggers.Count == 0)
            return;
        foreach (var one in destroyed.DestroyedObjectList)
        {
            // Bubbles that have burst are no longer on the board, so they don't count as broken blocks.
            if (one is not { Hp: 0, DestroyerUIDList: { } destroyers } || !Core.TryGetTileObject(one.UID, out _))
                continue;
            foreach (var player in Core.Players)
            {
                if (destroyers.Contains(player.UID))
                    Count(EPassiveSkillConditionType.kBlockDestroyCount, player);
            }
        }
    }

    private void OnKick(ResKickBubbleEventData kicked)
    {
        foreach (var bubble in kicked.KickedBubbleList)
            Count(EPassiveSkillConditionType.kKickBubbleCount, Core.GetPlayerByUID(bubble.KickerUID));
    }

    private void OnThrow(ChangeThrownBubbleStateEventData thrown)
    {
        foreach (var bubble in thrown.ThrownBubbleStateList)
        {
            if (bubble is { Status: ThrowBubbleEventData.EStatus.kThrown, IsValidThrower: true, IsLanded: false })
                Count(EPassiveSkillConditionType.kThrowBubbleCount, Core.GetPlayerByUID(bubble.ThrowerUID));
        }
    }

    private void OnSkillStateChange(SkillStateChangeEventData change)
    {
        // A later step of a skill isn't a use of its own. It can even be cast by the rival on whom the skill acts.
        if (change.ToStateType != ESkillStateType.kCast || SkillTable.GetTableRow(change.SkillId) is not { } row || row.IsPassiveSkill()
            || row.GetSkillConditionType() == ESkillConditionType.kNoCheck || row.ID == RainCloudBuffTask.RainSkill)
            return;
        switch (row.GetSkillClassType())
        {
            case ESkillClassType.kNormalSkill:
                Count(EPassiveSkillConditionType.kUseNormalSkillCount, change.TargetPlayer);
                break;
            case ESkillClassType.kSuperSkill:
                Count(EPassiveSkillConditionType.kUseSuperSkillCount, change.TargetPlayer);
                break;
        }
    }

    private void OnTouch(BeTouchedFromPlayerEventData touch)
    {
        var (toucher, touched) = (touch.FromPlayer, touch.BeTouchedPlayer);
        if (toucher.Team == touched.Team)
        {
            Count(EPassiveSkillConditionType.kSaveAlly, toucher);
            if (touch.IsByBody)
                Count(EPassiveSkillConditionType.kSaveAllyByBody, toucher);
        }
        else
        {
            Count(EPassiveSkillConditionType.kKillEnemy, toucher);
            Count(EPassiveSkillConditionType.kDead, touched);
        }
        // This counts for the other players of the team in both cases.
        foreach (var mate in Core.Players)
        {
            if (mate != touched && mate.Team == touched.Team)
                Count(EPassiveSkillConditionType.kKilledAlly, mate);
        }
    }

    private void Count(EPassiveSkillConditionType type, Player? player)
    {
        foreach (var trigger in _triggers)
        {
            if (trigger.Owner == player)
                trigger.Count(type);
        }
    }
}
