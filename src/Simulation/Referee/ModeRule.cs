namespace Kiv.Simulation.Referee;

/// <summary>What one kind of mode adds to the referee's work.</summary>
internal abstract class ModeRule
{
    /// <summary>The rule has decided the match before its time.</summary>
    public virtual bool IsDecided => false;

    /// <summary>After every tick.</summary>
    public virtual void Update(float timeDelta)
    {
    }

    public virtual void OnPop(Player popped, Player? killer)
    {
    }

    /// <summary>The player is about to leave the match for good.</summary>
    public virtual void OnLeave(Player player)
    {
    }

    /// <summary>Before the ranks are taken.</summary>
    public virtual void Finish()
    {
    }

    /// <summary>The records that tell somebody who joins late how things stand.</summary>
    public virtual IEnumerable<IKivEventData> Recap() => [];
}
