namespace Kiv.Simulation.World;

/// <summary>What skills and monster stages bring onto the board.</summary>
public abstract partial class GameCore
{
    public List<Monster> Monsters { get; } = [];

    public void PerformProjectileOrInstalledObject(StProjectileOrObjectParam param) =>
        throw new NotImplementedException();
}
