namespace Kiv.Simulation.Players;

/// <summary>The player's speed, the power of their bubbles, and how many they can place.</summary>
public sealed partial class Player
{
    private readonly SpeedStat _speed = new();
    private readonly PowerStat _power = new();
    private readonly BubbleStat _bubble = new();

    /// <summary>The level that counts now. If you set it, the player keeps it for the rest of the match.</summary>
    public int SpeedLevel
    {
        get => _speed.GetCurrentValue(this);
        set => _speed.SetLevel(value);
    }

    public int Power
    {
        get => _power.GetCurrentValue(this);
        set => _power.SetLevel(value);
    }

    public int BubbleLevel
    {
        get => _bubble.GetCurrentValue(this);
        set => _bubble.SetLevel(value);
    }

    /// <summary>The levels without effects that end again.</summary>
    public int SpeedStatLevel => _speed.CurrentDefaultValue;

    public int PowerStatLevel => _power.CurrentDefaultValue;

    public int BubbleStatLevel => _bubble.CurrentDefaultValue;

    public int MinSpeedLevel => _speed.MinValue;

    public int MaxSpeedLevel => _speed.MaxValue;

    public int MinPowerLevel => _power.MinValue;

    public int MaxPowerLevel => _power.MaxValue;

    public int MinBubbleLevel => _bubble.MinValue;

    public int MaxBubbleLevel => _bubble.MaxValue;

    /// <summary>In cells a second.</summary>
    public float Speed => _speed.GetSpeed(this);

    /// <summary>How many more bubbles the player can place.</summary>
    public int BubbleLeft => _bubble.BubbleLeftCount(this);

    public int UsedBubbleCount
    {
        get => _bubble.UsedCount;
        set => _bubble.UsedCount = value;
    }

    public bool IsSpeedFixedToMax => IsFixed(EBuffType.kFixSpeedMinOrMax, toMaximum: true) || _speedFixedToMaxExpires != 0;

    public bool IsPowerFixedToMax => IsFixed(EBuffType.kFixPowerMinOrMax, toMaximum: true) || _powerFixedToMaxExpires != 0;

    public bool IsBubbleFixedToMax => IsFixed(EBuffType.kFixBubbleMinOrMax, toMaximum: true) || _bubbleFixedToMaxExpires != 0;

    public bool IsSpeedFixedToMin => IsFixed(EBuffType.kFixSpeedMinOrMax, toMaximum: false);

    public bool IsPowerFixedToMin => IsFixed(EBuffType.kFixPowerMinOrMax, toMaximum: false);

    public bool IsBubbleFixedToMin => IsFixed(EBuffType.kFixBubbleMinOrMax, toMaximum: false);

    /// <summary>Whether a buff of this type holds the level.</summary>
    public bool IsFixed(EBuffType type, bool toMaximum) =>
        TryGetAbnormalityParams(type, out var parameters) && parameters[0] == (toMaximum ? 1 : 0);

    public void BubbleDeployed() => _bubble.UsedCount++;

    public void BubbleDone() => _bubble.UsedCount--;

    public void InitializeStats(GameConfig.StPlayerCharInitInfo info)
    {
        _speed.Initialize(info.SpeedMin, info.SpeedMax);
        _power.Initialize(info.PowerMin, info.PowerMax);
        _bubble.Initialize(info.BubbleMin, info.BubbleMax);
        CalcAllStats();
    }

    public void ClearAllStats()
    {
        _speed.Clear();
        _power.Clear();
        _bubble.Clear();
    }

    /// <summary>Takes away every level that the player has gained in the match. Their bubbles on the board still count.</summary>
    /// <returns>The items that gave these levels.</returns>
    public List<int> LoseGains()
    {
        var (canKick, canThrow, bubbles, power, speed) = (CanKick, CanThrow, BubbleStatLevel, PowerStatLevel, SpeedStatLevel);
        SpeedLevel = MinSpeedLevel;
        Power = MinPowerLevel;
        BubbleLevel = MinBubbleLevel;
        CanKick = false;
        CanThrow = false;
        List<int> lost = [];
        Add(ItemObject.ShoesItemID, canKick ? 1 : 0);
        Add(ItemObject.GloveItemID, canThrow ? 1 : 0);
        Add(ItemObject.BubbleItemID, bubbles - BubbleStatLevel);
        Add(ItemObject.PowerItemID, power - PowerStatLevel);
        Add(ItemObject.SpeedItemID, speed - SpeedStatLevel);
        return lost;

        void Add(int item, int count)
        {
            for (; count > 0; count--)
                lost.Add(item);
        }
    }

    /// <summary>Marks the levels as out of date. They are worked out when they are next read.</summary>
    public void CalcAllStats()
    {
        _speed.NeedCalcStat = true;
        _power.NeedCalcStat = true;
        _bubble.NeedCalcStat = true;
    }
}
