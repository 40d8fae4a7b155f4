/*
 * Keeps the systems in one list and passes each phase of a tick to them in list order.
 * InitialzieAllSystem has to come after AppendSystems, because it alone sorts the list and
 * initialises the systems. A system that changes the list from within one of these loops makes the
 * foreach throw.
 */
namespace Kiv.Simulation.World;

/// <summary>Runs the systems of a match in their order.</summary>
public sealed class SystemContainer
{
    private List<GameSystem> _systems = [];

    public IReadOnlyList<GameSystem> SystemList => _systems;

    public void AppendSystems(params ReadOnlySpan<GameSystem> systems)
    {
        foreach (var system in systems)
        {
            if (!_systems.Contains(system))
                _systems.Add(system);
        }
    }

    public void InitialzieAllSystem()
    {
        // This sort is stable, so systems that are equal in both keys keep the order in which they
        // were appended.
        _systems = [.. _systems.OrderBy(system => system.Order).ThenBy(system => system.TieOrder)];
        foreach (var system in _systems)
            system.Initailize();
    }

    public void PreUpdate(float timeDelta)
    {
        foreach (var system in _systems)
            system.PreUpdate(timeDelta);
    }

    public void Update(float timeDelta)
    {
        foreach (var system in _systems)
            system.Update(timeDelta);
    }

    public void PostUpdate(float timeDelta)
    {
        foreach (var system in _systems)
            system.PostUpdate(timeDelta);
    }

    public void RemoveSystem(GameSystem system)
    {
        if (_systems.Remove(system))
            system.Dispose();
    }

    public void ClearAllSystems()
    {
        foreach (var system in _systems)
            system.Dispose();
        _systems.Clear();
    }
}
