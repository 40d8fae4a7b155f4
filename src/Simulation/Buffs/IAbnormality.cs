namespace Kiv.Simulation.Buffs;

/// <summary>One effect of a skill on a player.</summary>
public interface IAbnormality;

/// <summary>The effects of one skill on one player.</summary>
public sealed class AbnormalityContainer;
