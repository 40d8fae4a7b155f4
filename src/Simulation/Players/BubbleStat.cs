namespace Kiv.Simulation.Players;

/// <summary>How many bubbles the player may have on the board at once.</summary>
public sealed class BubbleStat : BaseStat
{
    /// <summary>How many of the player's bubbles are on the board.</summary>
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

    /// <summary>
    /// How many bubbles the player can still place. This is below 0 if the level has fallen while their bubbles were on the board.
    /// </summary>
    public int BubbleLeftCount(Player owner) => GetCurrentValue(owner) - UsedCount;

    protected override void CalcStat(Player owner) => CurrentValue = ClampToRange(
        owner.IsBubbleFixedToMin ? MinValue : owner.IsBubbleFixedToMax ? MaxValue : CurrentDefaultValue);
}
