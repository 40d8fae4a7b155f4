namespace Kiv.Simulation.Buffs;

/// <summary>One effect of a skill on a player.</summary>
public interface IAbnormality;

/// <summary>The effects of one skill on one player.</summary>
public sealed class AbnormalityContainer;

/// <summary>The buffs of one skill step, carried to their targets by bubbles, projectiles and objects.</summary>
public sealed class BuffActivator
{
    public void SetOnlyCellTarget() => throw new NotImplementedException();

    /// <summary>Puts the buffs on their targets; explosions that they make go to the list.</summary>
    public bool BeginBuffTask(
        IGameWorld world, Player? caster, StCellCoord? otherTarget, List<IExplosive>? explosives) =>
        throw new NotImplementedException();
}
