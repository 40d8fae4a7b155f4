namespace Kiv.Simulation.Referee;

/// <summary>The rules that one kind of mode adds to a match.</summary>
internal abstract class ModeRule
{
    /// <summary>Whether this rule has ended the match early.</summary>
    public virtual bool IsDecided => false;

    /// <summary>Called after every tick.</summary>
    public virtual void Update(float timeDelta)
    {
    }

    public virtual void OnPop(Player popped, Player? killer)
    {
    }

    /// <summary>Called just before a player leaves the match for good.</summary>
    public virtual void OnLeave(Player player)
    {
    }

    /// <summary>Called before the ranks are decided.</summary>
    public virtual void Finish()
    {
    }

    /// <summary>Returns the records that a player who joins later needs.</summary>
    public virtual IEnumerable<IKivEventData> Recap() => [];
}
