using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

/// <summary>The hero's HP and all that heals. The server counts with the same class, so both come to the same numbers.</summary>
/// <param name="addOns">Those that the hero holds; read at each heal.</param>
public sealed class MMHealth(int hp, int maxHP, IReadOnlyList<MMAddOn> addOns)
{
    public event Action<StMMHealResult>? OnHeal;

    public int HP { get; internal set; } = hp;

    public int MaxHP { get; private set; } = maxHP;

    /// <summary>The part of the HP that is missing, 0 to 1.</summary>
    public float Lost => MaxHP < 1 ? 0 : 1 - (float)HP / MaxHP;

    public void Heal(int amount) => Add(amount, addOns.Sum(addOn => addOn.AddOnType switch
    {
        EAddOnType.kHealBoost => (int)MathF.Floor(addOn.Params[0] * (float)amount * 0.001f),
        EAddOnType.kDeathStrugglingHealBoost => (int)MathF.Floor(amount * Lost),
        EAddOnType.kAdditionalHeal => Math.Max(0, addOn.Params[0]),
        _ => 0,
    }));

    public void NoBoostHeal(int amount) => Add(amount, 0);

    public void IncreaseMaxHP(int amount)
    {
        MaxHP += amount;
        Heal(amount);
    }

    public void DecreaseMaxHP(int amount)
    {
        if (amount >= MaxHP)
            return;
        MaxHP -= amount;
        HP = Math.Min(HP, MaxHP);
    }

    public void RestoreHPForLevelUp() => Heal((int)(MMConfigGeneralTable.GetInt("MMLevelUp:HealRate") / 100f * MaxHP));

    /// <summary>What an add-on does to the HP when it is gained.</summary>
    public void ApplyOnlyOnceEffect(MMAddOn addOn)
    {
        var share = (int)(MaxHP * (addOn.Params[0] / 1000f));
        if (addOn.AddOnType == EAddOnType.kHealthBoost)
            IncreaseMaxHP(share);
        else if (addOn.AddOnType == EAddOnType.kHeal)
            Heal(share);
        else if (addOn.AddOnType == EAddOnType.kAdditionalMaximumHitPoint)
            IncreaseMaxHP(addOn.Params[0]);
    }

    /// <summary>Sets the HP that the server reports; an increase is shown as a heal.</summary>
    internal void SetHP(int value)
    {
        if (value > HP)
            NoBoostHeal(value - HP);
        else
            HP = value;
    }

    private void Add(int amount, int boost)
    {
        HP = Math.Min(HP + amount + boost, MaxHP);
        OnHeal?.Invoke(new(amount + boost, boost));
    }
}
