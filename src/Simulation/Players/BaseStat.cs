namespace Kiv.Simulation.Players;

/// <summary>
/// A level between the minimum and the maximum of the character. Items raise it for the match; what holds
/// for a while only changes <see cref="CurrentValue"/>, which is worked out when it is next read.
/// </summary>
public abstract class BaseStat
{
    public int MinValue { get; private set; }

    public int MaxValue { get; private set; }

    /// <summary>Levels gained above the minimum.</summary>
    public int Delta { get; private set; }

    public int CurrentValue { get; protected set; }

    public bool NeedCalcStat { get; set; }

    /// <summary>The level without anything temporary.</summary>
    public int CurrentDefaultValue => MinValue + Delta;

    public virtual void Initialize(int minimum, int maximum)
    {
        CurrentValue = minimum;
        MinValue = minimum;
        MaxValue = maximum;
        Delta = 0;
    }

    public virtual void Clear() => SetLevel(MinValue);

    /// <summary>Keeps the level for the rest of the match, within the character's range.</summary>
    public void SetLevel(int level)
    {
        Delta = Math.Min(Math.Max(level, MinValue), MaxValue) - MinValue;
        NeedCalcStat = true;
    }

    public int GetCurrentValue(Player owner)
    {
        CheckCalcStat(owner);
        return CurrentValue;
    }

    protected void CheckCalcStat(Player owner)
    {
        if (!NeedCalcStat)
            return;
        NeedCalcStat = false;
        CalcStat(owner);
    }

    protected abstract void CalcStat(Player owner);

    protected int ClampToRange(int level, int aboveMaximum = 0) => Math.Min(Math.Max(level, MinValue), MaxValue + aboveMaximum);

    public override string ToString() =>
        $"[{GetType().Name}] CalcValue {CurrentValue} MinValue {MinValue} MaxValue{MaxValue} DeltaValue {Delta} AdditionalValue{CurrentValue - CurrentDefaultValue}";
}
