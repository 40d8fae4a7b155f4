using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

/// <summary>The hero's HP, and everything that heals. The server uses the same class, so both get the same numbers.</summary>
/// <param name="addOns">The hero's add-ons, which can improve healing.</param>
public sealed class MMHealth(int hp, int maxHP, IReadOnlyList<MMAddOn> addOns)
{
    public event Action<StMMHealResult>? OnHeal;

    public int HP { get; internal set; } = hp;

    public int MaxHP { get; private set; } = maxHP;

    /// <summary>The share of the HP that is missing, from 0 to 1.</summary>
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

    /// <summary>Changes the HP as an add-on does at the moment when the hero gains it.</summary>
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

    /// <summary>Takes over the HP from the server. If they are higher, this is shown as healing.</summary>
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
