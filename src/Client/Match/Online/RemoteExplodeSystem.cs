using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Systems;
using Kiv.Simulation.World;

namespace Kiv.Client.Match;

/// <summary>Follows no chains: the server names every bubble of one. The water is only drawn.</summary>
public sealed class RemoteExplodeSystem(GameCore core) : ExplodeSystem(core)
{
    protected override void AppendBursts(List<IExplosive> triggers, List<StBurst> bursts)
    {
        foreach (var explosive in triggers)
            explosive.AppendBurst(Core, explosive.ExplodeTimestamp, null, bursts);
    }
}
