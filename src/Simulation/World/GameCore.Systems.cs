namespace Kiv.Simulation.World;

public abstract partial class GameCore
{
    /// <summary>The systems, in the order in which they run.</summary>
    public IReadOnlyList<GameSystem> Systems => _systems.SystemList;

    /// <summary>Creates the systems that all kinds of matches have.</summary>
    private GameSystem[] CreateCommonSystems() =>
    [
        new InputProcessorSystem(this),
        new MagneticFieldSystem(this),
        new AISystem(this),
        new CaptureTheFlagProcessorSystem(this),
        new RequestTakeItemSystem(this),
        new ItemTakenSystem(this),
        new ThrownBubbleStateSystem(this),
        new KickedBubbleStateSystem(this),
        new SkillResultSystem(this),
        new PassiveSkillSystem(this),
        new PlaceBubbleSystem(this),
        new SpittedBubbleSystem(this),
        new WorldUpdateSystem(this),
        new BurstReservationsUpdateSystem(this),
    ];
}
