using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

/// <summary>
/// An upgrade of the hero. It acts once when it is gained, and hooks into the hero then and whenever a new one is built: so
/// counters, timers and lucky draws start over with each stage and revival. Some kinds only need to be held: the gun asks
/// for the enchantments, <see cref="MMHealth"/> for the healing boosts, a dying monster for its last shot.
/// </summary>
public sealed partial class MMAddOn
{
    private MMAddOn(MMAddOnTable.MMAddOnData row) => (Row, Params) = (row, [row.Param1, row.Param2, row.Param3, row.Param4]);

    public MMAddOnTable.MMAddOnData Row { get; }

    public int AddOnID => Row.ID;

    public EAddOnType AddOnType => (EAddOnType)Row.Type;

    public IReadOnlyList<int> Params { get; }

    /// <summary>What the kinds that put something into the room look like, unless the row names another template.</summary>
    public string EffectTemplatePath => Row.EffectTemplatePath.Length > 0 ? Row.EffectTemplatePath : AddOnType switch
    {
        EAddOnType.kOrbitalShield => "MonsterMode/Effects/orbit_shield",
        EAddOnType.kRandomSmokeGrenade => "MonsterMode/Effects/smoke_grenade",
        _ => "MonsterMode/Effects/explosion",
    };

    /// <summary>Null without a row, or for a kind that doesn't exist.</summary>
    public static MMAddOn? Create(int addOnID) => MMAddOnTable.GetTableRow(addOnID) is { } row && Enum.IsDefined((EAddOnType)row.Type) ? new(row) : null;

    public static bool Exists(int addOnID) => Create(addOnID) != null;

    /// <summary>A parameter that is given in thousandths.</summary>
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

    /// <summary>Wraps an effect for add-ons whose first parameter is the chance that they act in this stage.</summary>
    private Action IfLucky(MMGameLevel level, Action effect) => () =>
    {
        if (level.Random.Chance(Ratio(0)))
            effect();
    };

    /// <summary>Weakens the monsters that are there now, not those that come later.</summary>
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
