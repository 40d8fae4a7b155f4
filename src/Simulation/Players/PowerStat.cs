namespace Kiv.Simulation.Players;

/// <summary>How far the player's bubbles burst.</summary>
public sealed class PowerStat : BaseStat
{
    protected override void CalcStat(Player owner) => CurrentValue = ClampToRange(
        owner.IsPowerFixedToMin ? MinValue : owner.IsPowerFixedToMax ? MaxValue : CurrentDefaultValue);
}
