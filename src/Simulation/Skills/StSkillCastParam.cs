namespace Kiv.Simulation.Skills;

/// <summary>How a skill is cast.</summary>
/// <param name="InitialSkillId">The id under which the player holds the skill.</param>
/// <param name="IsSendPacket">The use asks the judge; without it, it only waits for an answer.</param>
/// <param name="IsInvokeFromAbnormality">A buff that ended leads to this skill.</param>
public sealed record StSkillCastParam(
    int InitialSkillId,
    int Level = 1,
    bool IsSendPacket = true,
    bool UseReserve = false,
    bool IsInvokeFromAbnormality = false,
    StCellCoord TargetCoord = default);
