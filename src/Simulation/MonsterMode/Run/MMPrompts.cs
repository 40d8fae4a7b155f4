namespace Kiv.Simulation.MonsterMode;

/// <summary>A window that waits for <see cref="MMRun.Answer"/>.</summary>
public abstract class MMPrompt
{
    public virtual bool FreezesGame => true;

    /// <summary>Answers go from 0 to one less than this.</summary>
    public virtual int AnswerCount => 2;

    internal Action<int> OnAnswer { get; set; } = _ => { };
}

/// <summary>Answered with the index of an add-on.</summary>
public sealed class MMLevelUpPrompt(int level, IReadOnlyList<int> addOnIDs) : MMPrompt
{
    public int Level { get; } = level;
    public IReadOnlyList<int> AddOnIDs { get; } = addOnIDs;
    public override bool FreezesGame => false;
    public override int AnswerCount => AddOnIDs.Count;
}

/// <summary>Answered with the index of an add-on.</summary>
public sealed class MMAngelPrompt(IReadOnlyList<int> addOnIDs) : MMPrompt
{
    public IReadOnlyList<int> AddOnIDs { get; } = addOnIDs;
    public override int AnswerCount => AddOnIDs.Count;
}

/// <summary>1 pays the price in maximum HP, 0 refuses.</summary>
public sealed class MMDevilPrompt(int addOnID, int price) : MMPrompt
{
    public int AddOnID { get; } = addOnID;
    public int Price { get; } = price;
}

/// <summary>Answered with 0 when the wheel has stopped, which grants the reward.</summary>
public sealed class MMRoulettePrompt(IReadOnlyList<StMMRouletteEntry> entries, int targetIndex, float targetRotationCount) : MMPrompt
{
    public IReadOnlyList<StMMRouletteEntry> Entries { get; } = entries;
    public int TargetIndex { get; } = targetIndex;

    /// <summary>In whole turns. Slot i reaches from (i - 0.5) / 6 to (i + 0.5) / 6 of a turn.</summary>
    public float TargetRotationCount { get; } = targetRotationCount;

    public override int AnswerCount => 1;
}

/// <summary>Answered with 0 when the window closes. Purchases don't concern the run.</summary>
public sealed class MMBlackMarketPrompt : MMPrompt
{
    public override int AnswerCount => 1;
}

/// <summary>1 pays for a revival, 0 gives up.</summary>
public sealed class MMRevivePrompt(int reviveCountLeft) : MMPrompt
{
    public int ReviveCountLeft { get; } = reviveCountLeft;
}

/// <summary>The server has refused a request. 0 gives the run up; 1, where offered, asks again.</summary>
public sealed class MMRefusalPrompt(ErrorCode error, bool canRetry) : MMPrompt
{
    public ErrorCode Error { get; } = error;
    public bool CanRetry { get; } = canRetry;
    public override int AnswerCount => CanRetry ? 2 : 1;
}

public enum ERouletteRewardType { kRedVirir, kRedVirirAndExp, kAddOn, kHeal }

/// <param name="RewardValue">An amount, or an add-on.</param>
public readonly record struct StMMRouletteEntry(ERouletteRewardType RewardType, int RewardValue);
