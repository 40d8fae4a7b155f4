namespace Kiv.Simulation.Projectiles;

/// <summary>
/// Lies on a cell and puts its skill's buffs on whoever steps there next, also when its time runs out. Its owner may
/// have a skill that takes it away.
/// </summary>
public sealed class SkillTrapObject : SkillTileObject
{
    private readonly List<Player> _staying = [];
    private readonly List<Player> _flying = [];
    private readonly List<Player> _entered = [];
    private readonly List<IDisposable> _subscriptions = [];
    private readonly bool _isForEver;

    public SkillTrapObject(GameCore core, in StProjectileOrObjectParam param)
        : base(core, param)
    {
        CanPass = true;
        CanPassAir = true;
        CanPassOtherObjet = false;
        var isTack = SkillObjectTable.GetTableRow(ObjectId).GetObjectType() == ESkillObjectType.kTack;
        CanPlaceBubble = isTack;
        CanPassKickedBubble = isTack;
        if (isTack)
            Specialty = EMapObjectSpecialty.kSpikeIn;
        BuffActivatorList = param.BuffActivatorList;
        _isForEver = param.SkillData.ObjectHoldingTime == 0;
        LeftTime = param.SkillData.ObjectHoldingTime.MsToSec();
        foreach (var player in core.Players)
        {
            if (player.TargetCoord == param.FromCoord)
                _staying.Add(player);
        }
        if (TriggerSkill != null && core.CanProcessSkill)
            LendTriggerSkill(core, TriggerSkill.ID);
    }

    public IReadOnlyList<BuffActivator> BuffActivatorList { get; }

    public bool IsTriggered { get; private set; }

    public override bool CanBreak => IsTriggered;

    private bool IsExpired => !_isForEver && LeftTime <= 0;

    /// <summary>A bubble has burst on it.</summary>
    public void Trigger()
    {
        IsTriggered = true;
        HP = 0;
    }

    /// <summary>Rearms the trap after a server has rejected the step that triggered it.</summary>
    public void ResetTriggerd() => IsTriggered = false;

    public override ETileUpdateResultType UpdateTileObject(GameCore core, float timeDelta)
    {
        LeftTime -= timeDelta;
        if (IsTriggered)
            return ETileUpdateResultType.kKiVObjectExpired;
        if ((PenetrateBitFlag & (uint)EPenetrateType.kCharacter) == 0)
        {
            WatchPlayers(core);
            if (IsExpired && !IsTriggered)
                Fire(core, []);
        }
        return IsExpired ? ETileUpdateResultType.kKiVObjectExpired : ETileUpdateResultType.kSuccess;
    }

    protected internal override void OnLeftMatch()
    {
        if (_subscriptions.Count == 0)
            return;
        foreach (var subscription in _subscriptions)
            subscription.Dispose();
        _subscriptions.Clear();
        Owner.RemovePlayerSkillStatusInfo(TriggerSkill!.ID);
        Owner.ResetSuperSkillButton();
    }

    private void WatchPlayers(GameCore core)
    {
        for (var i = _staying.Count - 1; i >= 0; i--)
        {
            if (_staying[i].TargetCoord == Coordinate)
                continue;
            _flying.Remove(_staying[i]);
            _staying.RemoveAt(i);
        }
        foreach (var player in core.Players)
        {
            // Popped players wait unseen where they will come back.
            if (player.TargetCoord != Coordinate || !player.CanInteraction || player.State is Player.PlayerDeadState || _staying.Contains(player))
                continue;
            _staying.Add(player);
            (player.InTheAir ? _flying : _entered).Add(player);
        }
        // A player who flew onto it is caught on landing.
        for (var i = _flying.Count - 1; i >= 0; i--)
        {
            if (!_flying[i].CanBeTrapped)
                continue;
            _entered.Add(_flying[i]);
            _flying.RemoveAt(i);
        }
        if (_entered.Count == 0)
            return;
        var isCaught = false;
        foreach (var player in _entered)
        {
            if (player.HasThroughBubble || player.InTheAir || player.Role!.IsServerDriven)
                continue;
            core.Events.SendEvent(new PlayerEnterToTileObjectEventData(player, this, core.CurrentTimestamp));
            isCaught = true;
        }
        if (isCaught)
            Fire(core, _entered);
        _entered.Clear();
    }

    private void Fire(GameCore core, List<Player> targets)
    {
        IsTriggered = true;
        // A server decides what comes of it.
        if (!core.CanProcessSkill)
            return;
        HP = 0;
        foreach (var activator in BuffActivatorList)
        {
            // Effects meant for the owner, such as hiding it, don't apply to the players who are caught.
            if (activator.EnemyType.IsSelfTarget())
                continue;
            activator.TargetPlayerList.Clear();
            activator.TargetPlayerList.AddRange(targets);
            activator.BeginBuffTask(core, Owner, null, null);
        }
    }

    /// <summary>As long as the trap lies there, its owner has a skill that ends it.</summary>
    private void LendTriggerSkill(GameCore core, int skillId)
    {
        Owner.AddPlayerSkillStatusInfo(skillId, isChangeSuperSkill: true);
        _subscriptions.Add(core.Events.RegisterEventCallback<EffectOfSkillEventData>(effect =>
            EndIf(effect.CasterUID == Owner.UID && effect.SkillId == skillId)));
        _subscriptions.Add(core.Events.RegisterEventCallback<PlayerDeathEventData>(death => EndIf(death.DeadPlayer == Owner)));
        _subscriptions.Add(core.Events.RegisterEventCallback<RemoveInstalledTileObjectEventData>(remove =>
            EndIf(remove.OwnerUID == Owner.UID && remove.FromSkillId == skillId)));
    }

    private void EndIf(bool isOver)
    {
        if (isOver && !_isForEver)
            LeftTime = 0;
    }
}
