using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

// How monsters are hit, how a beaten monster is trapped in a balloon, and how it dies.
public partial class MMMonster
{
    private protected const float HitShake = 0.025f;

    private const float StrongShake = 0.125f;
    private const float BossSlowMotion = 0.3f;
    private const float BossSlowPart = 0.7f;
    private const float BossMagnification = 2;
    private const float BalloonDriftSpeed = 1.5f;

    private readonly List<MMUnit> _attackedBy = [];
    private float _reservedPopTime;
    private Vector2? _driftGoal;

    public bool IsInBalloon { get; private set; }

    /// <summary>
    /// How soon the balloon pops by itself: 0 when the monster has just been trapped, 1 at the end. A boss's balloon never
    /// pops by itself and stays at 1.
    /// </summary>
    public float BalloonProgress => BalloonTime <= 0 ? 1 : Math.Clamp(1 - (_reservedPopTime - GameLevel.Time) / BalloonTime, 0, 1);

    /// <summary>Whether the balloon has popped. The monster disappears <see cref="DeathTime"/> later.</summary>
    public bool IsDead { get; private set; }

    public float DeathTime => IsBoss ? 1.2f : 0.6f;

    private protected override bool ShedsAbnormalities => IsInBalloon || IsDead;

    private float BalloonTime => Row.BalloonTime / 1000f;

    public override bool OnTryHit(StMMAttack attack)
    {
        if (IsInBalloon || IsDead || IsGone)
            return false;
        var push = attack.Attacker?.FilterKnockBackDistance(attack.KnockBackDistance) ?? attack.KnockBackDistance;
        AddForcePositionVectorThisFrame(attack.AttackDirection * (State?.KnockBackMultiplier ?? 0) * push);
        // Note the attacker before the damage, since a monster that splits dies at once.
        if (attack.Attacker != null && !_attackedBy.Contains(attack.Attacker))
            _attackedBy.Add(attack.Attacker);
        ApplyDamage(new(attack.Damage, attack.DamageType, attack.IsCritical, attack.AttackMethod, attack.Attacker, attack.LightningOrigin));
        TakeAbnormalities(attack);
        GameLevel.PlaySound(Row.OnHitSound);
        return true;
    }

    public override void OnTryComaHit(StMMAttack attack)
    {
        if (IsInBalloon || IsDead || !Row.CanBeKilledByCommaShot)
            return;
        _hp = 0;
        GameLevel.Report(new MMComaKilled(this));
        KillWithEffects();
    }

    public override void ApplyDamage(StMMDamage damage)
    {
        if (HP == 0 || IsInBalloon || IsDead)
            return;
        _hp = Math.Max(HP - damage.Damage, 0);
        var isFelt = damage.DamageType != EDamageType.kPoison;
        if (isFelt)
            ShowHit(damage);
        GameLevel.Report(new MMDamaged(this, damage));
        if (HP == 0 && Row.MonsterIDsOnDie.Length > 0)
        {
            Die();
            SpawnObjects();
        }
        else if (HP == 0)
            SetBalloon();
        else
        {
            if (Row.LowHpPercent * MaxHP >= HP * 100 && FindStateWithID(Row.LowHpState) is { } low && low != State)
                SetState(low);
            if (isFelt)
                GameLevel.Report(new MMShake(damage.IsCritical ? StrongShake : HitShake));
        }
    }

    internal void OnPopBalloon() => KillWithEffects();

    internal virtual void Die()
    {
        if (IsDead)
            return;
        foreach (var weapon in Row.WeaponIDsOnDie)
            FireOnTheSpot(weapon);
        ShowDieEffect();
        GameLevel.LootingSystem.DropItemsOf(this);
        MMGameItemObject.DropByChance(GameLevel, Position);
        _attackedBy.ForEach(attacker => attacker.NotifyAttackeeDead(this));
        foreach (var addOn in GameLevel.Player.GetAddOns(EAddOnType.kShotOnDeath))
            FireOnTheSpot(addOn.Params[0]);
    }

    /// <summary>Replaces this monster with another one, which also gets its loot. This one doesn't count as killed.</summary>
    internal void Transform(int monsterID)
    {
        if (GameLevel.Spawn(monsterID, Position) is { } next)
            next.DropItems.AddRange(DropItems);
        else
            GameLevel.LootingSystem.DropItemsOf(this);
        GameLevel.PlaySound("skill_pet_common");
        GameLevel.Report(new MMEffect("transform", Position, HitBoxRadius));
        SetState(null);
        Remove();
    }

    private protected void ShowHit(StMMDamage damage)
    {
        GameLevel.PlaySound("crash_charge_skill");
        if (!LockHitAnimation)
            PlayAnimation(EMMAnimation.kBeHit);
        if (damage.DamageType != EDamageType.kPoison)
            GameLevel.Report(new MMHitEffect(this, damage.DamageType, damage.LightningOrigin));
    }

    private protected void SetBalloon()
    {
        SetState(null);
        SetDefaultAnimation(EMMAnimation.kLocked);
        (IsInBalloon, _reservedPopTime) = (true, GameLevel.Time + BalloonTime);
        GameLevel.PlaySound("character_locked");
    }

    private protected void ShowDieEffect()
    {
        SetState(null);
        SetDefaultAnimation(EMMAnimation.kDead);
        (IsDead, IsInBalloon) = (true, false);
        GameLevel.After(DeathTime, this, Remove);
        if (IsBoss)
            GameLevel.Start(ShowBossDieEffect());
    }

    private IEnumerable<float> ShowBossDieEffect()
    {
        (GameLevel.TimeScale, GameLevel.IsZoomWithBoss) = (BossSlowMotion, true);
        GameLevel.Report(new MMZoomStarted(BossMagnification, DeathTime, IsBoss: true));
        yield return DeathTime * BossSlowPart;
        GameLevel.TimeScale = 1;
        yield return DeathTime * (1 - BossSlowPart);
        GameLevel.IsZoomWithBoss = false;
        GameLevel.Report(new MMZoomStopped());
    }

    private void UpdateBalloon()
    {
        if (!IsInBalloon || IsKnockingBack)
            return;
        if (IsBoss)
            Position = Position.MoveToward(_driftGoal ??= FindReachableSpot(), BalloonDriftSpeed * MMRun.StepTime);
        else if (GameLevel.Time >= _reservedPopTime)
            OnPopBalloon();
    }

    /// <summary>
    /// Returns a place where the hero can reach the monster. A boss's balloon doesn't pop by itself, so it must
    /// not stay over a pool or a block.
    /// </summary>
    private Vector2 FindReachableSpot()
    {
        var floor = GameLevel.Board.GetReachable(new(GameLevel.Map.PlayerStartPosition), EMMPassage.None);
        return floor.Count == 0 || floor.Contains(new(Position)) ? Position : floor.MinBy(cell => Vector2.Distance(cell.Center, Position)).Center;
    }

    private void KillWithEffects()
    {
        GameLevel.PlaySound("character_die");
        IsInBalloon = false;
        Die();
        if (!IsBoss)
            GameLevel.Report(new MMShake(StrongShake));
        SpawnObjects();
    }

    /// <summary>
    /// Lets other monsters take this one's place. Call this last: if one of their rows has a fault, this monster is dead all the same, and
    /// the room can end.
    /// </summary>
    private void SpawnObjects()
    {
        var offsets = Row.OffsetsOnDieSpawn;
        foreach (var (i, id) in Row.MonsterIDsOnDie.Index())
            GameLevel.Spawn(id, Position)?.AddForcePositionVectorThisFrame(new(offsets.Thousandths(2 * i), offsets.Thousandths(2 * i + 1)));
    }

    private void FireOnTheSpot(int weaponID) => MMWeaponComponent.CreateFromTable(weaponID, this, Position)?.StartAttack(null);
}
