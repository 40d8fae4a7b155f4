namespace Kiv.Simulation.Buffs;

/// <summary>The buffs of one skill step, carried to their targets by bubbles, projectiles and objects.</summary>
public abstract class BuffActivator
{
    /// <summary>Forgets all targets but the cell that the skill was aimed at.</summary>
    public abstract void SetOnlyCellTarget();

    /// <summary>Puts the buffs on their targets; explosions that they make go to the list.</summary>
    public abstract bool BeginBuffTask(
        IGameWorld world, Player? caster, StCellCoord? otherTarget, List<IExplosive>? explosives);
}
