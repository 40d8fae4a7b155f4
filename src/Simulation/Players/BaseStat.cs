namespace Kiv.Simulation.Players;

/// <summary>
/// A level between the minimum and the maximum of the character. Items raise it for the rest of the match. Effects that end again change
/// only <see cref="CurrentValue"/>, which is worked out anew when somebody reads it.
/// </summary>
public abstract class BaseStat
{
    public int MinValue { get; private set; }

    public int MaxValue { get; private set; }

    /// <summary>How far the level is above the minimum.</summary>
    public int Delta { get; private set; }

    public int CurrentValue { get; protected set; }

    public bool NeedCalcStat { get; set; }

    /// <summary>The level without effects that end again.</summary>
    public int CurrentDefaultValue => MinValue + Delta;

    public virtual void Initialize(int minimum, int maximum)
    {
        CurrentValue = minimum;
        MinValue = minimum;
        MaxValue = maximum;
        Delta = 0;
    }

    public virtual void Clear() => SetLevel(MinValue);

    /// <summary>Sets the level for the rest of the match, within the limits of the character.</summary>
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
