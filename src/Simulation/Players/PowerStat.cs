namespace Kiv.Simulation.Players;

/// <summary>How far the water of the player's bubbles reaches.</summary>
public sealed class PowerStat : BaseStat
{
    protected override void CalcStat(Player owner) => CurrentValue = ClampToRange(
        owner.IsPowerFixedToMin ? MinValue : owner.IsPowerFixedToMax ? MaxValue : CurrentDefaultValue);
}
