namespace Kiv.Simulation.Bubbles;

public sealed partial class Bubble
{
    /// <summary>
    /// Appends the water of this bubble: first the explosions of its skill, then the centre, then the lines down, up, left and right, each
    /// from the nearest cell on, and last what comes out of pipes. Other bubbles don't stop the water.
    /// </summary>
    public void AppendBurst(IGameWorld world, uint explodeTimestamp, List<IExplosive>? affected, List<StBurst> result)
    {
        if (BuffActivatorList is { Count: > 0 })
            AppendSkillExplosions(world, explodeTimestamp, affected, result);
        if (Power < 0)
            return;

        bool piercesHorizontally = world.IsTeamChainBubble(DirectionExtension.Horizontals, this);
        bool piercesVertically = world.IsTeamChainBubble(DirectionExtension.Verticals, this);
        result.Add(StBurst.CreateCenter(
            Coordinate, this, explodeTimestamp, piercesHorizontally || piercesVertically));
        var water = new BurstLine(world, this, explodeTimestamp, affected, result);
        foreach (var direction in DirectionExtension.FourDirections)
            water.Flow(Coordinate, direction, Power, direction.IsHorizontal() ? piercesHorizontally : piercesVertically);
        water.FlowThroughPipes();
    }

    private void AppendSkillExplosions(
        IGameWorld world, uint explodeTimestamp, List<IExplosive>? affected, List<StBurst> result)
    {
        var owner = world.GetPlayerByUID(OwnerUID);
        List<IExplosive> explosives = [];
        foreach (var activator in BuffActivatorList!)
        {
            activator.SetOnlyCellTarget();
            activator.BeginBuffTask(world, owner, Coordinate, explosives);
        }
        foreach (var explosive in explosives)
        {
            if (explosive != this)
                explosive.AppendBurst(world, explodeTimestamp, affected, result);
        }
    }
}
