using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

/// <summary>
/// An upgrade of the hero. It has an effect when the hero gains it, and starts anew in each stage and after each revival. Some kinds do
/// nothing by themselves; other code asks whether the hero has them. The gun does so for enchantments, <see cref="MMHealth"/> for better
/// healing, and a dying monster for its last shot.
/// </summary>
public sealed partial class MMAddOn
{
    private MMAddOn(MMAddOnTable.MMAddOnData row) => (Row, Params) = (row, [row.Param1, row.Param2, row.Param3, row.Param4]);

    public MMAddOnTable.MMAddOnData Row { get; }

    public int AddOnID => Row.ID;

    public EAddOnType AddOnType => (EAddOnType)Row.Type;

    public IReadOnlyList<int> Params { get; }

    /// <summary>The template for what the add-on puts into the room. If the row names none, each kind has its own.</summary>
    public string EffectTemplatePath => Row.EffectTemplatePath.Length > 0 ? Row.EffectTemplatePath : AddOnType switch
    {
        EAddOnType.kOrbitalShield => "MonsterMode/Effects/orbit_shield",
        EAddOnType.kRandomSmokeGrenade => "MonsterMode/Effects/smoke_grenade",
        _ => "MonsterMode/Effects/explosion",
    };

    /// <summary>Returns null if there is no such row, or if its kind has no effect.</summary>
    public static MMAddOn? Create(int addOnID) => MMAddOnTable.GetTableRow(addOnID) is { } row && Enum.IsDefined((EAddOnType)row.Type)
        && (EAddOnType)row.Type is not (EAddOnType.kSlowEnemyProjectile or EAddOnType.kDodgeChance or EAddOnType.kInstantDeath) ? new(row) : null;

    public static bool Exists(int addOnID) => Create(addOnID) != null;

    /// <summary>Returns a parameter that the table gives in thousandths.</summary>
    internal float Ratio(int index) => Params[index] * 0.001f;

    internal void ApplyOnlyOnceEffect(MMPlayer player)
    {
        player.Health.ApplyOnlyOnceEffect(this);
        if (AddOnType == EAddOnType.kAdditionalBaseAttackDamage)
            player.BaseAD += Params[0];
        else if (AddOnType == EAddOnType.kReviveTicket)
            player.RevivalLife++;
    }

    internal void ApplyLastingEffect(MMPlayer player) => (GetOffence(player) ?? GetDefence(player) ?? GetHindrance(player.GameLevel))?.Invoke();

    private static int Floor(float value) => (int)MathF.Floor(value);

    /// <summary>Makes the effect depend on luck. The first parameter of the add-on is the chance that it works in this stage.</summary>
    private Action IfLucky(MMGameLevel level, Action effect) => () =>
    {
        if (level.Random.Chance(Ratio(0)))
            effect();
    };

    /// <summary>Returns an effect that weakens the monsters. Monsters that come later are not weakened.</summary>
    private Action? GetHindrance(MMGameLevel level)
    {
        const float SlowestMissiles = 0.2f;
        return AddOnType switch
        {
            EAddOnType.kMonsterMissileJammer => () => level.MonsterMissileSpeedScaler = Math.Max(SlowestMissiles, level.MonsterMissileSpeedScaler - Ratio(0)),
            EAddOnType.kRandomAdditionalMonsterPreAttackDelay => Weaken(monster => monster.ShootingPreDelayFilters.Add(_ => Ratio(1))),
            EAddOnType.kRandomMonsterAttackDamageDeboost =>
                Weaken(monster => monster.AttackDamageFilters.Add((damage, _) => -Floor(Params[1] * damage * 0.001f))),
            EAddOnType.kRandomMonsterMoveSpeedDeboost => Weaken(monster => monster.MoveSpeedFilters.Add(speed => -speed * Ratio(1))),
            EAddOnType.kRandomPoisoningMonster => Weaken(monster => monster.AddAbnormality(new MMAbnormalityPoison(Ratio(2), Params[1]))),
            _ => null,
        };

        Action Weaken(Action<MMMonster> weaken) => IfLucky(level, () => level.Monsters.ToList().ForEach(weaken));
    }
}
