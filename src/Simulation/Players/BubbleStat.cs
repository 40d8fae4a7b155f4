namespace Kiv.Simulation.Players;

/// <summary>How many bubbles the player may have on the board at once.</summary>
public sealed class BubbleStat : BaseStat
{
    /// <summary>Bubbles in play.</summary>
    public int UsedCount { get; set; }

    public override void Initialize(int minimum, int maximum)
    {
        base.Initialize(minimum, maximum);
        UsedCount = 0;
    }

    public override void Clear()
    {
        base.Clear();
        UsedCount = 0;
    }

    /// <summary>Below zero when the level fell while bubbles were in play.</summary>
    public int BubbleLeftCount(Player owner) => GetCurrentValue(owner) - UsedCount;

    protected override void CalcStat(Player owner) => CurrentValue = ClampToRange(
        owner.IsBubbleFixedToMin ? MinValue : owner.IsBubbleFixedToMax ? MaxValue : CurrentDefaultValue);
}
