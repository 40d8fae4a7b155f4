namespace Kiv.Simulation.Projectiles;

/// <summary>
/// A trap on a cell. It gives the buffs of its skill to the next player who steps there. When its time is over, it goes off without a
/// player. Some skills let the owner remove the trap.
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

    /// <summary>Called when a bubble has burst on the trap.</summary>
    public void Trigger()
    {
        IsTriggered = true;
        HP = 0;
    }

    /// <summary>Makes the trap ready again, after the server has rejected the step that had set it off.</summary>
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
            if (_staying[i] is { IsDisposed: false } player && player.TargetCoord == Coordinate)
                continue;
            _flying.Remove(_staying[i]);
            _staying.RemoveAt(i);
        }
        foreach (var player in core.Players)
        {
            // Popped players are invisible and wait where they will come back, so they don't count.
            if (player.TargetCoord != Coordinate || !player.CanInteraction || player.State is Player.PlayerDeadState || _staying.Contains(player))
                continue;
            _staying.Add(player);
            (player.InTheAir ? _flying : _entered).Add(player);
        }
        // A player who has flown over the trap is caught when they land there.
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
        // In an online match the server decides what happens now.
        if (!core.CanProcessSkill)
            return;
        HP = 0;
        foreach (var activator in BuffActivatorList)
        {
            // Effects that are meant for the owner, such as making the owner invisible, aren't for the players who were caught.
            if (activator.EnemyType.IsSelfTarget())
                continue;
            activator.TargetPlayerList.Clear();
            activator.TargetPlayerList.AddRange(targets);
            activator.BeginBuffTask(core, Owner, null, null);
        }
    }

    /// <summary>Gives the owner a skill that ends the trap. They keep it as long as the trap is there.</summary>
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
