namespace Kiv.Client.Stages;

/// <summary>The arguments of the plaza: who and what is there.</summary>
public sealed class PlazaJoinContext(SCPlazaJoin joined) : StageContext
{
    public SCPlazaJoin Joined => joined;
}
