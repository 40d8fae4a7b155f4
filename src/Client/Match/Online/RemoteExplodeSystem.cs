using Kiv.Simulation.Bubbles;
using Kiv.Simulation.World;

namespace Kiv.Client.Match;

/// <summary>
/// Only draws the water of the bubbles that the server names. It doesn't search for chains of bubbles, because the server lists each bubble
/// of a chain.
/// </summary>
public sealed class RemoteExplodeSystem(GameCore core) : ExplodeSystem(core)
{
    protected override void AppendBursts(List<IExplosive> triggers, List<StBurst> bursts)
    {
        foreach (var explosive in triggers)
            explosive.AppendBurst(Core, explosive.ExplodeTimestamp, null, bursts);
    }
}
