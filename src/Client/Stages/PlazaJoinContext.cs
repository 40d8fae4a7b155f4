namespace Kiv.Client.Stages;

/// <summary>The arguments for entering the plaza: its players and objects.</summary>
public sealed class PlazaJoinContext(SCPlazaJoin joined) : StageContext
{
    public SCPlazaJoin Joined => joined;
}
