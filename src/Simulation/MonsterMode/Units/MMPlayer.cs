/*
 * Turns the saved MMPlayerData into a live hero for one stage, and ExtractPlayerData turns the
 * hero back into such data. The constructor only creates the add-ons; ApplyLastingEffects must
 * then be called to bring back their filters and event handlers. An ordinary attack goes through
 * OnTryHit, which checks immunity, dodging and filters, then through ApplyDamage, HandleDead and
 * Kill. OnTryComaHit goes straight to Kill. Kill clears IsAlive, on which control, shooting and
 * later hits depend. Experience goes from AddExp to CheckLevelChanged, which tells the level-up
 * system.
 */
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

/// <summary>The hero, for one stage or until a revival. Add-ons change the hero through the filters and events of this object.</summary>
public sealed partial class MMPlayer : MMUnit
{
    public const float BodyRadius = 0.3f;

    private readonly MMPlayerData _data;
    private readonly List<MMAddOn> _addOns;
    private readonly MMWeaponComponent? _revivalShotWeapon;
    /// <summary>
    /// The fraction of a point, from 0 to just under 1, that AddExp carries over to the next gain.
    /// </summary>
    private float _partialExp;

    internal MMPlayer(MMGameLevel level, MMPlayerData data, Vector2 position) : base(level, position)
    {
        var row = MMPlayerCharacterTable.GetTableRow(data.CharacterID) ?? throw new InvalidDataException($"character {data.CharacterID} has no row");
        _data = data;
        // An id for which Create returns null is dropped here, so it is also missing from the data
        // that ExtractPlayerData returns.
        _addOns = [.. data.AddOnIDs.Select(MMAddOn.Create).OfType<MMAddOn>()];
        Health = new(data.HP, data.MaxHP, _addOns);
        Health.OnHeal += heal => level.Report(new MMHealed(this, heal));
        Level = data.Level;
        Exp = data.Exp;
        BaseAD = data.BaseAD;
        CritPercent = 10;
        RevivalLife = data.RevivalLife;
        // If the list is too short, the slot gets the zero value of the enum instead of an
        // exception.
        GameItem1 = data.GameItemTypes.ElementAtOrDefault(0);
        GameItem2 = data.GameItemTypes.ElementAtOrDefault(1);
        Skill = MMPlayerSkill.CreateFromTable(data.SkillID);
        Skill?.Restore(data);
        Weapon = MMWeaponComponent.CreateFromTable(row.WeaponID, this);
        _revivalShotWeapon = MMWeaponComponent.CreateFromTable(row.RevivalWeaponID, this);
        // AttackRoutine reads _data and Weapon, so both must be set before. Without a weapon its
        // loop ends at once and the hero doesn't shoot by themselves.
        _attackRoutine = new(level, AttackRoutine(), this);
    }

    /// <summary>Raised when the hero has lost HP, before the game checks whether they are dead.</summary>
    internal event Action<StMMDamage>? OnDamage;

    internal event Action? OnAttackeeKilled;

    public int CharacterID => _data.CharacterID;

    public IReadOnlyList<int> CharacterDecorations => _data.Decorations ?? [];

    public MMHealth Health { get; }

    public override int HP => Health.HP;

    public override int MaxHP => Health.MaxHP;

    public override float HitBoxRadius => 0.25f;

    public bool IsAlive { get; private set; } = true;

    /// <summary>
    /// OnTryComaHit relies on this. OnTryHit checks kUntouchable itself, because it has to report
    /// an avoided attack in that case.
    /// </summary>
    public override bool CanBeHit => IsAlive && !IsGone && !HasAbnormality(EAbnormalityType.kUntouchable);

    /// <summary>
    /// False during a roll, because the roll makes the hero uncontrollable.
    /// </summary>
    public override bool CanAttack => IsAlive && !IsGone && !HasAbnormality(EAbnormalityType.kUncontrollable);

    public int Exp { get; private set; }

    public int Level { get; private set; }

    /// <summary>The progress to the next level, from 0 to 1.</summary>
    public float ExpInRatio => Levels.GetProgress(Level, Exp);

    public bool IsWaitingLevelup => GameLevel.LevelUpSystem.IsRunning;

    public int RevivalLife { get; internal set; }

    public IReadOnlyList<MMAddOn> PlayerAddOns => _addOns;

    public MMWeaponComponent? Weapon { get; }

    public MMPlayerSkill? Skill { get; }

    public EGameItemType GameItem1 { get; private set; }

    public EGameItemType GameItem2 { get; private set; }

    public int KilledCountByThisInstance { get; private set; }

    /// <summary>In cells a second.</summary>
    public float MoveSpeed => MoveSpeedFilters.Boost(_data.BaseMoveSpeed);

    /// <summary>In attacks a second.</summary>
    public float AttackSpeed => AttackSpeedFilters.Boost(BaseAttackSpeed);

    public float DodgeRate => DodgeFilters.Boost(_data.BaseDodge);

    /// <summary>
    /// In attacks a second, before AttackSpeedFilters: 1.35 means one attack about every 0.74
    /// seconds.
    /// </summary>
    internal float BaseAttackSpeed { get; set; } = 1.35f;

    internal float ExpBoost { get; set; } = 1;

    internal List<Func<float, float>> AttackSpeedFilters { get; } = [];

    internal List<Func<float, float>> DodgeFilters { get; } = [];

    /// <summary>Each filter returns which share of an attack's damage it takes away.</summary>
    internal List<Func<StMMAttack, float>> DamageFilters { get; } = [];

    private static IReadOnlyList<IExpLevel> Levels => MMInGameExpTable.Get()?.Rows ?? [];

    /// <summary>
    /// The hero can have several add-ons of one type. This returns the one added first; use
    /// GetAddOns if all of them count.
    /// </summary>
    public MMAddOn? GetAddOn(EAddOnType type) => _addOns.Find(addOn => addOn.AddOnType == type);

    public List<MMAddOn> GetAddOns(EAddOnType type) => _addOns.FindAll(addOn => addOn.AddOnType == type);

    /// <returns>False if there is no such add-on.</returns>
    public bool AddNewAddOn(int addOnID)
    {
        if (MMAddOn.Create(addOnID) is not { } addOn)
            return false;
        // The add-on joins the list before its effects run, so an effect that looks through the
        // hero's add-ons finds it too.
        _addOns.Add(addOn);
        addOn.ApplyOnlyOnceEffect(this);
        addOn.ApplyLastingEffect(this);
        return true;
    }

    public void AddExp(int exp)
    {
        // Each orb brings little experience. If it were rounded down for each orb, a small bonus would be lost.
        var gained = exp * ExpBoost + _partialExp;
        // With a boost of 1.25, four orbs of 1 give 1.25, 1.5, 1.75 and 2 with the carried part,
        // so Exp grows by 1, 1, 1 and 2: 5 in all.
        _partialExp = gained - MathF.Floor(gained);
        Exp += (int)gained;
        CheckLevelChanged();
    }

    /// <summary>
    /// Values not named here, such as the base move speed and dodge, stay as they were loaded.
    /// Filters, ExpBoost and BaseAttackSpeed aren't written back, so a new hero gets changes to
    /// them only when the add-ons apply their lasting effects again.
    /// </summary>
    public MMPlayerData ExtractPlayerData() => _data with
    {
        Level = Level,
        Exp = Exp,
        MaxHP = MaxHP,
        HP = HP,
        BaseAD = BaseAD,
        SkillCooltimeLeft = Skill?.CooltimeLeft ?? 0,
        SkillChargeRatio = Skill?.ChargeRatio ?? 0,
        SkillChargeCount = Skill?.ChargeCount ?? 0,
        GameItemTypes = [GameItem1, GameItem2],
        RevivalLife = RevivalLife,
        AddOnIDs = [.. _addOns.Select(addOn => addOn.AddOnID)],
    };

    /// <summary>
    /// Returns false if the attack was ignored or avoided, and true if it landed, even if the
    /// filters left no damage.
    /// </summary>
    public override bool OnTryHit(StMMAttack attack)
    {
        // The hero can't dodge while the scene of a popped boss holds them.
        if (!IsAlive || IsImmune(attack) || HasAbnormality(EAbnormalityType.kInstantInvincible) || GameLevel.IsZoomWithBoss)
            return false;
        // The setting is in milliseconds: 500 gives half a second, and 0 or less gives none. This
        // comes after the check for kInstantInvincible, so the present touch still counts, and
        // before the dodge, so a dodged touch starts the time as well.
        if (attack.AttackMethod == EAttackMethod.kBodyCollision && MMConfigGeneralTable.GetInt("MMPlayer:InstantInvincible") is > 0 and var time)
            AddAbnormality(new(EAbnormalityType.kInstantInvincible, time * 0.001f));
        if (HasAbnormality(EAbnormalityType.kUntouchable) || GameLevel.Random.Chance(DodgeRate))
        {
            GameLevel.Report(new MMAttackAvoided(this));
            return false;
        }
        var damage = attack.Damage;
        // Each share is taken from the full damage and rounded up, so shares add up and don't
        // multiply. With 50 damage and shares of 0.25 and 0.5, the filters take 13 and 25, which
        // leaves 12.
        foreach (var filter in DamageFilters)
            damage = Math.Max(0, damage - (int)MathF.Ceiling(attack.Damage * filter(attack)));
        GameLevel.PlaySound("crash_charge_skill");
        GameLevel.PlaySound("field-hit");
        ApplyDamage(new(damage, EDamageType.kNormal, attack.IsCritical, attack.AttackMethod, attack.Attacker));
        TakeAbnormalities(attack);
        return true;
    }

    /// <summary>
    /// Skips dodging, filters and HP. The hero can therefore be dead with HP left, so test IsAlive
    /// and not HP.
    /// </summary>
    public override void OnTryComaHit(StMMAttack attack)
    {
        if (!CanBeHit || IsImmune(attack))
            return;
        GameLevel.Report(new MMComaKilled(this));
        Kill();
    }

    public override void ApplyDamage(StMMDamage damage)
    {
        if (damage.Damage >= 1)
        {
            // When the stairs are open, the hero has won the stage. A last bullet can't kill them any more.
            Health.HP = Math.Max(HP - damage.Damage, GameLevel.Board.HasOpenedStair ? 1 : 0);
            GameLevel.PlayerDamageCount++;
            GameLevel.Report(new MMDamaged(this, damage));
            // Comes before HandleDead, so a handler that brings HP back to 1 or more prevents the
            // death.
            OnDamage?.Invoke(damage);
        }
        // Runs even when the damage is below 1, so HP that was already used up still leads to
        // death.
        HandleDead();
    }

    internal void ApplyLastingEffects() => _addOns.ForEach(addOn => addOn.ApplyLastingEffect(this));

    internal void CheckLevelChanged()
    {
        // The level follows from Exp alone. The system is told after every gain, so the old and
        // the new level may be equal.
        var old = Level;
        Level = Levels.GetLevel(Exp);
        GameLevel.LevelUpSystem.OnPlayerLevelUp(old, Level);
    }

    internal void Celebrate(int level)
    {
        GameLevel.Report(new MMLeveledUp(this));
        Face(-Vector2.UnitY);
        // Standing becomes the default without being played, so that it doesn't take the place of
        // the level-up animation below.
        SetDefaultAnimation(EMMAnimation.kStand, playsNow: false);
        PlayAnimation(EMMAnimation.kLevelUp);
    }

    internal void HandleDead()
    {
        // The check of IsAlive keeps the death from running a second time.
        if (IsAlive && HP < 1)
            Kill();
    }

    internal void FireRevivalShot() => _revivalShotWeapon?.StartAttack(null);

    internal override void NotifyAttackeeDead(MMUnit attackee)
    {
        // Kills by shots that outlive the hero still count, but they no longer trigger the
        // add-ons' event.
        KilledCountByThisInstance++;
        if (IsAlive)
            OnAttackeeKilled?.Invoke();
    }

    private bool IsImmune(StMMAttack attack) =>
        HasAbnormality(EAbnormalityType.kInvincible)
        || Abnormalities.OfType<MMAbnormalityConditionalAttackImmune>().Any(immunity => immunity.IsImmunedOf(attack));

    private void Kill()
    {
        // Update and Control return early for a dead hero, so AttackRoutine can't clear the target
        // any more. It has to happen here, or the monster would keep its mark.
        ReleaseAttackTarget();
        GameLevel.PlaySound("character_die");
        SetDefaultAnimation(EMMAnimation.kDead);
        IsAlive = false;
    }
}
