namespace Kiv.Simulation.MonsterMode;

/// <summary>A window that waits for the player's answer, which comes through <see cref="MMRun.Answer"/>.</summary>
public abstract class MMPrompt
{
    public virtual bool FreezesGame => true;

    /// <summary>How many answers there are. They are numbered from 0.</summary>
    public virtual int AnswerCount => 2;

    internal Action<int> OnAnswer { get; set; } = _ => { };
}

/// <summary>The choice of an add-on at a new level. The answer is an index of the list.</summary>
public sealed class MMLevelUpPrompt(int level, IReadOnlyList<int> addOnIDs) : MMPrompt
{
    public int Level { get; } = level;
    public IReadOnlyList<int> AddOnIDs { get; } = addOnIDs;
    public override bool FreezesGame => false;
    public override int AnswerCount => AddOnIDs.Count;
}

/// <summary>The angel's choice of add-ons. The answer is an index of the list.</summary>
public sealed class MMAngelPrompt(IReadOnlyList<int> addOnIDs) : MMPrompt
{
    public IReadOnlyList<int> AddOnIDs { get; } = addOnIDs;
    public override int AnswerCount => AddOnIDs.Count;
}

/// <summary>The devil's offer. The answer 1 pays for it with maximum HP, and 0 refuses.</summary>
public sealed class MMDevilPrompt(int addOnID, int price) : MMPrompt
{
    public int AddOnID { get; } = addOnID;
    public int Price { get; } = price;
}

/// <summary>The wheel of fortune. When it has stopped, the answer is 0, and the hero gets the reward.</summary>
public sealed class MMRoulettePrompt(IReadOnlyList<StMMRouletteEntry> entries, int targetIndex, float targetRotationCount) : MMPrompt
{
    public IReadOnlyList<StMMRouletteEntry> Entries { get; } = entries;
    public int TargetIndex { get; } = targetIndex;

    /// <summary>
    /// How many times the wheel turns. The fraction says where it stops: slot i lies between (i - 0.5) / 6 and (i + 0.5) / 6 of a turn.
    /// </summary>
    public float TargetRotationCount { get; } = targetRotationCount;

    public override int AnswerCount => 1;
}

/// <summary>The trader's shop. When the player closes it, the answer is 0. What they buy has no effect on the run.</summary>
public sealed class MMBlackMarketPrompt : MMPrompt
{
    public override int AnswerCount => 1;
}

/// <summary>Asks whether to revive the hero. The answer 1 pays for it, and 0 gives up.</summary>
public sealed class MMRevivePrompt(int reviveCountLeft) : MMPrompt
{
    public int ReviveCountLeft { get; } = reviveCountLeft;
}

/// <summary>The server has refused a request. The answer 0 gives up the run. The answer 1, if it is offered, tries again.</summary>
public sealed class MMRefusalPrompt(ErrorCode error, bool canRetry) : MMPrompt
{
    public ErrorCode Error { get; } = error;
    public bool CanRetry { get; } = canRetry;
    public override int AnswerCount => CanRetry ? 2 : 1;
}

public enum ERouletteRewardType { kRedVirir, kRedVirirAndExp, kAddOn, kHeal }

/// <param name="RewardValue">An amount, or the id of an add-on.</param>
public readonly record struct StMMRouletteEntry(ERouletteRewardType RewardType, int RewardValue);
